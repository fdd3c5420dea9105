// Shows all controls in both brands, in simplified and traditional Chinese. Users don't get it.
// A scene is an exported component of a file in this folder. Dialogs that a scene opens appear above it, as on a page.
import '@preact/signals'; // makes components render again when observable state changes
import { type ComponentType, render } from 'preact';
import { loadLanguage } from '#/base/i18n';
import { loadSettings } from '#/base/settings';
import { stack } from '#/navigation/stack';
import { StackView } from '#/ui';
import css from './gallery.module.css';

const files = import.meta.glob<Record<string, ComponentType>>(['./*.tsx', '!./gallery.tsx'], { eager: true });
const scenes = Object.fromEntries(
  Object.entries(files).flatMap(([path, file]) =>
    Object.entries(file).map(([name, scene]) => [`${path.slice(2, -4)}/${name}`, scene]),
  ),
);

const options = new URLSearchParams(location.search);
const scene = options.get('scene');
const brand = options.get('brand') ?? 'korvan';

if (scene) {
  const Scene = scenes[scene]!;
  document.documentElement.dataset.brand = brand;
  const settings = {
    APP_FLAVOR: brand === 'korvan' ? 'KoRvan' : 'SoRvi',
    PRIMARY_COLOR: '',
    API_URL: 'https://gallery.example/',
    CAPTCHA_PAGE: 'https://gallery.example/captcha.html',
  };
  // Sets all other settings to "gallery": `loadSettings` requires them, but the controls don't use them.
  loadSettings(new Proxy(settings, { get: (own, name) => Reflect.get(own, name) ?? 'gallery' }));
  void loadLanguage(options.get('language') === 'zh-HK' ? 'zh-HK' : 'zh-CN').then(() => {
    void stack.show('page', (entry) => (entry.view = () => <Scene />));
    render(<StackView />, document.body);
  });
} else {
  render(<Phones />, document.body);
}

function Phones() {
  const chosen = decodeURIComponent(location.hash.slice(1)) || Object.keys(scenes)[0]!;
  const phone = (own: string, text: string) => (
    <iframe
      class={css.phone}
      src={`?scene=${chosen}&brand=${own}&language=${text}`}
      title={`${own} ${text}`}
    />
  );
  return (
    <div class={css.gallery}>
      <nav class={css.scenes}>
        {Object.keys(scenes).map((name) => (
          <a key={name} href={`#${name}`} aria-current={name === chosen}>
            {name}
          </a>
        ))}
      </nav>
      {phone('korvan', 'zh-CN')}
      {phone('sorvi', 'zh-CN')}
      {phone('korvan', 'zh-HK')}
      {phone('sorvi', 'zh-HK')}
    </div>
  );
}
addEventListener('hashchange', () => scene ?? location.reload());

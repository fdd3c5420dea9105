import { existsSync, readFileSync } from 'node:fs';
import { MENU_PICTURES } from './menu';
import { png } from './png';
import type { World } from './world';

/** What a browser or a picture fetches: no envelope, and nothing that only the app sends. */
export interface File {
  readonly type: string;
  readonly body: string | Buffer;
}

const html = (title: string, text: string): File => ({
  type: 'text/html; charset=utf-8',
  body: `<!doctype html><meta name="viewport" content="width=device-width"><title>${title}</title>
<body style="font: 16px sans-serif; padding: 16px"><h3>${title}</h3>${text}${LINKS_TO_THE_APP}`,
});

/** A frame on a desk can't hand over links that are meant for the app; a web view sees them by itself. */
const LINKS_TO_THE_APP = `<script>
onclick = (event) => {
  const { href = '' } = event.target.closest('a') ?? {};
  if (parent === window || /^(https?:|$)/.test(href)) return;
  event.preventDefault();
  parent.postMessage({ link: href }, '*');
};
</script>`;

/** A picture of the home menu: one of the app's own artwork, in ink and in the colour of a brand. */
function menuPicture(name: string): File | undefined {
  const file = `assets/pictures/${MENU_PICTURES[name] ?? name}.svg`;
  if (!existsSync(file)) return undefined;
  return { type: 'image/svg+xml', body: readFileSync(file, 'utf8').replace('currentColor', '#2a3350') };
}

const banner = (title: string, text: string): File => ({
  type: 'image/svg+xml',
  body: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 716 160" preserveAspectRatio="none">
<linearGradient id="g"><stop stop-color="#1b2440"/><stop offset="1" stop-color="#2d4a8a"/></linearGradient>
<rect width="716" height="160" fill="url(#g)"/>
<g fill="none" stroke="#fff" opacity=".3"><circle cx="596" cy="80" r="34"/><circle cx="596" cy="80" r="62"/><circle cx="596" cy="80" r="96"/></g>
<g fill="#fff" font-family="sans-serif"><text x="32" y="74" font-size="32" font-weight="600">${title}</text><text x="32" y="114" font-size="24" opacity=".8">${text}</text></g>
</svg>`,
});

const FILES: Readonly<Record<string, (world: World, query: URLSearchParams) => File>> = {
  /** The picture captcha. */
  xcode: ({ pictures }) => ({ type: 'image/png', body: pictures.picture() }),

  'banners/renewal.svg': () => banner('年末续费季', '一次续费满 50 个域名，立减 200 元'),
  'banners/auction.svg': () => banner('双拼专场', '今晚八点，一元起拍'),

  /** Asks of the app what pages may ask: in a web view by its bridge, in a frame on a desk by messages. */
  'app_test.html': ({ site }) => {
    const call = (method: string, data: object) =>
      `(window.AppBridge ? AppBridge.call('${method}', ${JSON.stringify(data)}) : parent.postMessage('${JSON.stringify({ method, data })}', '*'))`;
    const button = (text: string, run: string) =>
      `<p><button onclick='${run.replaceAll("'", '&#39;')}'>${text}</button>`;
    return html(
      '测试',
      button('下载', call('download', { url: `${site.url}pub/test.png` })) +
        button('新消息', call('new_message', {})),
    );
  },

  /** Here a user confirms a sign-in that the server holds back; it ends in the app. */
  'user/dlyz.html': ({ site }, query) => {
    const link = `${site.scheme}://app/javascript/login_by_verify?${query.toString()}`;
    return html('登录验证', `<a href="${link}">验证通过，返回应用</a>`);
  },
};

/** The file of a path. Pages and pictures that nobody has written yet have a stand-in. */
export function fileOf({ pathname, searchParams }: URL, accept: string, world: World): File | undefined {
  const path = pathname.slice(1);
  if (FILES[path]) return FILES[path](world, searchParams);
  const [, menuEntry] = /^pub\/app\/images\/home_menus\/(\w+)\.png$/.exec(path) ?? [];
  if (menuEntry) return menuPicture(menuEntry);
  if (/\.(png|jpe?g)$/.test(path))
    return { type: 'image/png', body: png(96, 96, (x, y) => [120 + x, 150 + (y >> 1), 220, 255]) };
  return accept.includes('text/html') ? html('Sandbox', path.replace(/[<&]/g, '')) : undefined;
}

import { t } from '#/base/texts';
import { host } from '#/platform/host';
import { saveEncodedImage } from '#/services/photos';
import { ShownWeb } from '#/services/shown_web';
import { action } from '#/state';
import { appState } from '#/storage';
import { Button, copy, Frame, Row, showLayer, tell, WebArea } from '#/ui';

/** Shows the page of the web that draws the poster of a listing. */
export async function showPoster(address: string): Promise<void> {
  const left = new AbortController();
  const poster = new Poster(address, left);
  const manner = { shade: 'rgb(0 0 0 / 87%)', until: left.signal };
  await showLayer('dialog', () => <PosterView of={poster} />, manner);
  left.abort();
}

/** The page's own button would save it from a browser, but not from an app. */
const HIDE_BUTTON = `document.head.append(
  Object.assign(document.createElement('style'), { textContent: '.down { display: none !important }' }))`;
const PICTURE = `document.querySelector('.post_img img.tu')?.src ?? ''`;

// A toast would lie below the page of the web: the poster goes before one, and other words come in a dialog.
export class Poster {
  readonly web: ShownWeb;

  constructor(
    private readonly address: string,
    private readonly left: AbortController,
  ) {
    this.web = new ShownWeb({
      address,
      take: ({ type }) => type === 'web-loaded' && this.web.run(HIDE_BUTTON),
      onRefused: () => this.close(),
      until: left.signal,
    });
  }

  close(): void {
    this.left.abort();
  }

  @action async save(): Promise<void> {
    if (appState.appMode !== 'normal') return tellVisitor();
    const picture = await this.web.run(PICTURE);
    // On a desk no script reaches into the page.
    if (typeof picture !== 'string') return tell(t('建议自行使用系统截图保存图片'));
    if (!picture.startsWith('data:image')) return tell(t('数据加载中，请稍后再试'));
    this.close();
    await saveEncodedImage(picture);
  }

  @action async share(): Promise<void> {
    if (appState.appMode !== 'normal') return tellVisitor();
    if (await host.share({ text: this.address })) return;
    this.close();
    await copy(this.address);
  }
}

const tellVisitor = () => tell(t('当前是游客模式，建议自行使用系统截图保存图片'));

const PosterView = ({ of: poster }: { readonly of: Poster }) => (
  <Frame
    title={t('生成推广海报')}
    height={800}
    onClose={() => poster.close()}
    bottom={
      <Row gap={10} pad={[12, 16]}>
        <Button look="plain" wide onTap={() => poster.share()}>
          {t('去分享')}
        </Button>
        <Button wide onTap={() => poster.save()}>
          {t('保存图片')}
        </Button>
      </Row>
    }
  >
    <WebArea progress={poster.web.progress} onPlace={(place) => poster.web.put(place)} />
  </Frame>
);

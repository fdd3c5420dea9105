import { t } from '#/base/i18n';
import { host } from '#/platform/host';
import { EmbeddedPage } from '#/services/embedded_page';
import { saveEncodedImage } from '#/services/photos';
import { action } from '#/state';
import { appState } from '#/storage';
import { Button, copyToClipboard, DialogFrame, Row, showAlert, showModal, WebArea } from '#/ui';

/** Shows the web page that draws the poster of a listing. */
export async function showPoster(address: string): Promise<void> {
  const left = new AbortController();
  const poster = new Poster(address, left);
  const options = { maskColor: 'rgb(0 0 0 / 87%)', signal: left.signal };
  await showModal('dialog', () => <PosterView of={poster} />, options);
  left.abort();
}

/** Hides the web page's own save button: it works only in a browser. */
const HIDE_BUTTON = `document.head.append(
  Object.assign(document.createElement('style'), { textContent: '.down { display: none !important }' }))`;
const READ_PICTURE = `document.querySelector('.post_img img.tu')?.src ?? ''`;

// The embedded web page covers toasts. So the poster closes before a toast is shown, and other messages use a dialog.
export class Poster {
  readonly web: EmbeddedPage;

  constructor(
    private readonly address: string,
    private readonly left: AbortController,
  ) {
    this.web = new EmbeddedPage({
      address,
      onEvent: ({ type }) => type === 'web-loaded' && this.web.run(HIDE_BUTTON),
      onRefused: () => this.close(),
      signal: left.signal,
    });
  }

  get closeSignal(): AbortSignal {
    return this.left.signal;
  }
  close(): void {
    this.left.abort();
  }

  @action async save(): Promise<void> {
    if (appState.appMode !== 'normal') return tellVisitor();
    const picture = await this.web.run(READ_PICTURE);
    // The desktop app can't run scripts in a web page, so it can't read the picture. It tells the user to take a
    // screenshot.
    if (typeof picture !== 'string') return showAlert(t('建议自行使用系统截图保存图片'));
    if (!picture.startsWith('data:image')) return showAlert(t('数据加载中，请稍后再试'));
    this.close();
    await saveEncodedImage(picture);
  }

  @action async share(): Promise<void> {
    if (appState.appMode !== 'normal') return tellVisitor();
    if (await host.share({ text: this.address })) return;
    this.close();
    await copyToClipboard(this.address);
  }
}

const tellVisitor = () => showAlert(t('当前是游客模式，建议自行使用系统截图保存图片'));

const PosterView = ({ of: poster }: { readonly of: Poster }) => (
  <DialogFrame
    title={t('生成推广海报')}
    height={800}
    onClose={() => poster.close()}
    bottom={
      <Row gap={10} padding={[12, 16]}>
        <Button variant="plain" wide onTap={() => poster.share()}>
          {t('去分享')}
        </Button>
        <Button wide onTap={() => poster.save()}>
          {t('保存图片')}
        </Button>
      </Row>
    }
  >
    <WebArea progress={poster.web.progress} onPlace={(place) => poster.web.setBounds(place)} />
  </DialogFrame>
);

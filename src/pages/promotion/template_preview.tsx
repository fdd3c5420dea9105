/*
 * Loads the HTML of a template and shows it as an embedded page inside a dialog, with one abort
 * signal that ends both.
 */
import { getSalePagePreview, type SalePage } from '#/api/promotion/sale_pages';
import { settings } from '#/base/settings';
import { stack, whileOpen } from '#/navigation';
import { EmbeddedPage } from '#/services/embedded_page';
import { DialogFrame, showModal, WebArea } from '#/ui';

/** Shows a template as visitors see it, with its scripts. */
export async function showTemplate({ id, mc }: Pick<SalePage, 'id' | 'mc'>): Promise<void> {
  // Taken before the preview loads, so the dialog belongs to the page that asked for it and not to
  // one opened in the meantime.
  const { page } = stack;
  const html = await whileOpen(page, getSalePagePreview.with({ loading: '加载中...' }))(id);
  // The close button, a refused page and the end of the dialog all abort this signal. Aborting it
  // again has no effect, so `close` can run more than once.
  const closed = new AbortController();
  const close = () => closed.abort();
  const web = new EmbeddedPage({
    address: settings.API_URL,
    html,
    onEvent: () => undefined,
    onRefused: close,
    signal: closed.signal,
  });
  const Preview = () => (
    <DialogFrame title={mc} height={800} onClose={close}>
      <WebArea progress={web.progress} onPlace={(place) => web.setBounds(place)} />
    </DialogFrame>
  );
  await whileOpen(page, showModal)('dialog', () => <Preview />, { signal: closed.signal }).finally(close);
}

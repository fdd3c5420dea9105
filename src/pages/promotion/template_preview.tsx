import { getSalePagePreview, type SalePage } from '#/api/promotion/sale_pages';
import { stack, whileOpen } from '#/navigation';
import { showSheet } from '#/ui';

/** Shows a template as visitors see it. Its HTML isn't trusted: the frame runs no scripts and can't access the app. */
export async function showTemplate({ id, mc }: Pick<SalePage, 'id' | 'mc'>): Promise<void> {
  const { page } = stack;
  const html = await whileOpen(page, getSalePagePreview.with({ loading: '加载中...' }))(id);
  await whileOpen(page, showSheet)(
    mc,
    () => (
      <iframe
        sandbox=""
        srcdoc={html}
        title={mc}
        style={{ display: 'block', width: '100%', height: '75vh', border: 0, background: '#fff' }}
      />
    ),
    { height: 'content' },
  );
}

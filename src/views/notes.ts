import { getPageText, type PageText } from '#/api/contents';
import { t, tServer } from '#/base/i18n';
import { whileOpen } from '#/navigation/page_scope';
import { stack } from '#/navigation/stack';
import { showAlert } from '#/ui';

/** Shows an explanation in a dialog. `of` is the server's name for the text, such as "plxf", or the text itself. */
export async function showNotes(
  of: string | Pick<PageText, 'bt' | 'sm'>,
  ok = t('好的，我已知晓'),
): Promise<void> {
  const look = { align: 'start', ok, pictures: true } as const;
  if (typeof of !== 'string') return showAlert(of.sm, { title: of.bt, ...look });
  const { page } = stack;
  const load = whileOpen(page, getPageText.with({ loading: '加载中...' }));
  const { bt = '', sm = '' } = (await load(of)).data ?? {};
  await whileOpen(page, showAlert)(tServer(sm), { title: tServer(bt), ...look });
}

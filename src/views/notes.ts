import { getPageText, type PageText } from '#/api/contents';
import { hkString, t } from '#/base/texts';
import { own } from '#/navigation/place';
import { stack } from '#/navigation/stack';
import { tell } from '#/ui';

/** Shows what there is to know about something: the server's text of this name, such as "plxf", or one of our own. */
export async function showNotes(
  of: string | Pick<PageText, 'bt' | 'sm'>,
  ok = t('好的，我已知晓'),
): Promise<void> {
  if (typeof of !== 'string') return tell(of.sm, { title: of.bt, align: 'start', ok });
  const { page } = stack;
  const load = own(page, getPageText.with({ loading: '加载中...' }));
  const { bt = '', sm = '' } = (await load(of)).data ?? {};
  await own(page, tell)(hkString(sm), { title: hkString(bt), align: 'start', ok });
}

import { getPageText } from '#/api/contents';
import { hkString, t } from '#/base/texts';
import { own } from '#/navigation/place';
import { stack } from '#/navigation/stack';
import { tell } from '#/ui';

/** A title, and what it says. */
interface Notes {
  readonly bt: string;
  readonly sm: string;
}

/** Shows what there is to know about something: the server's text of this name, such as "plxf", or one of our own. */
export async function showNotes(of: string | Notes, ok = t('好的，我已知晓')): Promise<void> {
  if (typeof of !== 'string') return tell(of.sm, { title: of.bt, align: 'start', ok });
  const { page } = stack;
  const load = own(page, getPageText.with({ loading: '加载中...' }));
  const { bt = '', sm = '' } = (await load(of)).data ?? {};
  await own(page, tell)(hkString(sm), { title: hkString(bt), align: 'start', ok });
}

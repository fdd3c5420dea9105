import { createContext } from 'preact';
import type { Call } from '#/api/call';
import { Cancelled } from '#/base/failure';

/** Where a logic and its view are at home: an entry of the stack, or a tab of its page. */
export interface PageScope {
  /** Ends with the page. */
  readonly closeSignal: AbortSignal;
  /** A page lies above, or another tab is chosen. Dialogs hide nothing. */
  readonly hidden: boolean;
  /** There is nothing to go back to, so no page shows an arrow for it. */
  readonly isRoot?: boolean;
}

/**
 * What shows something, or a call of the API, as a page's own: it ends whoever calls it once the page was left. After an
 * `await` nobody else knows whether the user is still there. Logics say `this.whileOpen(showConfirm)(text)`, their pieces
 * and helpers `whileOpen(page, showConfirm)(text)`; what is called from anywhere takes the page in sight, `stack.page`, before it waits.
 */
export function whileOpen<Does extends (...args: never[]) => unknown>(
  page: Pick<PageScope, 'closeSignal'> | undefined,
  does: Does,
): Does {
  const closed = page?.closeSignal;
  if ('with' in does) return (does as unknown as Call<never[], unknown>).with({ signal: closed }) as never;
  const begin = (...args: never[]) => (closed?.aborted ? Promise.reject(new Cancelled()) : does(...args));
  return begin as Does;
}

/** Tells a view where it is. */
export const PageContext = createContext<PageScope>({
  closeSignal: new AbortController().signal,
  hidden: false,
});

import { createContext } from 'preact';
import type { Call } from '#/api/call';
import { Cancelled } from '#/base/failure';
import { stack } from './stack';

/** The part of the screen that a logic and its view belong to: a page, dialog or sheet, or one tab of a page. */
export interface PageScope {
  /** Aborted when the page is closed. */
  readonly closeSignal: AbortSignal;
  /** Whether another page covers this one, or another tab is chosen. Dialogs and sheets don't hide a page. */
  readonly hidden: boolean;
  /** Whether there is no page to go back to. The page then shows no back arrow. */
  readonly isRoot?: boolean;
}

/**
 * Wraps a function or an API call, so that it isn't called after `page` was closed. It then rejects with `Cancelled`,
 * which also ends the code that called it. This matters after an `await`, because the user may have left the page in the
 * meantime.
 *
 * A running call continues when the page is closed. Only requests that load data are cancelled.
 *
 * A dialog that the function opens belongs to this page. For dialogs of the app itself, use `app` as the page.
 *
 * Logics call `this.whileOpen(showConfirm)(text)`. Helper functions call `whileOpen(page, showConfirm)(text)`.
 * A function that doesn't get the page as an argument reads it from `stack.page`. It must do this before its first
 * `await`, because the user may open another page later.
 */
export function whileOpen<Does extends (...args: never[]) => unknown>(
  page: Pick<PageScope, 'closeSignal'> | undefined,
  does: Does,
): Does {
  const closed = page?.closeSignal;
  if ('with' in does) return (does as unknown as Call<never[], unknown>).with({ signal: closed }) as never;
  const begin = (...args: never[]) =>
    closed?.aborted ? Promise.reject(new Cancelled()) : stack.openFrom(closed, () => does(...args));
  return begin as Does;
}

/** Tells a view to which page or tab it belongs. */
export const PageContext = createContext<PageScope>({
  closeSignal: new AbortController().signal,
  hidden: false,
});

/** The title of each page. The key is the `closeSignal` of the page. A message about a closed page shows this title. */
export const pageTitles = new WeakMap<AbortSignal, string>();

import { type Entry, stack } from '#/navigation';
import { tab } from '#/pages/start/routes';
import { effect } from '#/state';

const isTabPage = ({ path }: Entry): boolean => path === tab.path || path.startsWith(`${tab.path}/`);

/** Whether the main page is open, and no other page covers it. */
export const isTabPageVisible = (): boolean => !!stack.page && isTabPage(stack.page);

/**
 * Resolves when the main page with its tabs is open. Resolves at once if it is already open. Links and notifications
 * wait for this, because a page that opens earlier would close together with the splash page.
 */
export const tabPageOpened = (): Promise<void> =>
  new Promise((opened) => {
    const end = effect(() => {
      if (!stack.entries.some(isTabPage)) return;
      opened();
      queueMicrotask(() => end());
    });
  });

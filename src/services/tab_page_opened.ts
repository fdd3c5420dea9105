import { stack } from '#/navigation';
import { tab } from '#/pages/start/routes';
import { effect } from '#/state';

/**
 * Resolves when the main page with its tabs is open. Resolves at once if it is already open. Links and notifications
 * wait for this, because a page that opens earlier would close together with the splash page.
 */
export const tabPageOpened = (): Promise<void> =>
  new Promise((opened) => {
    const end = effect(() => {
      if (!stack.entries.some(({ path }) => path === tab.path || path.startsWith(`${tab.path}/`))) return;
      opened();
      queueMicrotask(() => end());
    });
  });

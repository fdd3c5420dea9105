import { stack } from '#/navigation';
import { tab } from '#/pages/start/routes';
import { effect } from '#/state';

/**
 * Settles when the page with the tabs is there, which may be at once. What comes from outside waits for it: whatever
 * opens earlier goes with the splash page.
 */
export const tabPageOpened = (): Promise<void> =>
  new Promise((opened) => {
    const end = effect(() => {
      if (!stack.entries.some(({ path }) => path === tab.path || path.startsWith(`${tab.path}/`))) return;
      opened();
      queueMicrotask(() => end());
    });
  });

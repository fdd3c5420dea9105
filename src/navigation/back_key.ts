import { host } from '#/platform/host';
import { stack } from './stack';

/**
 * Handles the phone's back key. It closes the keyboard first, then the top dialog, sheet or page. On the first page it
 * leaves the app.
 */
export function handleBackKey(): void {
  let keyboard = false;
  host.listen((event) => {
    if (event.type === 'keyboard') keyboard = event.height > 0;
    if (event.type !== 'back') return;
    if (keyboard) (document.activeElement as HTMLElement | null)?.blur();
    else goBack();
  });
}

/** Closes the top dialog, sheet or page. On the first page it leaves the app. */
export function goBack(): void {
  if (stack.entries.length > 1) stack.back();
  else void leaveApp();
}

async function leaveApp(): Promise<void> {
  if (await stack.page?.canLeave()) await host.exit();
}

import { host } from '#/platform/host';
import { stack } from './stack';

let isKeyboardOpen = false;

/** Handles the phone's back key. */
export function handleBackKey(): void {
  host.listen((event) => {
    if (event.type === 'keyboard') isKeyboardOpen = event.height > 0;
    if (event.type === 'back') goBack();
  });
}

/** Closes the keyboard first, then the top dialog, sheet or page. On the first page it leaves the app. */
export function goBack(): void {
  if (isKeyboardOpen) (document.activeElement as HTMLElement | null)?.blur();
  else if (stack.entries.length > 1) stack.back();
  else void leaveApp();
}

async function leaveApp(): Promise<void> {
  if (await stack.page?.canLeave()) await host.exit();
}

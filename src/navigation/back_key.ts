import { host } from '#/platform/host';
import { stack } from './stack';

/** The phone's back key puts the keyboard away first, then the upper layer or page, and at last the app. */
export function handleBackKey(): void {
  let keyboard = false;
  host.listen((event) => {
    if (event.type === 'keyboard') keyboard = event.height > 0;
    if (event.type !== 'back') return;
    if (keyboard) (document.activeElement as HTMLElement | null)?.blur();
    else goBack();
  });
}

/** Leaves the upper layer or page, and from the first page the app. */
export function goBack(): void {
  if (stack.entries.length > 1) stack.back();
  else void leaveApp();
}

async function leaveApp(): Promise<void> {
  if (await stack.page?.canLeave()) await host.exit();
}

/*
 * Sends fake host events through `handleBackKey` to the real `stack`, and records in `done` what
 * each press closes. The order of the presses matters, because each one starts from the state that
 * the last one left.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { type Host, type HostEvent, setHost } from '#/platform/host';
import { handleBackKey } from './back_key';
import { stack } from './stack';

afterEach(() => vi.unstubAllGlobals());

test('the back key closes the keyboard, then dialogs and sheets, then pages, and leaves the app on the first page', async () => {
  let happen!: (event: HostEvent) => void;
  const done: string[] = [];
  // Reports height 0 as it closes; otherwise `isKeyboardOpen` would stay true and each later press
  // would only blur again.
  const blur = () => {
    done.push('keyboard');
    happen({ type: 'keyboard', height: 0 });
  };
  vi.stubGlobal('document', { activeElement: { blur } });
  setHost({
    listen: (take) => (happen = take),
    exit: async () => void done.push('app'),
  } as Partial<Host> as Host);
  handleBackKey();
  const mayLeave = vi.fn(() => false);
  for (const name of ['first', 'page'] as const) {
    void stack.show('page', () => undefined).then(() => done.push(name));
  }
  void stack.show('sheet', () => undefined).then(() => done.push('sheet'));
  stack.entries[0]!.canLeave = mayLeave;

  happen({ type: 'keyboard', height: 280 });
  const press = async () => {
    happen({ type: 'back' });
    // The promises of `show` and `leaveApp` settle in microtasks, so a timer lets them add to
    // `done` before it is read.
    await new Promise((settled) => setTimeout(settled));
    return done.at(-1);
  };
  expect([await press(), await press(), await press()]).toEqual(['keyboard', 'sheet', 'page']);
  expect(await press(), 'the first page refuses to close').toBe('page');
  mayLeave.mockReturnValue(true);
  expect(await press()).toBe('app');
  // Leaving calls `exit` without closing the first page.
  expect(stack.entries).toHaveLength(1);
});

import { expect } from 'vitest';
import { type PageScope, stack } from '#/navigation';
import type { Entry } from '#/navigation/stack';
import { createFor } from '#/state/loadable';

interface AnyLogic {
  onOpen(): void | Promise<void>;
  /** Tabs have no `canLeave`. */
  canLeave?(): boolean | Promise<boolean>;
}

/** The scope of a page that is never closed or hidden, for logic that is tested without a page. */
export const PAGE: PageScope = { closeSignal: new AbortController().signal, hidden: false };

/**
 * Opens a page as the app does, but without its view. Returns its logic, `opened`, which resolves when `onOpen()` has
 * finished, and `left`, which resolves with the result of the page when it is closed.
 */
export function openPage<Args, Logic extends AnyLogic, Result = void>(
  Page: new (args: Args, entry: Entry<Result>) => Logic,
  args: Args,
  address?: string,
) {
  let logic!: Logic;
  let opened!: Promise<void>;
  const begin = (entry: Entry<Result>) => {
    logic = createFor(entry, () => new Page(args, entry));
    entry.canLeave = () => logic.canLeave?.() ?? true;
    opened = Promise.resolve(logic.onOpen());
    opened.catch(() => undefined); // an error in `onOpen()` must not fail a test that doesn't wait for it
  };
  const left = stack.show<Result>('page', begin, address);
  return { logic, opened, left };
}

/**
 * Waits until the visible page has a logic of this class, and returns the logic. For pages that the tested code opens.
 */
export async function waitForPage<Logic>(Page: abstract new (...args: never) => Logic): Promise<Logic> {
  const logic = () => {
    const view = stack.page?.view() as { readonly props?: { readonly logic?: unknown } } | null;
    return view?.props?.logic;
  };
  await expect.poll(logic).toBeInstanceOf(Page);
  return logic() as Logic;
}

import { expect } from 'vitest';
import { type PageScope, stack } from '#/navigation';
import type { Entry } from '#/navigation/stack';

interface AnyLogic {
  onOpen(): void | Promise<void>;
  canLeave(): boolean | Promise<boolean>;
}

/** For a piece of a page that nobody leaves. */
export const PAGE: PageScope = { closeSignal: new AbortController().signal, hidden: false };

/**
 * Opens a page as the app does, but without its view: answers its logic, what it does first, and what it hands back once
 * it is left.
 */
export function openPage<Args, Logic extends AnyLogic, Result = void>(
  Page: new (args: Args, entry: Entry<Result>) => Logic,
  args: Args,
  address?: string,
) {
  let logic!: Logic;
  let opened!: Promise<void>;
  const begin = (entry: Entry<Result>) => {
    logic = new Page(args, entry);
    entry.canLeave = () => logic.canLeave();
    opened = Promise.resolve(logic.onOpen());
    opened.catch(() => undefined); // a page may fail without a test that waits for it
  };
  const left = stack.show<Result>('page', begin, address);
  return { logic, opened, left };
}

/** The logic of the page that is in sight, as soon as it is one of these: another page has opened it. */
export async function waitForPage<Logic>(Page: abstract new (...args: never) => Logic): Promise<Logic> {
  const logic = () => {
    const view = stack.page?.view() as { readonly props?: { readonly logic?: unknown } } | null;
    return view?.props?.logic;
  };
  await expect.poll(logic).toBeInstanceOf(Page);
  return logic() as Logic;
}

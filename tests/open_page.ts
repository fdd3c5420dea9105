import { expect } from 'vitest';
import { type Place, stack } from '#/navigation';
import type { Entry } from '#/navigation/stack';

interface AnyLogic {
  opened(): void | Promise<void>;
  mayLeave(): boolean | Promise<boolean>;
}

/** For a piece of a page that nobody leaves. */
export const PAGE: Place = { closed: new AbortController().signal, hidden: false };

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
    entry.mayLeave = () => logic.mayLeave();
    opened = Promise.resolve(logic.opened());
    opened.catch(() => undefined); // a page may fail without a test that waits for it
  };
  const left = stack.show<Result>('page', begin, address);
  return { logic, opened, left };
}

/** The logic of the page that is in sight, as soon as it is one of these: another page has opened it. */
export async function pageInSight<Logic>(Page: abstract new (...args: never) => Logic): Promise<Logic> {
  const logic = () => {
    const view = stack.page?.view() as { readonly props?: { readonly logic?: unknown } } | null;
    return view?.props?.logic;
  };
  await expect.poll(logic).toBeInstanceOf(Page);
  return logic() as Logic;
}

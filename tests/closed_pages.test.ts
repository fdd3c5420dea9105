import { expect, test, vi } from 'vitest';
import { type Route, routes, stack, Tabs } from '#/navigation';
import * as client from '#/network/client';
import { Loadable } from '#/state/loadable';
import { readSettings } from '../host/settings';
import { openDevice } from './device';

import.meta.glob('#/pages/*/routes.ts', { eager: true });

type Named = readonly [name: string, data: Loadable<string>];

/** Returns the lists and resources of a logic, with those of its tabs, filters and forms. The keys are their names. */
function dataOf(part: unknown, name: string, seen = new Set<unknown>()): readonly Named[] {
  if (typeof part !== 'object' || part === null || seen.has(part)) return [];
  seen.add(part);
  if (part instanceof Loadable) return [[name, part]];
  const fields = Object.entries(part instanceof Tabs ? part.logics : part);
  return fields.flatMap(([key, value]) => dataOf(value, `${name} ${key}`, seen));
}

/** Opens a page without its view. Returns the page's lists and resources. */
async function openData({ path, params, load }: Route<unknown>) {
  const [{ default: make }, args] = await Promise.all([load(), params!.read(new URLSearchParams())]);
  let view: unknown;
  void stack.show('page', (entry) => (view = make(args, entry)()));
  return dataOf((view as { readonly props?: { readonly logic?: unknown } } | null)?.props?.logic, path);
}

test('when a page is closed, all its lists and resources stop loading, and they never load again', async () => {
  await openDevice(readSettings('korvan'));
  const module: { readonly send: unknown } = client;
  vi.spyOn(module, 'send', 'get').mockReturnValue(() => new Promise(() => undefined));
  const running = (found: readonly Named[]) => found.filter(([, data]) => data.loading);
  const refresh = (found: readonly Named[]) => {
    for (const [, data] of found) void data.refresh();
    return running(found);
  };
  const late: Named[] = [];
  let count = 0;
  for (const route of routes.values()) {
    if (!route.params || route.path === '*') continue;
    const found = await openData(route);
    count += refresh(found).length;
    stack.close(() => true);
    late.push(...running(found), ...refresh(found));
  }
  expect(late.map(([name]) => name)).toEqual([]);
  expect(count).toBeGreaterThan(200);
});

import { vi } from 'vitest';
import { type Route, routes } from '#/navigation';

/** Lets all pages open without loading their code, except for the given ones. */
export function stubPages(...except: readonly Pick<Route, 'path'>[]): void {
  for (const route of routes.values())
    if (!except.some(({ path }) => path === route.path))
      vi.spyOn(route, 'load').mockReturnValue(new Promise(() => undefined));
}

import { vi } from 'vitest';
import { type Route, routes } from '#/navigation';

/** Pages open, but nothing of them loads, except for these. */
export function stubPages(...except: readonly Pick<Route, 'path'>[]): void {
  for (const route of routes.values())
    if (!except.some(({ path }) => path === route.path))
      vi.spyOn(route, 'load').mockReturnValue(new Promise(() => undefined));
}

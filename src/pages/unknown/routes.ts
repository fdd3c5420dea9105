import { link, nothing, type Page } from '#/navigation';

const unknownPage = () => import('./unknown_page');

/** Opens for every path that no page has. */
export const unknown = link('*', unknownPage, nothing);

/** Stands in for a page that isn't there yet; it says what that page will hand back, and what it takes. */
export const soon = unknownPage as unknown as <Result = void, Args = unknown>() => Promise<{
  readonly default: Page<Args, Result>;
}>;

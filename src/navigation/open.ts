import { log } from '#/base/log';
import { parseWebUrl } from '#/base/own_hosts';
import { settings } from '#/base/settings';
import { openUrl } from '#/platform/launcher';
import { isOldAddress, isWebAddress, pathOf, resolveAddress, SIGN_IN, WEB_PAGE } from './resolve';
import { addressOf, type Route, routes } from './routes';
import { type Entry, stack } from './stack';

/** What the guard of all openings must know. */
interface Guard {
  /** Whether the user has accepted the privacy agreement, and whether somebody is signed in. */
  readonly hasConsent: () => boolean;
  readonly isSignedIn: () => boolean;
  readonly showPrivacyDialog: () => void;
  /** While the app signs in again by itself: settles when it has, or when it gives up. */
  readonly pendingSignIn?: () => Promise<unknown> | undefined;
}

/** The start sets it before the first page opens. */
let guard: Guard = {
  hasConsent: () => true,
  isSignedIn: () => true,
  showPrivacyDialog: () => undefined,
};
export function setGuard(own: Guard): void {
  guard = own;
}

/** Opens a page; settles with what it hands back, or with nothing when the user just leaves it. */
export async function open<Args, Result>(
  route: Route<Args, Result>,
  ...[args]: Args extends void ? [] : [args: NoInfer<Args>]
): Promise<Result | undefined> {
  // The page below a sheet has passed the guard.
  const may = route.kind === 'sheet' || route.isOutcome || mayOpen(route.path);
  if (may !== true && !(await may)) return undefined;
  const address = addressOf(route, args as Args);
  if (isOldAddress(address)) return (await openAddress(address)) as Result | undefined;
  return backToMain(route, address) ? undefined : show(route, args as Args, address);
}

/**
 * Opens what an address leads to: "/app/user/domain/push_list?data=1", a page of the web, or a link that is meant for the
 * app. Code that knows the page uses `open`.
 */
export async function openAddress(address: string): Promise<unknown> {
  const target = resolveAddress(address, guard.hasConsent());
  if (target.to === 'system') await openUrl(target.address);
  if (target.to !== 'page') return undefined;

  const path = pathOf(target.address);
  log(`路由：${path}`); // the rest may hold tokens
  const route = routes.get(path) ?? routes.get('*');
  if (!route?.params) return undefined;
  const may = mayOpen(route.path);
  if ((may !== true && !(await may)) || backToMain(route, path)) return undefined;
  const query = new URLSearchParams(target.address.slice(path.length));
  return show(route, route.params.read(query), target.address);
}

/** Guards every opening: the pages of an account need one, and nobody signs in before the privacy agreement. */
function mayOpen(path: string): boolean | Promise<boolean> {
  const ofAccount = /^(?:\/app\/tab)?\/app\/user/.test(path);
  if (!ofAccount && path !== SIGN_IN) return true;
  if (!guard.hasConsent()) {
    guard.showPrivacyDialog();
    return false;
  }
  if (guard.isSignedIn()) return true;
  const returning = guard.pendingSignIn?.();
  // Whoever is signed in by then needs no page for it.
  if (returning) return returning.then(() => (ofAccount || !guard.isSignedIn()) && mayOpen(path));
  if (!ofAccount) return true;
  if (!backTo(SIGN_IN)) void openAddress(SIGN_IN);
  return false;
}

function show<Args, Result>(
  route: Route<Args, Result>,
  args: Args | Promise<Args>,
  address: string,
): Promise<Result | undefined> {
  const fill = async (entry: Entry<Result>) => {
    try {
      const [{ default: make }, own] = await Promise.all([route.load(), args]);
      if (!entry.closeSignal.aborted) entry.view = make(own, entry);
    } catch (error) {
      entry.close();
      throw error;
    }
  };
  return stack.show(route.kind === 'sheet' ? 'sheet' : 'page', fill, address);
}

/** Shows the main page again, with the tab that the address names. False when it isn't open, or another page is meant. */
function backToMain({ kind }: Pick<Route, 'kind'>, address: string): boolean {
  const place = stack.entries.findIndex(({ path }) => routes.get(path)?.kind === 'main');
  if (kind !== 'main' || place < 0) return false;
  stack.entries[place]!.address = address;
  stack.close((_, other) => other > place);
  return true;
}

/** Goes back to a page that lies below; opens it when there is none. */
export function goBackTo<Args>(
  route: Route<Args>,
  ...args: Args extends void ? [] : [args: NoInfer<Args>]
): void {
  if (!backTo(route.path)) void open(route, ...args);
}

function backTo(path: string): boolean {
  const place = stack.entries.findLastIndex((entry) => entry.path === path);
  if (place >= 0) stack.close((_, other) => other > place);
  return place >= 0;
}

/** Opens a page in place of these that are open, such as a list in place of its older self and of the result before it. */
export function openInPlaceOf<Args>(
  old: readonly Pick<Route, 'path'>[],
  route: Route<Args>,
  ...args: Args extends void ? [] : [args: NoInfer<Args>]
): void {
  const before = new Set(stack.entries.filter(({ path }) => old.some((each) => each.path === path)));
  void open(route, ...args);
  stack.close((entry) => before.has(entry));
}

/** Opens a page, and closes all others. */
export function resetTo<Args>(
  route: Route<Args>,
  ...args: Args extends void ? [] : [args: NoInfer<Args>]
): void {
  if (mayOpen(route.path) !== true) return;
  const before = new Set(stack.entries);
  void show(route, args[0] as Args, addressOf(route, args[0] as Args));
  stack.close((entry) => before.has(entry));
}

interface WebOptions {
  /** Word and PDF files open in the phone's own reader. */
  readonly openDocumentExternally?: boolean;
  readonly title?: string;
}

/** Shows a page of the web; an address without its host is one of the registrar's. */
export async function openWebPage(
  url: string | undefined,
  { openDocumentExternally, title }: WebOptions = {},
): Promise<unknown> {
  if (!url) return undefined;
  const address = isWebAddress(url) ? url : settings.API_URL + url.replace(/^\/+/, '');
  if (openDocumentExternally && isDocumentUrl(address)) {
    await openUrl(address, 'externalApplication');
    return undefined;
  }
  if (!title || !guard.hasConsent()) return openAddress(address);
  return openAddress(`${WEB_PAGE}?url=${encodeURIComponent(address)}&title=${encodeURIComponent(title)}`);
}

const isDocumentUrl = (address: string): boolean =>
  /\.(?:pdf|docx?)$/i.test(parseWebUrl(address)?.pathname ?? address);

import { log } from '#/base/log';
import { parseWebUrl } from '#/base/own_hosts';
import { settings } from '#/base/settings';
import { openUrl } from '#/platform/launcher';
import { isMovedAddress, isWebAddress, pathOf, resolveAddress, SIGN_IN, WEB_PAGE } from './resolve';
import { addressOf, type Route, routes } from './routes';
import { type Entry, stack } from './stack';

/** The functions by which `mayOpen` decides whether a page may open. */
interface Guard {
  /** Whether the user has accepted the privacy agreement. */
  readonly hasConsent: () => boolean;
  readonly isSignedIn: () => boolean;
  readonly showPrivacyDialog: () => void;
  /**
   * While the app signs in automatically, returns a promise that resolves when the sign-in has succeeded or failed.
   * Otherwise returns undefined.
   */
  readonly pendingSignIn?: () => Promise<unknown> | undefined;
}

/** Set at the start of the app, before the first page opens. */
let guard: Guard = {
  hasConsent: () => true,
  isSignedIn: () => true,
  showPrivacyDialog: () => undefined,
};
export function setGuard(own: Guard): void {
  guard = own;
}

/** Opens a page. Resolves to the result of the page, or to undefined if the user leaves the page without one. */
export async function open<Args, Result>(
  route: Route<Args, Result>,
  ...[args]: Args extends void ? [] : [args: NoInfer<Args>]
): Promise<Result | undefined> {
  const may = mayOpenRoute(route);
  if (may !== true && !(await may)) return undefined;
  const address = addressOf(route, args as Args);
  if (isMovedAddress(address)) return (await openAddress(address)) as Result | undefined;
  return backToMain(route, address) ? undefined : show(route, args as Args, address);
}

/**
 * Opens an address: a page of the app such as "/app/user/domain/push_list?data=1", a web page, or a link to this app.
 * To open a known page of the app, use `open` instead.
 */
export async function openAddress(address: string): Promise<unknown> {
  const target = resolveAddress(address, guard.hasConsent());
  if (target.to === 'system') await openUrl(target.address);
  if (target.to !== 'page') return undefined;

  const path = pathOf(target.address);
  log(`路由：${path}`); // only the path is logged, because the query may contain tokens
  const route = routes.get(path) ?? routes.get('*');
  if (!route?.params) return undefined;
  const may = mayOpen(route.path);
  if ((may !== true && !(await may)) || backToMain(route, path)) return undefined;
  const query = new URLSearchParams(target.address.slice(path.length));
  return show(route, route.params.read(query), target.address);
}

/** Like `mayOpen`. A sheet can always open, because `mayOpen` has already allowed the page below it. */
const mayOpenRoute = ({ kind, isOutcome, path }: RouteKind): boolean | Promise<boolean> =>
  kind === 'sheet' || isOutcome || mayOpen(path);
type RouteKind = Pick<Route, 'kind' | 'isOutcome' | 'path'>;

/**
 * Calls `task` when this page may open: at once, or after an automatic sign-in. If the sign-in fails, `task` isn't called.
 * So a page that the next one replaces must only be closed in `task`: otherwise, the user would lose a filled form.
 */
export function whenAllowed(route: RouteKind, task: () => void): void {
  const may = mayOpenRoute(route);
  if (may === true) task();
  else void Promise.resolve(may).then((yes) => yes && task());
}

/**
 * Whether a page may open. Pages of an account need a signed-in user and the user's consent to the privacy agreement.
 * The sign-in page needs only the consent. If something is missing, this opens the agreement or the sign-in page.
 */
function mayOpen(path: string): boolean | Promise<boolean> {
  const ofAccount = /^(?:\/app\/tab)?\/app\/user/.test(path);
  if (!ofAccount && path !== SIGN_IN) return true;
  if (!guard.hasConsent()) {
    guard.showPrivacyDialog();
    return false;
  }
  if (guard.isSignedIn()) return true;
  const returning = guard.pendingSignIn?.();
  if (returning) {
    // Read a moment later, because a page can open the next one and then close itself at once.
    const page = Promise.resolve().then(() => stack.page);
    // If the user has left the page during the automatic sign-in, nothing opens. If the sign-in has succeeded, the
    // sign-in page doesn't open.
    return returning.then(
      async () => !(await page)?.closeSignal.aborted && (ofAccount || !guard.isSignedIn()) && mayOpen(path),
    );
  }
  if (!ofAccount) return true;
  if (!backTo(isSignInPage)) void openAddress(SIGN_IN);
  return false;
}

function show<Args, Result>(
  route: Route<Args, Result>,
  args: Args | Promise<Args>,
  address: string,
): Promise<Result | undefined> {
  const fill = async (entry: Entry<Result>) => {
    /** How often the user has gone back while the code of the page was loading. */
    let backs = 0;
    // Only the app opens pages without `params`. Some of them send a batch that the user has just confirmed. If the user
    // goes back while the code of the page is loading, the page still opens first: it then says what wasn't sent.
    // On the first page, going back ends the app at once.
    if (!route.params && stack.entries[0] !== entry)
      entry.canLeave = () => {
        backs++;
        return false;
      };
    try {
      const [{ default: make }, own] = await Promise.all([route.load(), args]);
      if (entry.closeSignal.aborted) return;
      entry.view = make(own, entry);
      if (backs > 0) entry.leave(); // at once, before the page sends anything
    } catch (error) {
      entry.close();
      throw error;
    }
  };
  return stack.show(route.kind === 'sheet' ? 'sheet' : 'page', fill, address);
}

/**
 * Goes back to the main page, and shows the tab that the address names. Returns false if the main page isn't open, or
 * if the route isn't the route of the main page.
 */
function backToMain({ kind }: Pick<Route, 'kind'>, address: string): boolean {
  const place = stack.entries.findIndex(({ path }) => routes.get(path)?.kind === 'main');
  if (kind !== 'main' || place < 0) return false;
  stack.entries[place]!.address = address;
  stack.backTo(place);
  return true;
}

/** Whether this is the sign-in page, or the page for a sign-in by fingerprint (`/app/sign_in_biometry`). */
export const isSignInPage = ({ path }: Pick<Entry, 'path'>): boolean => path.startsWith(SIGN_IN);

/** Goes back to the page of this route if it is open. Otherwise opens it. */
export function goBackTo<Args>(
  route: Route<Args>,
  ...args: Args extends void ? [] : [args: NoInfer<Args>]
): void {
  if (!backTo(({ path }) => path === route.path)) void open(route, ...args);
}

function backTo(isMeant: (entry: Entry) => boolean): boolean {
  const place = stack.entries.findLastIndex(isMeant);
  if (place >= 0) stack.backTo(place);
  return place >= 0;
}

/**
 * Opens a page, and closes all open pages of the `old` routes. For example, after a batch, a new list can replace the
 * old list and the result page.
 */
export function openInPlaceOf<Args>(
  old: readonly Pick<Route, 'path'>[],
  route: Route<Args>,
  ...args: Args extends void ? [] : [args: NoInfer<Args>]
): void {
  whenAllowed(route, () => {
    const before = new Set(stack.entries.filter(({ path }) => old.some((each) => each.path === path)));
    void open(route, ...args);
    stack.close((entry) => before.has(entry));
  });
}

/** Opens a page and closes all others. */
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
  /** Whether PDF and Word files open in another app. By default they open in the embedded web page. */
  readonly openDocumentExternally?: boolean;
  readonly title?: string;
}

/** Opens a web page. `url` can also be a path on the registrar's server. */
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

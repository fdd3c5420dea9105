import type { SerializedCookie, SerializedCookieJar } from 'tough-cookie';
import { host } from '#/platform/host';
import { JsonFile, parseJsonObject } from './json_file';
import { withFallback } from './with_fallback';

/** Identifies a cookie. Cookies with the same name can belong to several domains and paths. */
interface CookieKey {
  readonly domain?: unknown;
  readonly path?: unknown;
  readonly key?: unknown;
}

/**
 * The cookies that the next start of the app uses. All browser tabs share this file. It contains the cookies of one
 * session: the one that was started or ended last, in any tab. A tab with an older session changes nothing in the file.
 */
export class CookieFile extends JsonFile {
  /** The id of this tab's session. Undefined before the first sign-in on the device. */
  private session: unknown;
  /** Whether the next write replaces the cookies of the previous session. */
  private isNewSession = false;
  private isPersistent = true;

  constructor(private readonly jar: () => Promise<SerializedCookieJar>) {
    super('.cookies/cookies.json');
  }

  /** Returns the stored cookies as JSON. Empty if there is no file. */
  async open(): Promise<string> {
    const json = await this.enqueue(() => this.stored());
    this.session = parseJsonObject(json)?.session;
    return json;
  }

  saveCookies(cookies: readonly CookieKey[]): Promise<boolean> {
    return this.save(cookies.map(idOf));
  }

  /**
   * Called after a sign-in or sign-out. Replaces the stored cookies with those of the new session. If
   * `isPersistent` is false, the old cookies are deleted and no new ones are stored. Resolves to false if the old
   * cookies are still stored.
   */
  startSession({ isPersistent = true } = {}): Promise<boolean> {
    this.session = crypto.randomUUID();
    this.isNewSession = true;
    this.isPersistent = isPersistent;
    return this.save();
  }

  protected override async write(): Promise<boolean> {
    if (!this.isNewSession) return super.write();
    if (this.isPersistent && (await super.write())) return true;
    // The old cookies must not stay on the device. Unlike writing, deleting the file works even if the storage is full.
    this.isNewSession = false;
    return withFallback('删除cookie失败', false, async () => {
      await host.deleteFile({ path: this.path });
      return true;
    });
  }

  protected async content(changed: ReadonlySet<string>): Promise<object | undefined> {
    const { isNewSession } = this;
    this.isNewSession = false;

    const stored = isNewSession ? undefined : parseJsonObject(await this.stored());
    if (!isNewSession && stored?.session !== this.session) return undefined;
    const isOwn = (cookie: CookieKey) => isNewSession || changed.has(idOf(cookie));
    const { cookies, ...settings } = await this.jar();
    const others = ((stored?.cookies ?? []) as readonly SerializedCookie[]).filter((each) => !isOwn(each));
    return { ...settings, session: this.session, cookies: [...others, ...cookies.filter(isOwn)] };
  }
}

const idOf = ({ domain, path, key }: CookieKey): string => JSON.stringify([domain, path, key]);

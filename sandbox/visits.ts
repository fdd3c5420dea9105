import { randomUUID } from 'node:crypto';
import type { Visit } from './endpoints';
import { DAY, lazyState } from './world';

const idOf = lazyState<Visit, string>(() => randomUUID());

/** The visits of all devices. A visit ends after a day without a request. */
export class Visits {
  private readonly visits = new Map<string, { readonly visit: Visit; seen: number }>();

  get count(): number {
    return this.visits.size;
  }

  /** Returns the visit that a request belongs to. Undefined if the cookie is missing, unknown or expired. */
  of(cookie = ''): Visit | undefined {
    const id = /(?:^|;\s*)session=([^;.]+)/.exec(cookie)?.[1] ?? '';
    const known = this.visits.get(id);
    if (!known || Date.now() - known.seen > DAY) return undefined;
    known.seen = Date.now();
    return known.visit;
  }

  /**
   * Stores a visit, and returns the cookies to set. Called for each reply. Each reply changes the session cookie, but the
   * cookie always begins with the id of the visit. So the earlier cookies stay valid, because other requests may be
   * running.
   */
  open(visit: Visit): string[] {
    const id = idOf(visit);
    this.visits.set(id, { visit, seen: Date.now() });
    const nextYear = new Date(Date.now() + 365 * DAY).toUTCString();
    return [
      `session=${id}.${randomUUID()}; Path=/; HttpOnly`,
      `device=${randomUUID()}; Path=/; Expires=${nextYear}`,
    ];
  }

  /**
   * Signs out all users. Also removes the account from each visit, because the reply to a running request stores its
   * visit again under a new cookie.
   */
  endAll(): void {
    for (const { visit } of this.visits.values()) visit.account = undefined;
    this.visits.clear();
  }
}

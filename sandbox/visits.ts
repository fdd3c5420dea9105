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
   * Stores a visit, and returns the cookies to set. Called for each reply.
   * Each reply sets a new session cookie. All session cookies of a visit begin with the id of the visit, so the server
   * still accepts the earlier ones. Requests that are already running need this.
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
   * Signs out all users.
   * A request that is still running has its own reference to its visit. Its reply stores this visit again. So the
   * account must be removed from the visit, too.
   */
  endAll(): void {
    for (const { visit } of this.visits.values()) visit.account = undefined;
    this.visits.clear();
  }
}

import { randomUUID } from 'node:crypto';
import type { Visit } from './endpoints';
import { DAY } from './world';

/** Who has come, and who has signed in, by cookie, each device for itself. A visit ends after a day without a request. */
export class Visits {
  private readonly visits = new Map<string, { readonly visit: Visit; seen: number }>();

  /** The visit that a request belongs to; nothing for a stranger. */
  of(cookie = ''): Visit | undefined {
    const id = /(?:^|;\s*)session=([^;]+)/.exec(cookie)?.[1] ?? '';
    const known = this.visits.get(id);
    if (!known || Date.now() - known.seen > DAY) return undefined;
    known.seen = Date.now();
    return known.visit;
  }

  /** The cookies of somebody who has just come, or signed in. */
  open(visit: Visit): string[] {
    const id = randomUUID();
    this.visits.set(id, { visit, seen: Date.now() });
    const nextYear = new Date(Date.now() + 365 * DAY).toUTCString();
    return [`session=${id}; Path=/; HttpOnly`, `device=${randomUUID()}; Path=/; Expires=${nextYear}`];
  }

  endAll(): void {
    this.visits.clear();
  }
}

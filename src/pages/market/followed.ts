import type { OnePriceData } from '#/api/market/listings';
import { isSameDomain } from '#/base/domain_names';
import { NotifyDomainFocusEvent } from '#/base/topics';
import type { PagedList } from '#/state';

/** Marks in a list what the user follows or no longer does, on whatever page that was said. */
export const markFollowed = <Query>(list: PagedList<OnePriceData, Query>, until: AbortSignal): void =>
  NotifyDomainFocusEvent.follow(({ domain, followed }) => {
    const gz = followed ? 1 : 0;
    list.change((rows) => rows.map((row) => (isSameDomain(row.ym, domain) ? { ...row, gz } : row)));
  }, until);

/** Tells all pages of what a row of a list has changed. */
export const tellFollowed = ({ ym: domain, gz }: OnePriceData): void =>
  NotifyDomainFocusEvent.send({ domain, followed: gz === 1 });

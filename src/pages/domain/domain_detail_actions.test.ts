/*
 * Checks which action the page of a domain offers beside the expiry date, and whether the domain
 * can be managed. Each case overrides a few fields of a domain that expires in 2027, at a fixed
 * time.
 */
import { expect, test, vi } from 'vitest';
import { DomainDetail } from '#/api/domain/detail';
import { MyDomain } from '#/api/portfolio/domains';
import { buildDomainDetailInlineAction, hasDomainDetailPcManageEntry } from './domain_detail_actions';

// Each case has a title, the overridden fields and the expected text. The limit of 30 days is
// exact: 2026-02-08 12:00:00 plus 30 days is 2026-03-10 12:00:00, the fixed time, so the domain
// must be redeemed. With an expiry one second later, the limit isn't reached yet.
test.each([
  ["a domain that hasn't expired can be renewed and managed", {}, 'renew managed'],
  [
    'if the user has decided not to renew a domain, the page offers to cancel this decision, even two months after the expiry date',
    { zdxf: 2, dqsj: '2026-01-01 00:00:00' },
    'resume managed',
  ],
  [
    'if the list of domains shows that a domain will not be renewed, the domain can be managed, even if it is unpaid',
    { zt: 100, row: { zdxf: '2' } },
    'renew managed',
  ],
  [
    'a domain that expires later today can be renewed, but not managed',
    { dqsj: '2026-03-10 23:00:00' },
    'renew',
  ],
  [
    'a domain that expired earlier today offers "立即续费" (renew now)',
    { dqsj: '2026-03-10 01:00:00' },
    'renewNow',
  ],
  [
    'a domain that expired one second less than 30 days ago offers "立即续费" (renew now)',
    { dqsj: '2026-02-08 12:00:01' },
    'renewNow',
  ],
  [
    'a domain that expired exactly 30 days ago can only be redeemed',
    { dqsj: '2026-02-08 12:00:00' },
    'redeem',
  ],
  [
    'if the expiry date has no time, the domain can be renewed and managed',
    { dqsj: '2026-03-11' },
    'renew managed',
  ],
  ['a domain without an expiry date can be managed, but not renewed', { dqsj: '' }, 'undefined managed'],
  ['while the registrant of a domain is changed, the domain has no action', { gh: 1 }, 'undefined'],
  ['an unpaid domain can be paid', { zt: 100 }, 'pay'],
  ['a domain that needs a certified registrant offers the certification', { zt: 90 }, 'certify'],
  ['a failed registration can be retried', { zt: 9 }, 'retry'],
  ['while a domain is being registered, the page only says that the user has to wait', { zt: 111 }, 'wait'],
  [
    'if the state of a domain allows no action, the page offers no renewal, even after the expiry date',
    { zt: 52, dqsj: '2026-01-01 00:00:00' },
    'undefined',
  ],
])(
  'the page of a domain offers the possible actions: %s',
  (_, { row, ...detail }: object & { row?: object }, can) => {
    // The offset makes this the same moment in every time zone of the test machine.
    vi.useFakeTimers({ now: new Date('2026-03-10T12:00+08:00') });
    // `detail` comes last, so a `dqsj` in the case replaces the default.
    const of = DomainDetail.parse({ dqsj: '2027-01-01 00:00:00', ...detail });
    // Stays undefined if the case has no `row`, as when a link opened the page.
    const inList = row && MyDomain.parse({ ...row });
    const managed = hasDomainDetailPcManageEntry(of, inList) ? ' managed' : '';
    // Joins both results into one text, in which a missing action reads "undefined".
    expect(`${buildDomainDetailInlineAction(of, inList)}${managed}`).toBe(can);
  },
);

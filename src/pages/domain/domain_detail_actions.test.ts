import { expect, test, vi } from 'vitest';
import { DomainDetail } from '#/api/domain/detail';
import { MyDomain } from '#/api/portfolio/domains';
import { buildDomainDetailInlineAction, hasDomainDetailPcManageEntry } from './domain_detail_actions';

test.each([
  ['in time', {}, 'renew managed'],
  ['given up, although long expired', { zdxf: 2, dqsj: '2026-01-01 00:00:00' }, 'resume managed'],
  ['given up, as only the list knows', { zt: 100, row: { zdxf: '2' } }, 'renew managed'],
  ['expires tonight', { dqsj: '2026-03-10 23:00:00' }, 'renew'],
  ['expired this morning', { dqsj: '2026-03-10 01:00:00' }, 'renewNow'],
  ['expired 30 days ago but for a second', { dqsj: '2026-02-08 12:00:01' }, 'renewNow'],
  ['expired 30 days ago', { dqsj: '2026-02-08 12:00:00' }, 'redeem'],
  ['a date alone', { dqsj: '2026-03-11' }, 'renew managed'],
  ['no date', { dqsj: '' }, 'undefined managed'],
  ['on its way to another owner', { gh: 1 }, 'undefined'],
  ['unpaid', { zt: 100 }, 'pay'],
  ['without a name behind it', { zt: 90 }, 'certify'],
  ['failed', { zt: 9 }, 'retry'],
  ['being registered', { zt: 111 }, 'wait'],
  ['nothing to be done, even when expired', { zt: 52, dqsj: '2026-01-01 00:00:00' }, 'undefined'],
])('what can be done with a domain that is: %s', (_, { row, ...detail }: object & { row?: object }, can) => {
  vi.useFakeTimers({ now: new Date(2026, 2, 10, 12) });
  const of = DomainDetail.parse({ dqsj: '2027-01-01 00:00:00', ...detail });
  const inList = row && MyDomain.parse({ ...row });
  const managed = hasDomainDetailPcManageEntry(of, inList) ? ' managed' : '';
  expect(`${buildDomainDetailInlineAction(of, inList)}${managed}`).toBe(can);
});

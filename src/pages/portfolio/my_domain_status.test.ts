/*
 * Checks which tags a domain row gets, and in which order and tone. Each case gives raw server
 * data, which `MyDomain.parse` turns into a domain before the segments are built. The clock is
 * fixed, because expiry is judged against today. The segments are then joined into one short text,
 * so a case fails if a tag is missing, added, moved or coloured differently.
 */
import { expect, test, vi } from 'vitest';
import { MyDomain } from '#/api/portfolio/domains';
import { domainStateTone } from '#/views/domain_states';
import { buildMyDomainStatusSegments } from './my_domain_status';

/**
 * Ended about a minute before the fixed time, but on the previous day. With `xf_tian` -30 it can
 * still be renewed, so it counts as expired and not as redemption.
 */
const LATE = { dqsj: '2026-03-09 23:59:59', xf_tian: -30 };
/**
 * The expiry date is a year after the fixed date, so the expiry check can't hide the state that a
 * case is about.
 */
const normal = { zt_txt: '正常', dqsj: '2027-03-10' };

// The fields are given as numbers or as text, as in `zdxf` 2 and '2'. Both must lead to the same
// mark, although `marks` compares with text. At the limit, 2026-02-08 is exactly 30 days before
// the fixed date: -30 isn't greater than -30, so the result is redemption.
test.each([
  ["a locked domain shows the server's text for its state", { zt: 53, zt_txt: '锁定中' }, '锁定中 content'],
  ['a row without data has a single tag without text', {}, ' success'],
  [
    'a running registrant change is the only state shown, even if the domain is for sale',
    { ...normal, gh: 1, jxzt: 1, maizt: 1 },
    '过户中 link',
  ],
  [
    'a domain that is for sale and in an auction shows both states',
    { ...normal, maizt: 11, pmzt: 1 },
    '出售中 link, 拍卖中 link',
  ],
  [
    'if an unpaid domain has `maizt` 1 ("for sale"), the app shows that it is unpaid and for sale',
    { zt: 100, zt_txt: '待付款', maizt: 1 },
    '待付款 warning, 出售中 link',
  ],
  [
    'if an unpaid domain has `maizt` 11 instead of 1 (both mean "for sale"), the app shows only that it is unpaid',
    { zt: 100, zt_txt: '待付款', maizt: 11 },
    '待付款 warning',
  ],
  [
    'a domain that is being transferred out also has the mark "转" (transfer)',
    { zt: 88, zt_txt: '转出中' },
    '转出中 link, 转 link',
  ],
  [
    'if a domain is being renewed and moved to another registry interface, only the renewal has a mark',
    { ...normal, xfzt: 1, zjkzt: 1 },
    '正常 success, 续 link',
  ],
  [
    'a protected domain whose renewal was abandoned has two marks',
    { ...normal, zdxf: 2, ifbh: 1 },
    '正常 success, 弃 warning, 保 content',
  ],
  [
    'if the state and a mark have the same text, the text is shown only once',
    { zt: 2, zt_txt: '放弃续费', zdxf: '2' },
    '放弃续费 warning',
  ],
  [
    "a domain that expires tomorrow isn't shown as expired",
    { ...normal, dqsj: '2026-03-11 00:00:01' },
    '正常 success',
  ],
  [
    'a minute after midnight, a domain that expired just before midnight is shown as expired',
    { ...normal, ...LATE, jxzt: 1 },
    '已到期 error',
  ],
  [
    'if a domain can\'t be renewed after its expiry, it is shown as "赎回期" (redemption) on the expiry date',
    { dqsj: '2026-03-10 23:00:00', xf_tian: 0 },
    '赎回期 warning',
  ],
  [
    'a domain that expired 30 days ago can no longer be renewed, so it is shown as "赎回期" (redemption)',
    { ...LATE, dqsj: '2026-02-08' },
    '赎回期 warning',
  ],
  [
    "a domain without an expiry date isn't shown as expired",
    { ...normal, dqsj: '0000-00-00 00:00:00' },
    '正常 success',
  ],
])('buildMyDomainStatusSegments(): %s', (_, row, said) => {
  // One minute past midnight at +08:00 is still 16:01 on 9 March in UTC. Code that took the day
  // from UTC would be a day off, and the cases around the expiry date would show it.
  vi.useFakeTimers({ now: new Date('2026-03-10T00:01+08:00') });
  const segments = buildMyDomainStatusSegments(MyDomain.parse(row));
  // The short label wins over the text, as in the row itself. Duplicates are still found by the
  // full text, which is why "放弃续费" appears once and its label "弃" doesn't appear.
  expect(
    segments.map(({ label, text, code }) => `${label ?? text} ${domainStateTone(code)}`).join(', '),
  ).toBe(said);
});

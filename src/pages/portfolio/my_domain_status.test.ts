import { expect, test, vi } from 'vitest';
import { MyDomain } from '#/api/portfolio/domains';
import { domainStateTone } from '#/views/domain_states';
import { buildMyDomainStatusSegments } from './my_domain_status';

const LATE = { dqsj: '2026-03-09 23:59:59', xf_tian: -30 };
const normal = { zt_txt: '正常', dqsj: '2027-03-10' };

test.each([
  ['its state in the words of the server', { zt: 53, zt_txt: '锁定中' }, '锁定中 content'],
  ['nothing known', {}, ' success'],
  ['registrant first', { ...normal, gh: 1, jxzt: 1, maizt: 1 }, '过户中 link'],
  ['on sale and in an auction', { ...normal, maizt: 11, pmzt: 1 }, '出售中 link, 拍卖中 link'],
  ['on sale in another state', { zt: 100, zt_txt: '待付款', maizt: 1 }, '待付款 warning, 出售中 link'],
  ['offered otherwise in it', { zt: 100, zt_txt: '待付款', maizt: 11 }, '待付款 warning'],
  ['leaving', { zt: 88, zt_txt: '转出中' }, '转出中 link, 转 link'],
  ['one renewal is under way', { ...normal, xfzt: 1, zjkzt: 1 }, '正常 success, 续 link'],
  ['given up and protected', { ...normal, zdxf: 2, ifbh: 1 }, '正常 success, 弃 warning, 保 content'],
  ['the same said twice', { zt: 2, zt_txt: '放弃续费', zdxf: '2' }, '放弃续费 warning'],
  ['expires tomorrow', { ...normal, dqsj: '2026-03-11 00:00:01' }, '正常 success'],
  ['expired a minute before midnight', { ...normal, ...LATE, jxzt: 1 }, '已到期 error'],
  ['expires today, with no days after it', { dqsj: '2026-03-10 23:00:00', xf_tian: 0 }, '赎回期 warning'],
  ['too late to renew', { ...LATE, dqsj: '2026-02-08' }, '赎回期 warning'],
  ['no date', { ...normal, dqsj: '0000-00-00 00:00:00' }, '正常 success'],
])('a domain says: %s', (_, row, said) => {
  vi.useFakeTimers({ now: new Date(2026, 2, 10, 0, 1) });
  const segments = buildMyDomainStatusSegments(MyDomain.parse(row));
  expect(
    segments.map(({ label, text, code }) => `${label ?? text} ${domainStateTone(code)}`).join(', '),
  ).toBe(said);
});

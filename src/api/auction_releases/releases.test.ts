/*
 * Pins the exact requests that the release calls send, and the values that helpers derive from
 * parsed server rows. `captureRequests` runs a call and yields its path and fields as one string,
 * so the tables check names, values and field order together. The rows go through the `parse` of
 * their record first, which means that the results also depend on how the record reads strings and
 * missing fields.
 */
import { expect, test } from 'vitest';
import { reservePriceState } from '#/pages/auction_releases/running_releases_page';
import { captureRequests } from '../../../tests/capture_requests';
import { upgradeToBigClient } from './big_client';
import {
  canLowerReservePrice,
  endingTimeText,
  endTime,
  getReleaseDrafts,
  isAmountKnown,
  payFeeAndPublish,
  publishReleases,
  Release,
  ReleaseDraft,
  ReleaseDraftsAnswer,
  remainingTime,
  setReservePrices,
  updateReleases,
} from './releases';

const rows = [
  { ym: 'a.cn', qian: '1,200', cbqian: '', scsj: '2030-01-02', sfsjd: '3', id: '7' },
  { ym: 'b.cn', qian: '80.50', cbqian: '10', scsj: '', sfsjd: '', id: '8' },
].map(ReleaseDraft.parse);
/**
 * Each column lists its values in row order, and an empty value keeps its place: the costs "" and
 * "10" become ",10". If it were dropped, the 10 would move to a.cn. The grouping comma of "1,200"
 * has to go, because it would split one price into two.
 */
const published =
  'ymlb=a.cn,b.cn qianlb=1200,80.50 cbqianlb=,10 scsjlb=2030-01-02, sfsjdlb=3, chkagreement=1';
const fee = { qian1: '500', yqm: 'x' };
const account = { user: 'u', pass: 'p' };

// A field that is undefined isn't sent, so the payment without a coupon has no `zffs`. With
// `tsuid`, the request also gets `ists=1`, and `account` is flattened into `user` and `pass`.
test.each([
  [
    () => getReleaseDrafts('2', ['a.cn', 'b.cn']),
    'user_pm/pm_fabu_yz xgfs=1 czfs=2 csfs=3 ymlb=a.cn\nb.cn pmlx=tessly',
  ],
  [() => publishReleases(rows), `user_pm/pm_add ${published}`],
  [() => updateReleases(rows), `user_pm/pm_edit ${published} id=7,8`],
  [() => setReservePrices(['7', '8'], ['1,000', '50']), 'user_pm/pm_jblj idlb=7,8 qianlb=1000,50'],
  [() => payFeeAndPublish('a.cn', { withCoupon: false }), 'user_pm/pm_zflpf ym=a.cn fulp=1'],
  [() => payFeeAndPublish('a.cn', { withCoupon: true }), 'user_pm/pm_zflpf ym=a.cn fulp=1 zffs=lpq'],
  [() => upgradeToBigClient(fee), 'user_agent/tsagent_kai xieyi=1 qian1=500 yqm=x'],
  [
    () => upgradeToBigClient({ ...fee, tsuid: '9', account }),
    'user_agent/tsagent_kai xieyi=1 tsuid=9 ists=1 user=u pass=p qian1=500 yqm=x',
  ],
])('the call %s sends the request %s', async (run, sent) => {
  expect(await captureRequests(run)).toBe(sent);
});

const UNKNOWN = '0000-00-00 00:00:00';

// An unknown end outweighs `bljok`: the first row has "1" but still shows the waiting text.
test.each([
  [{ jssj: UNKNOWN, bljok: '1' }, ['等待系统处理', '--', '等待系统处理', 'content']],
  [{ jssj: '2030-01-02', bljok: '1' }, ['2030-01-02', '2030-01-02', '已过保留价', 'warning']],
  [{ jssj: '2030-01-02', bljok: '2' }, ['2030-01-02', '2030-01-02', '等待系统处理', 'content']],
  [{ jssj: '2030-01-02', bljok: '' }, ['2030-01-02', '2030-01-02', '未过保留价', 'error']],
])('for the release %j, endTime(), remainingTime() and reservePriceState() return %j', (json, shown) => {
  const row = Release.parse(json);
  expect([endTime(row), remainingTime(row), ...reservePriceState(row)]).toEqual(shown);
});

test.each([
  ['0.00', false],
  ['0.50', true],
  ['', false],
])('for the amount "%s" of a release, isAmountKnown() returns %j', (amount, isKnown) => {
  expect(isAmountKnown(amount)).toBe(isKnown);
});

test('the reserve price can be lowered only if no bid has reached it and the server allows it', () => {
  const isOffered = (json: object) => canLowerReservePrice(Release.parse({ ...json }));
  // Only the value 1 blocks lowering. A missing flag doesn't, nor does `bljok` 2, with which the
  // check is still running.
  expect([{}, { bljok: '2' }, { bljok: '1' }, { ifblj: '1' }].map(isOffered)).toEqual([
    true,
    true,
    false,
    false,
  ]);
});

test('endingTimeText() returns an empty text if the server sends no ending times', () => {
  const row = { sfsjd: '10' };
  // The server sends the times as an object keyed by code. After parsing, the key 10 is the string
  // "10", which is what `sfsjd` of the row is compared with.
  const { sfsjd } = ReleaseDraftsAnswer.parse({ sfsjd: { 10: '上午' } });
  expect([endingTimeText(row, sfsjd), endingTimeText(row, [])]).toEqual(['上午', '']);
  expect(ReleaseDraftsAnswer.parse({ sfsjd: [] }).sfsjd).toEqual([]);
});

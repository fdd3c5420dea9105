/*
 * Checks the requests of the auction and bid calls, the event that follows a saved search, and the
 * texts and numbers derived from parsed rows. `captureRequests` shows what a call sends, and its
 * second argument sets the server's answer. `readReply` works the other way round: it feeds a
 * reply to a call and returns what the call makes of it.
 */
import { expect, test } from 'vitest';
import { savedSearchesChanged } from '#/base/topics';
import { captureRequests, readReply } from '../../../tests/capture_requests';
import {
  actualPaidInitialPrice,
  getMyAuctions,
  getWechatReminders,
  markAuctions,
  minBidPrice,
  MyAuction,
  nextPrice,
  outcomeText,
  setOfflineBid,
  setWechatReminders,
  step,
  WechatReminder,
} from '../bids/bids';
import { Auction, bid, enterAuction, getAuctions, offlineBidState, saveAuctionSearch } from './auctions';
import { RANK_TYPES, RankingPlace, type RankType } from './ranking';

const paging = { page: 2, limit: 50 };
const reminders = [WechatReminder.parse({ lx: 'wx', fs: '5' }), WechatReminder.parse({ lx: 'wx', fs: '30' })];

// The filter is spread after the paging fields, so its page 1 replaces page 2 in the first
// request. `bid` and `enterAuction` share a path, and `fs=2` marks the purchase of the right to
// bid. For an offline bid without an amount, `zt=9` takes the place of `qian`.
test.each([
  [() => getAuctions(paging, { gjz_cha: 'a', page: 1 }), 'p/get_list_app page=1 psize=50 gjz_cha=a'],
  [() => bid('7', '100'), 'p/chujia id=7 jg=100'],
  [() => bid('7', '100', { isActualPaidMode: true }), 'p/chujia id=7 jg=100 ifsjchu=1'],
  [() => enterAuction('7'), 'p/chujia id=7 jg=1 fs=2'],
  [() => getMyAuctions(paging, { gz: '' }), 'user_main/jj_list page=2 limit=50 myjj=1'],
  [
    () => getMyAuctions(paging, { gz: '2', sfcj: true, extra: { zts: '1' } }),
    'user_main/jj_list page=2 limit=50 myjj=1 gz=2 sfcj=1 zts=1',
  ],
  [() => markAuctions('yc', ['7', '8'], false), 'p/pl_cz fs=2 cz=yc id[0]=7 id[1]=8'],
  [() => setOfflineBid('7', '500'), 'user_main/set_jj_chujia id_ym=7 qian=500'],
  [() => setOfflineBid('7', undefined), 'user_main/set_jj_chujia id_ym=7 zt=9'],
  [() => setWechatReminders('7', reminders), 'user_main/add_jjtx_pl lx[0]=wx_5 lx[1]=wx_30 id=7'],
  [() => setWechatReminders('7', []), 'user_main/add_jjtx_pl id=7'],
])('the call %s sends the request %s', async (run, sent) => {
  expect(await captureRequests(run)).toBe(sent);
});

test.each([
  [1, 1],
  [2, 0],
])(
  'if the server answers the request to save a search with the code %i, savedSearchesChanged is published %i times',
  async (code, times) => {
    let told = 0;
    // The topic is shared by the whole module, so each case ends its own subscription through the
    // signal. Otherwise the listener would outlive its case.
    const over = new AbortController();
    savedSearchesChanged.subscribe(() => told++, over.signal);
    await captureRequests(() => saveAuctionSearch({ diyname: 'n' }), { code });
    over.abort();
    expect(told).toBe(times);
  },
);

test('a missing `yd` is read as -1 (unknown), not as 0 (the user has no right to bid)', () => {
  expect([{}, { yd: '' }, { yd: '0' }, { yd: 1 }].map((json) => Auction.parse(json).yd)).toEqual([
    -1, -1, 0, 1,
  ]);
});

test('offlineBidState() returns "unOpen" for all codes except 0 and 2', () => {
  const states = [0, 2, 9, 5].map((lxjj_zt) => offlineBidState({ lxjj_zt }));
  expect(states).toEqual(['running', 'closed', 'unOpen', 'unOpen']);
  // A row without the field must not be read as 0, since 0 means "running".
  expect(offlineBidState(MyAuction.parse({}))).toBe('unOpen');
});

test('minBidPrice() rounds a price such as "1,000.50" up to whole yuan', () => {
  // The lowest bid 1000.50 becomes 1001, because 1000 would be below the minimum. The step is read
  // from "5元" without its unit, and `nextPrice` joins the two actual-paid amounts.
  const row = MyAuction.parse({ zdqian: '1,000.50', xqian: '5元', sj_qian: '1200', xsj_qian: '1300.00' });
  expect([minBidPrice(row), step(row), nextPrice(row)]).toEqual([1001, 5, '1,200/1,300']);
  // Without `zdqian` there is no minimum, so the result is undefined and not 0. A missing step
  // falls back to 10, and a missing next amount is shown as "-".
  const empty = MyAuction.parse({ sj_qian: '120' });
  expect([minBidPrice(empty), step(empty), nextPrice(empty)]).toEqual([undefined, 10, '120/-']);
});

// The candidates are tried in order: `xsj_qian`, then `sj_qian`, then the second argument. Both
// "0" and an empty text count as missing, and surrounding spaces are removed, so "500 " gives
// "500".
test.each([
  ['130', '88', '130'],
  ['0', ' 88 ', '88'],
  ['', '0', '500'],
])(
  'actualPaidInitialPrice() for `xsj_qian` "%s" and `sj_qian` "%s" returns %s',
  (xsj_qian, sj_qian, price) => {
    expect(actualPaidInitialPrice({ xsj_qian, sj_qian }, '500 ')).toBe(price);
  },
);

test('outcomeText() returns "待扣款" (payment pending) for a won domain until it is paid', () => {
  // The payment state replaces the outcome only for a won domain. A lost one keeps "失标" even if
  // `fk` says that payment is pending.
  const shown = (dbzt: string, fk: string) => outcomeText({ dbzt, fk });
  expect([shown('得标', '待扣款'), shown('得标', '已付'), shown('失标', '待扣款')]).toEqual([
    '待扣款',
    '得标',
    '失标',
  ]);
});

test("getWechatReminders() keeps the server's order", async () => {
  // The keys are deliberately not in alphabetical order: sorting by key would give "2" before "1".
  const data = { b: { mc: '1' }, a: { mc: '2' } };
  // Without reminders the reply holds an empty array in place of the object, and both forms must
  // yield a list.
  for (const [json, names] of [
    [{ data: [] }, []],
    [{ data }, ['1', '2']],
  ] as const) {
    const reminded = await readReply(() => getWechatReminders('7'), json);
    expect(reminded.map(({ mc }) => mc)).toEqual(names);
  }
});

test('a ranking of bidders shows the id of each bidder; the other rankings show domain names', () => {
  // The row has the fields of a domain and of a bidder at once, so the result shows which of them
  // each ranking picks.
  const row = RankingPlace.parse({ ym: 'xn--fiqs8s.cn', uid: '8', cjcs: '3', sysj: '2时' });
  const shown = (type: RankType) => [RANK_TYPES[type].title(row), RANK_TYPES[type].subtitle(row)];
  expect([shown('hm'), shown('db'), shown('cnxh')]).toEqual([
    ['中国.cn', '2时'],
    ['竞拍号8', '3次'],
    ['中国.cn', ''],
  ]);
  expect(RANK_TYPES.hm.title(RankingPlace.parse({ ym: ' ' }))).toBe('-');
});

/*
 * Checks the backorder requests and the path from a server reply to what the pages show: button
 * texts, tones, states, budgets and remarks. Most tests parse a raw reply with its record and pass
 * the row to a helper, so defaults for missing fields are covered too. The last test combines
 * `usualChannelId`, which supplies the fallback, with `channelOf`, which picks from the channels
 * on offer.
 */
import { expect, test } from 'vitest';
import { rightAction } from '#/pages/backorders/drop_row';
import { backorderTone } from '#/pages/backorders/my_backorder_row';
import { captureRequests, readReply } from '../../../tests/capture_requests';
import { Drop, DropState, withState } from './domains';
import {
  Backorder,
  BackorderCheck,
  backorderState,
  canSetOfflineBudget,
  channelOf,
  Channels,
  getBackorderRemark,
  getBackorders,
  hasOfflineBudget,
  offlineBudget,
  placeBackorder,
  shouldUseMatchedChannel,
  usualChannelId,
} from './orders';

const paging = { page: 1, limit: 20 };
const terms = { fenzu: '', remark: 'a,b', channelId: '7' };
/**
 * The empty group is still sent as `fenzu=`, whereas an empty budget is left out of the request
 * altogether.
 */
const ordered = 'qiang/add chkagreement=1 bzsm=a,b ydfs=7 ymlb=a.cn,b.cn fenzu=';

// Empty filters are omitted, but the budget status "0" is a real choice and must reach the server
// as `yszt=0`.
test.each([
  [() => placeBackorder(['a.cn', 'b.cn'], { ...terms, budget: '' }), ordered],
  [() => placeBackorder(['a.cn', 'b.cn'], { ...terms, budget: '500' }), `${ordered} ys=500`],
  [() => getBackorders(paging, { status: '' }), 'user_yd/get_list_new page=1 limit=20'],
  [
    () => getBackorders(paging, { status: '3', words: 'a', minBudget: '', budgetStatus: '0', order: 'asc' }),
    'user_yd/get_list_new page=1 limit=20 czfs=3 sou=a yszt=0 order=asc',
  ],
])('the call %s sends the request %s', async (run, sent) => {
  expect(await captureRequests(run)).toBe(sent);
});

// The fields are ranked: `ydzt` 1 wins over `zt` 1, which wins over `status` 4. A missing `zt`
// must not count as 0, or the fourth row would show "GO" instead of "竞价中".
test.each([
  [{ ydzt: 1, zt: 1, status: 4 }, '已预订', 'primary'],
  [{ zt: '1', status: 4 }, '预订', 'primary'],
  [{ zt: 0 }, 'GO', 'primary'],
  [{ status: 4 }, '竞价中', 'link'],
  [{ status: 7 }, '', 'primary'],
])('for a domain with the fields %j, the button has the text "%s" and the tone "%s"', (json, title, tone) => {
  const row = Drop.parse(json);
  expect(rightAction(row)).toEqual([title, tone]);
});

// The reply calls the state `zt`, while the row keeps it as `status`. If the query failed, the 3
// in the reply is not taken over and `status` becomes -1. Fields that the reply lacks, such as
// `fav`, stay as they were.
test.each([
  [
    { code: 1, zt: 3, id: 12, msg: '' },
    { code: 1, status: 3, id: '12' },
  ],
  [
    { code: -1, zt: 3, msg: '查询失败' },
    { code: -1, status: -1, msg: '查询失败' },
  ],
])('withState() copies the state of a domain from the reply %j', (json, changed) => {
  const row = withState(Drop.parse({ ym: 'a.cn', fav: 1 }), DropState.parse(json));
  expect(row).toMatchObject({ ym: 'a.cn', fav: 1, ...changed });
});

// The matched channel needs both the code 1 and a channel in `td`; the `zt` 5 is the same in all
// rows.
test.each([
  [{ code: 1, zt: 5, td: '7' }, true],
  [{ code: 1, zt: 5 }, false],
  [{ code: 2, zt: 5, td: '7' }, false],
])('shouldUseMatchedChannel() for the check result %j returns %s', (json, suits) => {
  expect(shouldUseMatchedChannel(BackorderCheck.parse(json))).toBe(suits);
});

// A budget of "0" is read as the number 0 and a missing one as undefined, yet neither counts as a
// budget. The unknown code 9 is treated like a missing state.
test.each([
  [{ zt: '0', ys: '1,200.00' }, ['orderIng', 'link', true, 1200, true]],
  [{ zt: '7', ys: '0' }, ['grabFailed', 'error', false, 0, false]],
  [{ zt: '9' }, [undefined, 'content', false, undefined, false]],
  [{}, [undefined, 'content', false, undefined, false]],
])(
  "the backorder %j has this state, colour and budget for the server's automatic bids: %j",
  (json, shown) => {
    const row = Backorder.parse(json);
    const budget = [canSetOfflineBudget(row), offlineBudget(row), hasOfflineBudget(row)];
    expect([backorderState(row), backorderTone(row), ...budget]).toEqual(shown);
  },
);

// An empty `bz` still takes precedence over `data`, so only a missing `bz` leads to the fallback.
test.each([
  [{ bz: '', data: 'x' }, ''],
  [{ data: 'x' }, 'x'],
  [{}, ''],
])('getBackorderRemark() reads the reply %j as "%s"', async (json, remark) => {
  expect(await readReply(() => getBackorderRemark('a.cn'), json)).toBe(remark);
});

test.each([
  [
    'if the server offers the requested channel (a group of registrars), the backorder uses this channel',
    { yhtd: 7 },
    ['9'],
    '9',
  ],
  [
    "if the server does not offer the requested channel (a group of registrars), the backorder uses the user's default channel",
    { yhtd: 7, mrtd: 8 },
    ['5'],
    '7',
  ],
  [
    "if the user has no default channel (a group of registrars), the backorder uses the server's default channel",
    { yhtd: 0, mrtd: 8 },
    [],
    '8',
  ],
  [
    'if the server offers neither the requested channel nor the default channel, channelOf() returns undefined',
    { mrtd: 3 },
    ['5', ''],
    undefined,
  ],
])('channelOf() selects the channel for a backorder: %s', (_, usual, wanted, id) => {
  // The ids arrive as numbers but are compared as strings. The wanted ids come first and the usual
  // one last: in the second case "5" isn't offered, so the user's default 7 wins over the server's
  // 8. In the last case "5", "" and 3 all miss the offer.
  const offer = Channels.parse({ ...usual, ydtd: [{ id: 7 }, { id: 8 }, { id: 9 }] });
  expect(channelOf(offer, ...wanted, usualChannelId(offer))?.id).toBe(id);
});

/*
 * Checks the requests for settlements and sub-accounts, the rules that decide what a user can do
 * with an order, and the parsing of replies whose shape varies. Requests are compared as text
 * through `captureRequests`. Rules and record parsers are called directly with small objects that
 * hold only the fields they need. Much of the file deals with maps and lists that arrive in
 * several forms and must end up as one.
 */
import { expect, test } from 'vitest';
import { parseJson } from '#/base/json';
import type { JsonObject } from '#/base/record';
import { captureRequests, readReply } from '../../../tests/capture_requests';
import { getSubAccounts, inviteSubAccount, setSubAccountRemark } from '../account/sub_accounts';
import { addressParts, BankAccount, BankAccountForm, displayName, personCerts } from './bank_accounts';
import {
  canCancel,
  canEnjoyBalanceSubsidy,
  canSelect,
  getSettlementOrders,
  getSettlements,
  orderType,
  setSettlementType,
  SettlementOverview,
  SettlementsSummary,
  settleOrders,
} from './settlement';

const paging = { page: 1, limit: 20 };
/**
 * The state code is "3" in each request, so the rows that use this helper show that the default of
 * `jstd` follows from the label: "1" for 待结算, empty for 已结算. An explicit `jstd` such as "97" is
 * sent as given.
 */
const asked = (label: string, jstd?: string) =>
  getSettlementOrders(paging, { sou: 'a b&c', state: { value: '3', label }, lx: '', jstd });

// An empty remark is treated differently by two calls: `settleOrders` leaves out an empty `bz2`,
// while `setSubAccountRemark` sends `bz=`.
test.each([
  [() => asked('待结算'), 'user_main/get_jsddlb page=1 limit=20 sou=a b&c xzzt=3 lx= sj= jstd=1'],
  [() => asked('已结算'), 'user_main/get_jsddlb page=1 limit=20 sou=a b&c xzzt=3 lx= sj= jstd='],
  [() => asked('已结算', '97'), 'user_main/get_jsddlb page=1 limit=20 sou=a b&c xzzt=3 lx= sj= jstd=97'],
  [() => setSettlementType('toBalance'), 'user_main/set_jsfs jsfs=99'],
  [() => settleOrders('1', ['5', '6'], { bz2: '' }), 'user_main/jiesuan_zh fs=1 id[0]=5 id[1]=6'],
  [
    () => settleOrders('97', ['5'], { qbid: '8', bz2: '货款' }),
    'user_main/jiesuan_zh fs=97 id[0]=5 qbid=8 bz2=货款',
  ],
  [() => inviteSubAccount('7', { resend: true }), 'user_zu/yaoqing uid=7 faznx=1'],
  [() => inviteSubAccount('7', { bz: '李' }), 'user_zu/yaoqing uid=7 bz=李'],
  [() => setSubAccountRemark('3', ''), 'user_zu/xiugai id=3 bz= lx=备注'],
])('the call %s sends the request %s', async (run, sent) => {
  expect(await captureRequests(run)).toBe(sent);
});

test('getSubAccounts() requests all members in one page, with a timestamp that prevents a cached reply', async () => {
  // The value of `_` changes with every run, so a pattern replaces the exact text. Current
  // timestamps in milliseconds have 13 digits.
  expect(await captureRequests(getSubAccounts)).toMatch(/^user_zu\/v_userlb page=1 limit=10000 _=\d{13}$/);
});

test('canSelect() accepts only unsettled sales that the user has to settle by hand', () => {
  const order = { xzzt: 0, jstd: '0', zt: '0' };
  // Each variant changes one field of an order that can be selected, so each `false` is caused by
  // that field alone.
  const others = [{ xzzt: 1 }, { jstd: '' }, { zt: '1' }].map((change) => ({ ...order, ...change }));
  expect([order, ...others].map(canSelect)).toEqual([true, false, false, false]);
});

test('canEnjoyBalanceSubsidy() returns true for an order that sold a domain, and false for a discount order or an order of unknown type', () => {
  const types = ['PUSH域名', 'push域名', '金牌折扣'].map((lx) => ({ lx }));
  // The type is matched with its exact case: "push域名" in lower case is unknown and therefore gets
  // no subsidy.
  expect(types.map(orderType)).toEqual(['pushDomain', 'unknown', 'goldDiscount']);
  expect(types.map(canEnjoyBalanceSubsidy)).toEqual([true, false, false]);
});

test('canCancel() returns false for a settlement to the account balance', () => {
  // "99" is the code that `setSettlementType('toBalance')` sends. The map of methods in a later
  // test names it 余额, and "97" 银行卡.
  expect(canCancel({ zt: '9', jstd: '99' })).toBe(false);
  expect(canCancel({ zt: '7', jstd: '97' })).toBe(true);
});

// The total can be next to the rows or nested with them under `data`, and can be a text or a
// number. Both forms must give the number 30.
test.each([{ count: '30', data: [{ id: 5 }] }, { data: { count: 30, data: [{ id: 5 }] } }])(
  'getSettlements() reads a page from %j',
  async (json) => {
    const page = await readReply(() => getSettlements(paging, { jssou: '', zt: '' }), json);
    expect([page.rows.map(({ id }) => id), page.total]).toEqual([['5'], 30]);
  },
);

test('SettlementOverview leaves out cryptocurrencies without a network', () => {
  // Names and networks are trimmed before the check for emptiness. USDT keeps one network, BTC has
  // only a blank one, and the value of ETH isn't a list, so only USDT remains.
  const { szqbpz } = SettlementOverview.parse({ szqbpz: { ' USDT': ['TRC20 ', ''], BTC: [' '], ETH: 'x' } });
  expect(szqbpz).toEqual([{ bz: 'USDT', wl: ['TRC20'] }]);
});

test('SettlementsSummary reads the settlement methods from several maps', () => {
  // An empty array is read as a record with empty texts. In `jsfs_lx`, the names are the keys, the
  // maps are merged in order, and the entry "x" is skipped because it isn't a map.
  const summary = SettlementsSummary.parse({
    jszjtj: [],
    jsfs_lx: [{ 银行卡: 97, 余额: 99 }, 'x', { 汉罗: 1 }],
  });
  expect(summary.jszjtj.zqian).toBe('');
  expect(summary.jsfs_lx.map(({ value, label }) => value + label)).toEqual(['97银行卡', '99余额', '1汉罗']);
});

// A map is swapped only if more than half of its entries have a numeric name and a non-numeric
// code. With 个人→1 and 2→企业, that is one of two, so nothing is swapped and "个人1" is the code 个人
// with the name 1. For a repeated code, the last name wins but the first position stays, hence 1C
// before 2B.
test.each([
  [
    'the server can send the types of account holders as a map from name to code',
    '{"个人":1,"企业":"2"}',
    ['1个人', '2企业'],
  ],
  [
    'the server can send the types of account holders as a map from code to name',
    '{"2":"企业","1":"个人"}',
    ['2企业', '1个人'],
  ],
  [
    'a map of account holder types is read as "name to code" only if more than half of its keys are names',
    '{"个人":1,"2":"企业"}',
    ['个人1', '2企业'],
  ],
  [
    'if the server sends two names for the same code of a holder type, the second name is used',
    '[{"1":"A"},{"2":"B"},{"1":"C"}]',
    ['1C', '2B'],
  ],
  ['a holder type without a name gets an empty name', '{"1":null}', ['1']],
  [
    'if the server sends a text instead of the map of account holder types, the list of types is empty',
    '"x"',
    [],
  ],
])('BankAccountForm reads the types of account holders: %s', (_, json, read) => {
  // The maps are JSON texts read by `parseJson` because the order of the keys counts. In a plain
  // object, JavaScript lists integer keys in ascending order, so "1" would come before "2" in the
  // second case.
  const { js_ztlx } = BankAccountForm.parse(parseJson(`{"js_ztlx":${json}}`) as JsonObject);
  expect(js_ztlx.map(({ value, label }) => value + label)).toEqual(read);
});

// A text is split at "," and empty parts are dropped. A number is neither a text nor a list, so it
// gives no countries.
test.each([
  ['DE,,FR', ['DE', 'FR']],
  ['', []],
  [7, []],
  [
    [1, '', 'AT'],
    ['1', 'AT'],
  ],
])('BankAccountForm reads %j as the list of countries whose banks have a BIC', (js_yhomgj, read) => {
  expect(BankAccountForm.parse({ js_yhomgj }).js_yhomgj).toEqual(read);
});

test('displayName() leaves out the unknown parts of a bank account', () => {
  // Without a holder, the name falls back to "--". The currency has no `yhbztxt` here, so its code
  // `yhbz` is shown.
  const name = (fields: object) => displayName(BankAccount.parse({ ...fields }));
  expect([name({}), name({ xm: '李', yhzhhm: '62', yhbz: 'CNY' })]).toEqual(['--', '李(62)(CNY)']);
});

test('personCerts() and addressParts() split a text from the server into its parts', () => {
  expect([personCerts({ tu1: 'a##b' }), personCerts({ tu1: '' })]).toEqual([['a', 'b'], []]);
  // Only the first three parts have a fixed meaning. The rest is joined again with "|", so a
  // street that contains the separator isn't cut off.
  expect(addressParts({ yhdz: 'CN|沪|沪|路|1号' })).toEqual({
    country: 'CN',
    province: '沪',
    city: '沪',
    detail: '路|1号',
  });
  // Splitting an empty text gives one empty part. The defaults fill in the province and the city,
  // so no part is undefined.
  expect(addressParts({ yhdz: '' })).toEqual({ country: '', province: '', city: '', detail: '' });
});

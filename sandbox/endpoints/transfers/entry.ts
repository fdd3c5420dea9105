/*
 * Handles requests to sell domains here that stay at another registrar. `user_rk/add` creates a
 * request in state 1, `pushok` moves it to 2, and `quxiao` cancels it. The handlers change the
 * array from `requestsOf` in place, so the list shows the result. `verdict` judges a single
 * domain, both for the check in advance and when a request is added.
 */
import { filterRows, oneOf } from '../../conditions';
import { done, pageOf, refused, type Reply } from '../../reply';
import { type Account, DAY, formatTime, lazyState, suffixOf, toAscii, type World } from '../../world';
import type { Endpoint } from '../index';

/** The other registrars whose domains can be sold here without a transfer. */
const REGISTRARS = [
  { zcs: 'yunhai', name: '云海注册', hz: '.com .net .cn .top', zhlx: '会员ID', sl: '200' },
  { zcs: 'beichen', name: '北辰网络', hz: '.com .net', zhlx: '登录邮箱', sl: '500' },
  { zcs: 'qingshi', name: '青石数据', hz: '.com .xyz', sl: '0' },
];

/**
 * One request can cover several domains, which share one state. `outside` is the user's account
 * name at the registrar. Everything but `state` is fixed once the request exists.
 */
interface Request {
  readonly id: number;
  readonly names: readonly string[];
  readonly registrar: string;
  readonly outside: string;
  readonly at: number;
  state: keyof typeof STATES;
}
/**
 * The keys are also the type of `Request.state`. Their order matters: `quxiao` treats codes above
 * 1 as too late to cancel.
 */
const STATES = { 0: '待审核', 1: '待PUSH', 2: '核实中', 3: '已入库', 4: '未通过', 5: '已取消' } as const;
/** The fee per domain, in yuan. */
const FEE = 10;

/** The requests of an account, newest first. */
const requestsOf = lazyState(({ uid }: Account): Request[] =>
  [1, 0, 2, 3, 4, 5].map((state, i) => ({
    id: uid * 10 + i,
    names: [`entry${state}.com`, 'xn--fiq228c.net', 'lanternvale.com'].slice(0, state === 1 ? 3 : 1),
    registrar: REGISTRARS[i % 3]!.zcs,
    outside: `8800${i}`,
    at: Date.now() - (i * 4 + 1) * DAY,
    state: state as Request['state'],
  })),
);

/**
 * Stops at the first obstacle, so the order of the checks decides which message the user sees. A
 * code below 1 in the reply means refusal.
 */
function verdict(world: World, zcs: string, typed: string): Reply {
  const registrar = REGISTRARS.find((each) => each.zcs === zcs);
  const name = toAscii(typed);
  if (!registrar) return refused('注册商不存在');
  if (world.domains.has(name)) return refused('域名已在本站');
  // Splitting compares whole suffixes. A search in the unsplit text would find ".co" within
  // ".com".
  if (!registrar.hz.split(' ').includes(`.${suffixOf(name)}`)) return refused('该注册商不支持此后缀');
  // Only reached for `yunhai`, the one registrar here that lists .cn. For the others, the line
  // above has already refused.
  if (suffixOf(name) === 'cn') return refused('CN域名入库,请先完成授权!');
  return { ...done, msg: '可以入库', danjia: FEE };
}

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_rk/zcs': () => ({
    ...done,
    yhq: 3,
    data: Object.fromEntries(REGISTRARS.map((registrar) => [registrar.zcs, registrar])),
  }),

  /**
   * Returns the user's account name at another registrar, from the last request for this registrar. Empty if there is
   * no such request.
   */
  'user_rk/get_zid': (_, { zcs }, { account }) => ({
    ...done,
    msg: requestsOf(account).find(({ registrar }) => registrar === zcs)?.outside ?? '',
    danjia: FEE,
  }),

  'user_rk/ymyz': (world, { zcs = '', ym = '' }) => verdict(world, zcs, ym),

  'user_rk/add': (world, { zcs = '', zid = '', ymlb = '' }, { account }) => {
    // An empty `ymlb` still yields one empty name, so the list is never empty and `verdict` has
    // something to judge.
    const names = ymlb.split(',').map(toAscii);
    // All or nothing: one refused name turns the whole request down, and the first refusal becomes
    // the reply.
    const wrong = names.map((name) => verdict(world, zcs, name)).find(({ code }) => code < 1);
    if (wrong || !zid) return wrong ?? refused('请填写您在该注册商的账号');
    // Added at the front to keep the newest first. `get_zid` relies on this when it takes the
    // first match as the latest account name.
    requestsOf(account).unshift({
      id: world.newId(),
      names,
      registrar: zcs,
      outside: zid,
      at: Date.now(),
      state: 1,
    });
    return { ...done, msg: '入库申请已提交，请尽快到注册商处PUSH域名。是否查看入库列表？' };
  },

  'user_rk/ruku_list': (_, form, { account }) => {
    const found = filterRows(requestsOf(account), form, {
      zt: oneOf(({ state }) => state),
      zcs: oneOf(({ registrar }) => registrar),
    });
    // `qian` is the fee for the whole request: three names at 10 yuan make 30.
    return pageOf(found, form, ({ id, names, registrar, outside, at, state }) => ({
      id,
      ymlb: names,
      ymsl: names.length,
      qian: names.length * FEE,
      zcs: registrar,
      zid: outside,
      tjsj: formatTime(at),
      zt: state,
      zt_txt: STATES[state],
      zinfo: `ruku@${registrar}.example`,
    }));
  },

  'user_rk/v_data': () => ({
    ...done,
    data: {
      zt: Object.fromEntries(Object.entries(STATES).map(([code, name]) => [name, code])),
      zcs: Object.fromEntries(REGISTRARS.map(({ zcs, name }) => [zcs, name])),
    },
  }),

  'user_rk/pushok': (_, { id }, { account }) => {
    // Ids arrive as text, so the number is converted for the comparison. A missing id matches
    // nothing and is refused below.
    const request = requestsOf(account).find((each) => String(each.id) === id);
    if (request?.state !== 1) return refused('该申请无需PUSH');
    request.state = 2;
    return { ...done, msg: '已提交，请等待核实' };
  },

  'user_rk/quxiao': (_, { id }, { account }) => {
    const request = requestsOf(account).find((each) => String(each.id) === id);
    // States 0 and 1 can still be cancelled. From 2 on, the user has already reported the PUSH or
    // the request has ended.
    if (!request || request.state > 1) return refused('该申请已无法取消');
    request.state = 5;
    return { ...done, msg: '入库申请已取消' };
  },
};

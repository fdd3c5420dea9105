import {
  byCode,
  type Conditions,
  dateRange,
  filterRows,
  matchesWords,
  nameConditions,
  numberRange,
  sortRows,
} from '../../conditions';
import { done, type Form, outcomes, pageOf, refused, type Reply } from '../../reply';
import {
  type Account,
  type Backorder,
  DAY,
  type Drop,
  formatDay,
  formatTime,
  historyOf,
  lazyState,
  toAscii,
  type World,
} from '../../world';
import type { Endpoint, OpenEndpoint } from '../index';
import { standingOf } from '../registration';

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'newcha/get_list_app': (world, form, { account }) => {
    const drops = [...dropsOf(world).values()].sort((a, b) => isLate(a) - isLate(b) || a.at - b.at);
    const found = sortRows(filterRows(drops, form, CONDITIONS), form, [
      ({ at }) => at,
      ({ domain }) => domain.indexOf('.'),
      registeredAt,
    ]);
    const ordered = account ? waitingFor(world, account) : new Set();
    return pageOf(found, form, (drop) => ({
      ym: drop.domain,
      cd: drop.domain.indexOf('.'),
      zcsj: formatDay(registeredAt(drop)),
      scsj: formatTime(drop.at),
      zt: isComing(drop) ? 1 : 0,
      ydzt: ordered.has(drop.domain) ? 1 : 0,
      key: String(drop.id),
      gj: drop.id % 9 === 0 ? '--' : String(valueOf(drop)),
      jj: ['双拼，行业词', '', '年份久，曾建站', '--'][drop.id % 4],
      icon2: drop.id % 5 === 0 ? ['bd_rz', 'qiang'] : [],
      free: isFree(drop) ? 1 : 0,
      fav: account?.collected.has(drop.domain) ? 1 : 0,
    }));
  },

  /** Returns the current state of the expiring domain `ym`. `kvkey` is the `key` of the domain's row in the list. */
  'newcha/cha_zc': (world, { ym = '', kvkey }) => {
    const drop = dropsOf(world).get(ym);
    if (!drop || String(drop.id) !== kvkey) return refused('查询已过期，请刷新列表');
    const { zt, id } = standingOf(world, ym);
    // The app wants to know whether an expiring domain is available (1) or registered again (2). The sandbox doesn't
    // know this: for such a domain, `standingOf` only returns 5. So the sandbox makes up an answer.
    return { ...done, zt: zt === 5 ? (drop.id % 2) + 1 : zt, id };
  },

  /** Returns whether a domain can be backordered, and the recommended channel if there is one. */
  'qiang/cha_ydzt': (world, { ym = '' }) => {
    const name = toAscii(ym.toLowerCase());
    if (!name.includes('.')) return refused('域名格式不正确');
    const drop = dropsOf(world).get(name);
    const { zt, id } = standingOf(world, name);
    if (!drop || !isComing(drop)) return { ...done, zt: zt === 5 ? 0 : zt, id };
    const td = name.endsWith('.cn') ? CHANNELS[1]!.id : '';
    return {
      ...done,
      zt: 5,
      td,
      scsj: formatTime(drop.at),
      sclx: typeOf(drop),
      mianfei: isFree(drop) ? 1 : 0,
    };
  },

  'qiang/app_get_td': (_, __, { account }) => ({
    ...done,
    yhtd: account ? usualOf(account).channel : 0,
    mrtd: 11,
    ydtd: CHANNELS,
  }),
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'newcha/add_sc': (world, { ym = '' }, { account }) => {
    if (!dropsOf(world).has(ym)) return refused('该域名不在删除列表中');
    account.collected.set(ym, Date.now());
    return { ...done, msg: '收藏成功' };
  },
  'newcha/qx_sc': (_, { ym = '' }, { account }) =>
    account.collected.delete(ym) ? { ...done, msg: '取消成功' } : refused('该域名未收藏'),

  'qiang/save_mrtd': (_, { id }, { account }) => {
    if (!CHANNELS.some((channel) => channel.id === id)) return refused('通道不存在');
    usualOf(account).channel = Number(id);
    return { ...done, msg: '设置成功' };
  },
  'qiang/del_mrtd': (_, __, { account }) => {
    usualOf(account).channel = 0;
    return { ...done, msg: '已恢复默认' };
  },

  /**
   * Places one backorder per domain and freezes its deposit. If the server refuses one domain, the other backorders
   * stay.
   */
  'qiang/add': (world, form, { account }) => {
    const names = (form.ymlb ?? '').split(',');
    const channel = CHANNELS.find(({ id }) => id === form.ydfs);
    if (form.chkagreement !== '1') return refused('请先同意协议');
    if (!channel) return refused('预订通道不存在');
    if (names.length > 20) return refused('一次最多预订20个域名');
    if (form.ys !== undefined && !/^\d+$/.test(form.ys)) return refused('预算金额不正确');
    return outcomes(names.map((ym) => ({ ...order(world, account, ym, channel, form), ym })));
  },

  /** The filter options for the state of backorders. */
  'user_yd/v_yd': () => ({
    ...done,
    data: { isdl: 1, zt: [{ 预订中: '0', 我得标的: '1', 竞价中: '2', 未得标: '3' }] },
  }),

  'user_yd/get_list_new': (world, form, { account }) => {
    const found = filterRows(ordersOf(world, account), form, ORDER_CONDITIONS(world));
    found.sort((a, b) => (form.field === 'qian' ? a.price - b.price : b.at - a.at));
    if (form.field && form.order === 'desc') found.reverse();
    return pageOf(found, form, (each) => ({
      id: each.id,
      ym: each.domain,
      qian: each.price.toFixed(2),
      qian1: (stateOf(each) === 0 ? termsOf(each).deposit : 0).toFixed(2),
      sj: formatTime(each.at),
      scsj: formatTime(deletedAt(world, each)),
      sclx: 'Delete',
      zt: stateOf(each),
      zttxt: STATES[stateOf(each)],
      ys: termsOf(each).budget,
      bz: account.notes.get(each.domain) ?? '',
    }));
  },

  'user_yd/yd_set': (world, { ym, ys = '' }, { account }) => {
    const found = ordersOf(world, account).find(({ domain }) => domain === ym);
    if (!found || stateOf(found) !== 0) return refused('该域名不在预订中');
    if (!/^\d{1,8}$/.test(ys)) return refused('预算金额不正确');
    termsOf(found).budget = `${ys}.00`;
    return { ...done, msg: ys === '0' ? '取消成功' : '设置成功' };
  },

  'p/chabz': (_, { ym = '' }, { account }) => ({ ...done, bz: account.notes.get(ym) ?? '' }),
};

// --- Channels ---

const channel = (
  id: number,
  px: number,
  qian: number,
  qian1: number,
  jk: number,
  hz: string,
  cglsm: string,
) => ({
  id: String(id),
  px: String(px),
  qian: String(qian),
  qian1: String(qian1),
  jk: String(jk),
  hz,
  cglsm,
});
const CHANNELS = [
  channel(11, 1, 55, 20, 12, '.com .net .org .info', '适合普通域名'),
  channel(12, 2, 79, 30, 26, '.com .net .cn .com.cn', '成功率较高'),
  channel(15, 3, 158, 50, 48, '全部后缀', '成功率最高'),
];
/** The channel that the account has set as its default. 0 means none. */
const usualOf = lazyState(() => ({ channel: 0 }));

// --- Expiring domains ---

/** The expiring domains by name. If the list contains a domain twice, the map has its last row. */
const dropsOf = ({ drops }: World): ReadonlyMap<string, Drop> =>
  new Map([...drops.values()].map((drop) => [drop.domain, drop]));
const isComing = ({ at }: Drop): boolean => at > Date.now();
const isLate = (drop: Drop): number => Number(!isComing(drop));
const isFree = ({ id }: Drop): boolean => id % 6 === 0;
const typeOf = ({ id }: Drop): string => (id % 3 === 0 ? '预释放' : 'Delete');
const valueOf = ({ id }: Drop): number => ((id * 7919) % 900) * 10 + 80;
const registeredAt = ({ domain, at }: Drop): number => at - (historyOf(domain).years + 1) * 365 * DAY;
export const collectedOf = (world: World, { collected }: Account): readonly Drop[] =>
  [...dropsOf(world).values()].filter((drop) => collected.has(drop.domain) && isComing(drop));

const CONDITIONS: Conditions<Drop> = {
  ...nameConditions(({ domain }) => domain),
  ...numberRange('jg', valueOf),
  ...dateRange('zcsj', registeredAt),
  /**
   * The condition for the deletion of a domain. "wei": the domain isn't deleted yet. "yi": the domain is already
   * deleted. Any other value contains the possible days of the deletion, separated by commas.
   */
  scsj: (drop, value) => {
    if (value === 'wei' || value === 'yi') return isComing(drop) === (value === 'wei');
    return value.split(',').includes(formatDay(drop.at));
  },
};

// --- Orders ---

const STATES = ['预订中', '直接得标', '竞价得标', '竞价中', '他人得标', '竞价失败', '已被赎回', '抢注失败'];
const CODES: Readonly<Record<Backorder['state'], readonly number[]>> = {
  waiting: [0],
  caught: [1, 2],
  'in auction': [3],
  missed: [7, 6, 4, 5],
};
const stateOf = ({ id, state }: Backorder): number => CODES[state][id % CODES[state].length]!;

/** The deposit and the budget for offline bids, in yuan. A budget of 0 means that the backorder has no budget. */
const termsOf = lazyState(({ id, price }: Backorder) => ({
  deposit: Number(CHANNELS.find(({ qian }) => Number(qian) === price)!.qian1),
  budget: id % 3 === 0 ? '300.00' : '0',
}));

const ordersOf = ({ backorders }: World, { uid }: Account): Backorder[] =>
  [...backorders.values()].filter((each) => each.uid === uid);
/** The domains that the account has ordered and that aren't deleted yet. */
const waitingFor = (world: World, account: Account): ReadonlySet<string> =>
  new Set(ordersOf(world, account).flatMap((each) => (stateOf(each) === 0 ? each.domain : [])));
const deletedAt = (world: World, { domain, at }: Backorder): number => dropsOf(world).get(domain)?.at ?? at;

const ORDER_CONDITIONS = (world: World): Conditions<Backorder> => ({
  sou: ({ domain }, words) => matchesWords(domain, words),
  czfs: byCode({
    0: (each) => stateOf(each) === 0,
    1: (each) => [1, 2].includes(stateOf(each)),
    2: (each) => stateOf(each) === 3,
    3: (each) => stateOf(each) > 3,
  }),
  scsj: (each, value) => formatDay(deletedAt(world, each)) === value,
  ...numberRange('ys', (each) => Number(termsOf(each).budget)),
  yszt: byCode({
    0: () => true,
    1: (each) => Number(termsOf(each).budget) > 0,
    2: (each) => Number(termsOf(each).budget) === 0,
  }),
});

function order(
  world: World,
  account: Account,
  ym: string,
  { qian, qian1 }: (typeof CHANNELS)[number],
  form: Form,
): Reply {
  const domain = toAscii(ym.toLowerCase());
  const drop = dropsOf(world).get(domain);
  if (!drop || !isComing(drop)) return refused('未在删除列表中，暂时无法预订', -201);
  if (waitingFor(world, account).has(domain)) return refused('您已预订过该域名', -9);
  const deposit = isFree(drop) ? 0 : Number(qian1);
  const short = world.freeze(account, deposit * 100, '预订保证金', domain);
  if (short) return short;
  const { uid } = account;
  const placed: Backorder = {
    id: world.newId(),
    domain,
    uid,
    price: Number(qian),
    at: Date.now(),
    state: 'waiting',
  };
  world.backorders.set(placed.id, placed);
  Object.assign(termsOf(placed), { deposit, budget: form.ys ?? '0' });
  if (form.bzsm) account.notes.set(domain, form.bzsm);
  return { ...done, msg: '预订成功' };
}

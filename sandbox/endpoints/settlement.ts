/*
 * Keeps the income of a seller from the sale to the payout. `earn` adds an order for a sale,
 * `settle` groups selected orders into a settlement and marks them as requested, and a cancelled
 * settlement gives its orders back. Payouts go to the balance, a Hanlo account, a wallet or a bank
 * account, and the last three must be set up before `settle` accepts them. All of this is state
 * per account in `settlementsOf`, which starts with sample data and which the handlers change in
 * place. Amounts are in fen until `yuan` formats them for a reply.
 */
import { between, filterRows, matchesWords, oneOf } from '../conditions';
import { done, type Form, itemsOf, optionsIn, pageOf, refused, type Reply } from '../reply';
import { type Account, DAY, domainName, formatTime, lazyState, type World, yuan } from '../world';
import { SeededRandom } from '../world/random';
import type { Endpoint } from './index';

/** The states of an order by their labels. `xzzt` is the code of the state, `jstd` the code of the payout method. */
const STATES = {
  待手动结算: { xzzt: 5, jstd: '0' },
  待推送汉罗: { xzzt: 1, jstd: '0' },
  余额待结算: { xzzt: 4, jstd: '99' },
  已推送汉罗: { xzzt: 3, jstd: '1' },
  已结算: { xzzt: 3, jstd: '99' },
  暂不可结算: { xzzt: 2, jstd: '0' },
  数字账户结算中: { xzzt: 6, jstd: '98' },
  银行卡结算中: { xzzt: 8, jstd: '97' },
} as const;
type State = keyof typeof STATES;
const TYPES = ['一口价', 'PUSH域名', '域名拍卖', '金牌折扣', '委托出售', '其他折扣'];

/** The income from a sale. `amount` is in fen (1/100 yuan). */
interface Order {
  readonly id: number;
  readonly type: string;
  readonly amount: number;
  readonly at: number;
  readonly domain: string;
  /**
   * The only field that changes. Settlements hold the same order objects as the account's list, so
   * a new state shows up in both.
   */
  state: State;
}

/**
 * A payout of one or more orders. `way` is a key of `WAYS` and `state` a key of
 * `SETTLEMENT_STATES`. `to` is the account number or address that was in use at the time of the
 * request, so later changes to the payout accounts don't affect it.
 */
interface Settlement {
  readonly id: number;
  readonly way: string;
  readonly orders: readonly Order[];
  readonly to: string;
  readonly at: number;
  state: string;
  remark: string;
}

/**
 * A bank account for payouts. `form` keeps the request as the user sent it, and the list and the
 * detail view read their fields from it.
 */
interface Payee {
  readonly id: number;
  readonly form: Form;
  readonly at: number;
  /**
   * A key of `PAYEE_STATES`. Only "1" can receive money, only "0" can be deleted, and only "3" can
   * be sent in again under the same id.
   */
  state: '0' | '1' | '2' | '3';
  note: string;
}

const PAYEE: Form = {
  yhbz: 'USD',
  yhlx: '1',
  yhzhxing: '沙',
  yhzhming: '小盒',
  yhzhhm: '622208806217',
  yhmc: 'Sandbox Bank',
  yhgj: 'SG',
  swift_code: 'SANDSGSG',
  yhdz: 'CN|浙江|杭州|文三路|168号',
  skrgj: 'CN',
  youbian: '310000',
  'skrzj[0]': 'upload/168_passport.png',
  'zxxy[0]': 'upload/168_agreement.pdf',
};

/**
 * Builds the sample data on the first use by an account. The random numbers start from the `uid`,
 * so an account gets the same amounts and domains again. Adding or reordering calls of `random`
 * changes all the values after them.
 */
export const settlementsOf = lazyState(({ uid }: Account) => {
  const random = new SeededRandom(uid);
  const now = Date.now();
  const states = Object.keys(STATES) as State[];
  const orders = Array.from({ length: 86 }, (_, i): Order => {
    // Three of four orders can be settled by hand. The others go through the states in turn: order
    // 2 gets state 0, order 6 state 1, order 30 state 7, and order 34 starts over with state 0.
    const state = i % 4 === 2 ? states[(i >> 2) % states.length]! : '待手动结算';
    // Whole hundreds of yuan, plus 50 yuan for every fifth order. A draw of 16 gives 160,000 fen,
    // or 165,000 fen with the extra 50 yuan.
    const amount = random.whole(16, 1800) * 10_000 + (i % 5 === 0 ? 5000 : 0);
    const at = now - (i + random.next()) * DAY;
    // The ids fall from 8600 to 8515, so the first order has the highest id. `earn` relies on this
    // when it picks the next id.
    return { id: 8600 - i, type: TYPES[i % TYPES.length]!, amount, at, domain: domainName(random), state };
  });
  const payee = (id: number, state: Payee['state'], note = '', change: Form = {}): Payee => ({
    id,
    state,
    note,
    at: now - id * DAY,
    form: { ...PAYEE, ...change },
  });
  // The id also determines the age and the orders. Settlement 35 is 5 days old and takes the
  // orders at the indexes 35 to 37, because 35 % 3 is 2. Settlement 36 is 4 days old and takes
  // only the order at index 36.
  const settlement = (id: number, way: string, state: string, to: string): Settlement => ({
    id,
    way,
    state,
    to,
    at: now - (40 - id) * DAY,
    orders: orders.slice(id, id + 1 + (id % 3)),
    remark: id % 2 ? '年底货款' : '',
  });
  return {
    orders,
    payees: [
      payee(4, '0'),
      payee(3, '3', '请补充护照的首页', { yhzhhm: '8888016800' }),
      payee(2, '2', '账号与户名不符', { yhzhhm: '4444016800', yhlx: '2', gsmc: '沙盒网络有限公司' }),
      payee(1, '1'),
    ],
    settlements: [
      settlement(36, '1', '7', 'HL168168'),
      settlement(35, '97', '8', PAYEE.yhzhhm!),
      settlement(34, '98', '0', 'TSandbox168168168168168168168168'),
      settlement(33, '97', '2', PAYEE.yhzhhm!),
      settlement(32, '99', '1', ''),
      settlement(31, '98', '3', 'TSandbox168168168168168168168168'),
      settlement(30, '1', '4', 'HL168168'),
    ],
    wallet: undefined as { readonly bz: string; readonly wl: string; readonly qbdz: string } | undefined,
    hanlo: '',
    /** The payout method for new orders: a key of `RULES`. */
    rule: '0',
  };
});

/** Adds an order for a sale of `price` yuan. The seller gets the money when the order is settled. */
export function earn(seller: Account | undefined, type: string, price: number, domain: string): void {
  // Sales without a seller account earn nothing.
  if (!seller) return;
  const { orders, rule } = settlementsOf(seller);
  // Continues from the newest order, so 8600 is followed by 8601. The default covers an empty
  // list, which would otherwise fail to destructure.
  const [{ id } = { id: 8600 }] = orders;
  // Orders have to be added at the front, because the next call reads the highest id there.
  // `NEW[rule]` exists as long as `NEW` and `RULES` have the same keys, since 'user_main/set_jsfs'
  // only accepts keys of `RULES`.
  orders.unshift({ id: id + 1, type, amount: price * 100, at: Date.now(), domain, state: NEW[rule]! });
}

/** The state of a new order, by the payout method that the account has set. */
const NEW: Readonly<Record<string, State>> = { 0: '待手动结算', 1: '待推送汉罗', 99: '余额待结算' };
/**
 * The payout methods. `AFTER` needs the same keys: `faultOf` checks the method against this table,
 * and `settle` then looks it up there.
 */
const WAYS: Readonly<Record<string, string>> = { 99: '余额', 1: '汉罗', 98: '数字账户', 97: '银行卡' };
/** The state of an order after the user has requested its payout, by payout method. */
const AFTER: Readonly<Record<string, State>> = {
  99: '已结算',
  1: '已推送汉罗',
  98: '数字账户结算中',
  97: '银行卡结算中',
};
const RULES: Readonly<Record<string, string>> = {
  0: '手动结算',
  1: '自动结算到汉罗',
  99: '自动结算到余额(补贴5%)',
};
const SETTLEMENT_STATES: Readonly<Record<string, string>> = {
  0: '待结算',
  1: '结算成功',
  2: '结算失败',
  3: '处理中',
  4: '已取消',
  7: '审核中',
  8: '待补充',
};
const PAYEE_STATES: Readonly<Record<Payee['state'], string>> = {
  0: '待审核',
  1: '审核成功',
  2: '审核失败',
  3: '待补充',
};
const CURRENCIES: Readonly<Record<string, string>> = { USD: '美元', CNY: '人民币', HKD: '港币' };
const COUNTRIES: Readonly<Record<string, string>> = {
  CN: '中国',
  HK: '中国香港',
  SG: '新加坡',
  US: '美国',
  DE: '德国',
};
/** The networks for each currency of a wallet. */
const NETWORKS: Readonly<Record<string, readonly string[]>> = {
  USDT: ['TRC20', 'ERC20', 'BEP20', 'Polygon'],
  USDC: ['ERC20', 'Solana'],
};

/** The exchange rate: yuan per US dollar. */
const RATE = 7.02;
/** The share that the registrar adds if the money goes to the account's balance. */
const SUBSIDY = 0.05;
const SUBSIDISED = ['一口价', 'PUSH域名', '域名拍卖'];
/** The lowest payout in US dollars, by payout method. */
const LEAST: Readonly<Record<string, number>> = { 98: 300, 97: 1500 };

const sumOf = (orders: readonly Order[]) => orders.reduce((sum, { amount }) => sum + amount, 0);
/**
 * Returns the sum of all settlements, without failed and cancelled ones. With `wanted`, only counts settlements with
 * this payout method.
 */
const settledOf = (account: Account, wanted?: string): string => {
  // Settlements that are still under review count too, so the sum goes up with the request and
  // down again when it is cancelled.
  const gone = settlementsOf(account).settlements.filter(
    ({ way, state }) => (!wanted || way === wanted) && state !== '2' && state !== '4',
  );
  return yuan(sumOf(gone.flatMap(({ orders }) => orders)));
};

function payeeRow({ id, form, at, state, note }: Payee) {
  const { yhzhxing = '', yhzhming = '', yhlx = '1', yhbz = '', yhzhhm } = form;
  return {
    id,
    xm: yhzhxing + yhzhming,
    yhlx,
    yhlxtxt: yhlx === '2' ? '企业' : '个人',
    yhbz,
    yhbztxt: CURRENCIES[yhbz],
    yhzhhm,
    tjsj: formatTime(at),
    clsj: state === '0' ? '' : formatTime(at + DAY / 2),
    zt: state,
    zttxt: PAYEE_STATES[state],
    sm: note,
  };
}

/** Returns why the orders can't be paid out with the payout method `fs`. Empty if they can. */
function faultOf(account: Account, orders: readonly (Order | undefined)[], { fs = '', qbid }: Form): string {
  // The order of the checks matters. `every` is true for an empty list, so that case comes first.
  // An unknown order id arrives as undefined and fails the check of the state, so the sum after it
  // can treat all entries as orders.
  const { hanlo, wallet, payees } = settlementsOf(account);
  if (orders.length === 0) return '请选择结算订单';
  if (!orders.every((order) => order?.state === '待手动结算')) return '订单已提交结算，请勿重复提交';
  // 2000 yuan are about 284.90 dollars, too little for a wallet with its minimum of 300. 2200 yuan
  // are about 313.39 dollars and pass. Methods that `LEAST` doesn't contain have no minimum.
  const dollars = sumOf(orders as Order[]) / 100 / RATE;
  if (dollars < (LEAST[fs] ?? 0)) return `单次最低${LEAST[fs]}美金`;
  if (fs === '1' && !hanlo) return '请先绑定汉罗账号';
  if (fs === '98' && !wallet) return '请先绑定钱包地址';
  if (fs === '97' && !account.isAgent) return '仅限金牌用户使用';
  const approved = payees.some(({ id, state }) => String(id) === qbid && state === '1');
  if (fs === '97' && !approved) return '收款信息未通过审核';
  // An unknown method passes the checks above, because each of them applies to a certain method,
  // and is refused here.
  return WAYS[fs] ? '' : '请选择结算类型';
}

function settle(world: World, account: Account, form: Form): Reply {
  const { fs = '', qbid, bz2: remark = '' } = form;
  const { orders, settlements, wallet, hanlo, payees } = settlementsOf(account);
  const selected = itemsOf(form, 'id').map((id) => orders.find((order) => String(order.id) === id));
  const fault = faultOf(account, selected, form);
  // Nothing has changed up to this point, so a refused request leaves the orders and the balance
  // as they were.
  if (fault) return refused(fault);
  const own = selected as Order[];
  // Takes the orders out of the state that `faultOf` asks for, so a second request for them is
  // refused.
  for (const order of own) order.state = AFTER[fs]!;
  if (fs === '99') {
    // The bonus only applies to the types in `SUBSIDISED`. An order of 1000 yuan from '一口价' and
    // one of 200 yuan from '委托出售' give 100,000 * 0.05 = 5000 fen extra, 125,000 fen in total. The
    // amount is negative because the account receives it.
    const more = sumOf(own.filter(({ type }) => SUBSIDISED.includes(type))) * SUBSIDY;
    world.pay(account, -sumOf(own) - more, 5, '');
  }
  const payee = payees.find(({ id }) => String(id) === qbid)?.form.yhzhhm;
  const to = { 99: '', 1: hanlo, 98: wallet?.qbdz, 97: payee }[fs] ?? '';
  // A payout to the balance is complete at once. The others start under review, the only state in
  // which they can be cancelled.
  const state = fs === '99' ? '1' : '7';
  settlements.unshift({ id: world.newId(), way: fs, orders: own, to, at: Date.now(), state, remark });
  return { ...done, msg: fs === '99' ? '结算成功' : '提交成功，请等待审核' };
}

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/v_jsdd': (_, __, { account }) => {
    const { orders, payees, wallet, hanlo, rule } = settlementsOf(account);
    const sum = (...states: readonly State[]) =>
      yuan(sumOf(orders.filter(({ state }) => states.includes(state))));
    const waiting = ['待手动结算', '待推送汉罗', '余额待结算', '暂不可结算'] as const;
    // `jsjlzt` maps the labels of states to their codes, but only for the codes 1 to 3, so four of
    // the eight states appear. Both '已推送汉罗' and '已结算' have the code 3 there.
    return {
      ...done,
      data: {
        jsddtj: {
          zqian: settledOf(account),
          qian: sum(...waiting),
          qianx: sum(...waiting, '已推送汉罗'),
          hlid: hanlo || '0',
          hlqian: sum('已推送汉罗'),
          jsqian: sum('已结算'),
          hljsqian: '0',
        },
        jsjlzt: [
          Object.fromEntries(
            Object.entries(STATES)
              .filter(([, { xzzt }]) => [1, 2, 3].includes(xzzt))
              .map(([text, { xzzt }]) => [text, xzzt]),
          ),
        ],
        jsddlx: [Object.fromEntries(TYPES.map((type) => [type, type]))],
        isbdszhb: wallet ? 1 : 0,
        szhbsz: wallet ?? [],
        szqbpz: NETWORKS,
        jsyhkxx: payees.filter(({ state }) => state === '1').map(payeeRow),
        jsfs: rule,
        jsfstxt: RULES[rule],
        jsyebt: String(SUBSIDY * 100),
        huilv: String(RATE),
      },
    };
  },

  'user_main/set_jsfs': (_, { jsfs = '' }, { account }) => {
    if (!RULES[jsfs]) return refused('请选择结算方式');
    // Only affects the orders that `earn` adds from now on. Existing orders keep their state.
    settlementsOf(account).rule = jsfs;
    return { ...done, msg: '设置成功' };
  },

  'user_main/get_jsddlb': (_, form, { account }) => {
    const found = filterRows(settlementsOf(account).orders, form, {
      // Orders that wait at Hanlo have the same code 3 as settled orders. The request asks for them with `jstd` 1.
      xzzt: ({ state }, code, { jstd: asked }) => {
        const { xzzt, jstd } = STATES[state];
        // With the code 3, `jstd` "1" finds the orders at Hanlo, and any other value finds the
        // settled ones. The other codes ignore `jstd`.
        return String(xzzt) === code && (xzzt !== 3 || (jstd === '1') === (asked === '1'));
      },
      // `jstd` only refines the condition `xzzt` above, so it excludes nothing by itself.
      jstd: () => true,
      lx: oneOf(({ type }) => type),
      sj: between(({ at }) => at),
      sou: ({ domain }, words) => matchesWords(domain, words),
    });
    return pageOf(found, form, ({ id, type, amount, at, domain, state }) => ({
      ...STATES[state],
      id,
      lx: type,
      zqian: yuan(amount),
      ym: domain,
      zt: state === '暂不可结算' ? '1' : '0',
      zttxt: state,
      sj: formatTime(at),
      ddsm: type.includes('折扣') ? `${type}返还` : `${type}出售域名 ${domain}`,
    }));
  },

  'user_main/jiesuan_zh': (world, form, { account }) => settle(world, account, form),

  // --- Payout accounts ---

  'user_main/set_jsqb': (_, { bz = '', wl = '', qbdz = '' }, { account }) => {
    // An unknown currency has no networks and is refused here too.
    if (!NETWORKS[bz]?.includes(wl)) return refused('该网络暂不支持');
    if (!/^\w{20,}$/.test(qbdz)) return refused('钱包地址格式不正确');
    settlementsOf(account).wallet = { bz, wl, qbdz };
    return { ...done, msg: '绑定成功' };
  },

  'user_jszh/v_jsyhkdd': () => ({
    ...done,
    data: {
      js_yhkbz: [CURRENCIES],
      js_yhgj: [COUNTRIES],
      js_yhomgj: 'DE,US',
      js_ztlx: [{ 个人: 1, 企业: 2 }],
      js_yhkzt: [PAYEE_STATES],
    },
  }),

  'user_jszh/get_yhkxx_list': (_, form, { account }) => {
    const found = filterRows(settlementsOf(account).payees, form, {
      id: oneOf(({ id }) => id),
      yhhm: oneOf(({ form: { yhzhhm = '' } }) => yhzhhm),
      yhbz: oneOf(({ form: { yhbz = '' } }) => yhbz),
      yhlx: oneOf(({ form: { yhlx = '' } }) => yhlx),
      zt: oneOf(({ state }) => state),
    });
    return pageOf(found, form, payeeRow);
  },

  'user_jszh/get_js_yhksz': (_, { id }, { account }) => {
    const payee = settlementsOf(account).payees.find((each) => String(each.id) === id);
    if (!payee) return refused('收款信息不存在');
    const files = (name: string) => itemsOf(payee.form, name).join('#');
    return {
      ...done,
      data: { ...payee.form, id, tu1: files('skrzj'), tu2: files('zxxy'), tu3: files('sydjzh') },
    };
  },

  'user_jszh/jiesuan_up': (world, { jsup }) =>
    jsup ? { ...done, data: `upload/${world.newId()}_${jsup}` } : refused('请选择文件'),

  'user_jszh/js_bank_add': (world, form, { account }) => {
    const { payees } = settlementsOf(account);
    const { id, yhzhhm = '', yhlx } = form;
    // With an id, the request completes an account that is waiting for more documents. Without
    // one, it adds a new account.
    const old = payees.findIndex((payee) => String(payee.id) === id && payee.state === '3');
    if (id && old < 0) return refused('该收款信息不需要补充');
    // Companies prove their identity with other documents than persons. Both also need the
    // agreement `zxxy`.
    const proofs = yhlx === '2' ? 'sydjzh' : 'skrzj';
    if (itemsOf(form, proofs).length === 0 || itemsOf(form, 'zxxy').length === 0)
      return refused('请上传证件和协议');
    if (!/^\d{8,}$/.test(yhzhhm)) return refused('收款银行账号不正确');
    // A rejected account doesn't block its number, so the user can submit it again. The check is
    // only used for new accounts, because a completed one would find its own old entry.
    const twin = payees.some((payee) => payee.form.yhzhhm === yhzhhm && payee.state !== '2');
    if (!id && twin) return refused('该收款账号已存在');
    // Removes the old entry only after all checks have passed. The new one keeps the id, moves to
    // the front and waits for approval again.
    if (id) payees.splice(old, 1);
    payees.unshift({ id: id ? Number(id) : world.newId(), form, at: Date.now(), state: '0', note: '' });
    return { ...done, msg: '提交成功，请等待审核' };
  },

  'user_jszh/del_js_yhksz': (_, { id }, { account }) => {
    const own = settlementsOf(account);
    const payee = own.payees.find((each) => String(each.id) === id);
    if (payee?.state !== '0') return refused('该收款信息不能删除');
    own.payees.splice(own.payees.indexOf(payee), 1);
    return { ...done, msg: '删除成功' };
  },

  // --- Settlements ---

  'user_main/szhb_jsjl': (_, form, { account }) => {
    const found = filterRows(settlementsOf(account).settlements, form, {
      jssou: oneOf(({ id }) => id),
      jstd: oneOf(({ way }) => way),
      zt: oneOf(({ state }) => state),
      sj: between(({ at }) => at),
    });
    // `LEAST` also decides which payouts are shown in dollars with an exchange rate: 351,000 fen
    // are 3510 yuan, or "500.00" dollars. A new key there changes these rows as well.
    return pageOf(found, form, ({ id, way, orders, to, at, state, remark }) => ({
      id,
      jsfs_lx: `结算到${WAYS[way]}`,
      jstd: way,
      zqian: yuan(sumOf(orders)),
      jzqian: LEAST[way] ? (sumOf(orders) / 100 / RATE).toFixed(2) : '',
      bz: way === '98' ? 'USDT' : way === '97' ? '美元' : '人民币',
      huilv: LEAST[way] ? String(RATE) : '0',
      qbdz: to,
      zt: state,
      zttxt: SETTLEMENT_STATES[state],
      sj: formatTime(at),
      bz2: remark,
      js_ycdksj: state === '0' ? formatTime(at + 6 * DAY).slice(0, 10) : '',
      js_shsm: state === '8' ? '请补充交易合同' : '',
    }));
  },

  'user_main/szhb_jszj': (_, __, { account }) => ({
    ...done,
    data: {
      jszjtj: {
        zqian: settledOf(account),
        yeqian: settledOf(account, '99'),
        hlqian: settledOf(account, '1'),
        szjsqian: settledOf(account, '98'),
        yhjsqian: settledOf(account, '97'),
      },
      jsfs_lx: optionsIn(WAYS),
      jszjzt: optionsIn(SETTLEMENT_STATES),
    },
  }),

  'user_main/cha_jiesuanmx': (_, { id }, { account }) => ({
    ...done,
    data: settlementsOf(account)
      .settlements.find((each) => String(each.id) === id)
      ?.orders.map((order) => ({
        id: order.id,
        lx: order.type,
        jsqian: `￥ ${yuan(order.amount)}`,
        ddsm: `${order.type}出售域名 ${order.domain}`,
        sj: formatTime(order.at),
      })),
  }),

  'user_main/szhbjs_quxiao': (_, { id }, { account }) => {
    const settlement = settlementsOf(account).settlements.find((each) => String(each.id) === id);
    if (settlement?.state !== '7' || settlement.way === '99') return refused('该结算不能取消');
    settlement.state = '4';
    // The orders return to manual settlement whatever payout method the account has set, so
    // `settle` accepts them again.
    for (const order of settlement.orders) order.state = '待手动结算';
    return { ...done, msg: '取消成功' };
  },

  'user_main/gai_jsbz': (_, { jsid, bz2 = '' }, { account }) => {
    const settlement = settlementsOf(account).settlements.find((each) => String(each.id) === jsid);
    if (!settlement) return refused('结算单不存在');
    settlement.remark = bz2;
    return { ...done, msg: '设置成功' };
  },
};

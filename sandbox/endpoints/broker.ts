/*
 * Runs deals in which a broker stands between the buyer and the seller of a domain. A request to
 * buy goes to the front of the account's `bought` list, and the two list endpoints show `bought`
 * and `received` through listOf. Decisions go through answered, which checks that the side is
 * still being asked before it runs the specific answer. The deal objects are shared state: answers
 * change their state, note and log directly.
 */
import { filterRows, matchesWords, oneOf } from '../conditions';
import { done, type Form, optionsIn, pageOf, refused, type Reply } from '../reply';
import { type Account, DAY, formatTime, lazyState, type World } from '../world';
import type { Endpoint, OptionTable } from './index';

/**
 * The keys are the codes that the app receives as `zt`, and the `wtzt` table offers the same codes
 * as filter options.
 */
const STATES = {
  0: '待受理',
  1: '洽谈中',
  2: '待买家付保证金',
  3: '待双方确认',
  4: '交易成功',
  5: '交易关闭',
};

interface Deal {
  readonly id: number;
  readonly domain: string;
  readonly at: number;
  offer: number;
  /** The price that the owner asks for. */
  price: number;
  state: keyof typeof STATES;
  /** The sides that still have to accept or refuse the deal. */
  readonly asked: Set<'buyer' | 'seller'>;
  /**
   * Goes to the app as `msg`. Empty until the deal is closed.
   */
  note: string;
  /**
   * Lines of text with a time, oldest first, because new lines are pushed to the end.
   */
  readonly log: string[];
}

const DOMAINS = [
  'yunqi.example',
  'xn--fiq228c.example',
  'lanhai.example',
  'mogu365.example',
  'hui-yi.example',
];

/** Creates five deals in different states. `first` is the id of the first deal. */
const someDeals = (first: number): Deal[] =>
  ([3, 0, 1, 4, 5] as const).map((state, i) => {
    // The deals are 2, 4, 6, 8 and 10 days old, so the list starts with the newest.
    const at = Date.now() - (i + 1) * 2 * DAY;
    return {
      id: first + i,
      domain: DOMAINS[i]!,
      at,
      offer: 1200 * (i + 1),
      price: 1500 * (i + 1),
      state,
      asked: new Set(state === 3 ? (['buyer', 'seller'] as const) : []),
      note: state === 5 ? '卖家拒绝出售，交易已关闭' : '',
      log: [`提交委托 - ${formatTime(at)}`, `专员已受理 - ${formatTime(at + DAY)}`],
    };
  });

/**
 * `bought`: domains that the user wants to buy. `received`: the user's domains that others want to buy. Newest first.
 */
const dealsOf = lazyState<Account, Record<'bought' | 'received', Deal[]>>(() => ({
  bought: someDeals(7100),
  received: someDeals(7200),
}));

/**
 * Filters and pages one side's deals. In a row, 9 means that this side still has to decide, and 1
 * means that it doesn't.
 */
const listOf = (deals: readonly Deal[], form: Form): Reply =>
  pageOf(
    filterRows(deals, form, {
      sou: ({ domain }, words) => matchesWords(domain, words),
      zt: oneOf(({ state }) => state),
    }),
    form,
    ({ id, domain, at, offer, price, state, asked, note }) => ({
      id,
      ym: domain,
      zt: state,
      zt_txt: STATES[state],
      maizt: asked.has('buyer') ? '9' : '1',
      mjzt: asked.has('seller') ? '9' : '1',
      bjqian: offer,
      mjqian: price,
      tjsj: formatTime(at),
      uid: 116_020,
      kfuid: 88,
      msg: note,
    }),
  );

interface Answering {
  readonly world: World;
  readonly account: Account;
  readonly form: Form;
}

/**
 * Creates an endpoint with which the buyer or the seller accepts or refuses the deal `id`. The request is refused if
 * the server isn't waiting for a decision from this user.
 */
const answered =
  (side: 'buyer' | 'seller', answer: (deal: Deal, by: Answering) => Reply): Endpoint =>
  (world, form, { account }) => {
    const { bought, received } = dealsOf(account);
    // Form fields are text, so the numeric id is converted before the comparison.
    const deal = (side === 'buyer' ? bought : received).find(({ id }) => String(id) === form.id);
    // Covers an unknown id as well as a side that has already answered, so a repeated request
    // can't answer twice.
    if (!deal?.asked.has(side)) return refused('该交易的状态已改变');
    const reply = answer(deal, { world, account, form });
    // The side is only crossed off after a success. A failed payment returns code -110, which
    // leaves the buyer asked and lets them try again.
    if (reply.code >= 1) deal.asked.delete(side);
    return reply;
  };

const close = (deal: Deal, note: string): Reply => {
  Object.assign(deal, { state: 5, note });
  deal.log.push(`${note} - ${formatTime(Date.now())}`);
  return { ...done, msg: '操作成功' };
};

export const tables: Readonly<Record<string, OptionTable>> = {
  wtzt: () => ({ wtzt: optionsIn(STATES) }),
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/zj_add': (world, { ym = '', bjqian = '', sj = '', chkagreement }, { account }) => {
    // Needs at least one dot and no spaces. Letters outside ASCII are allowed, and the name is
    // stored as entered.
    if (!/^[^\s.]+(\.[^\s.]+)+$/.test(ym)) return refused('域名格式不正确');
    if (Number(bjqian) < 100) return refused('报价不能低于100元');
    if (!/^1\d{10}$/.test(sj)) return refused('手机号码格式不正确');
    if (chkagreement !== '1') return refused('请先同意协议');
    const at = Date.now();
    const log = [`提交委托 - ${formatTime(at)}`];
    const deal = { id: world.newId(), domain: ym, at, offer: Number(bjqian), price: 0, note: '', log };
    // A new deal asks neither side, so answered refuses every decision on it at this stage.
    dealsOf(account).bought.unshift({ ...deal, state: 0, asked: new Set() });
    return { ...done, msg: '提交成功' };
  },

  'user_ym/wt_list': (_, form, { account }) => listOf(dealsOf(account).bought, form),
  'user_ym/wt_list2': (_, form, { account }) => listOf(dealsOf(account).received, form),

  'user_ym/wt_log': (_, { id }, { account }) => {
    const deal = dealsOf(account).bought.find((each) => String(each.id) === id);
    return deal ? { ...done, data: deal.log } : refused('委托不存在');
  },
  'user_ym/wt_kfqq': () => ({ ...done, data: '800006168' }),

  'user_ym/wt_xgbj': (_, { id, qian }, { account }) => {
    const deal = dealsOf(account).bought.find((each) => String(each.id) === id);
    // The offer can change only in states 0 and 1, before the deal reaches the deposit.
    if (!deal || deal.state > 1) return refused('该状态下不能修改报价');
    // The negated comparison also refuses a missing or malformed amount: NaN >= 100 is false.
    if (!(Number(qian) >= 100)) return refused('报价不能低于100元');
    deal.offer = Number(qian);
    return { ...done, msg: '修改成功' };
  },

  'user_ym/wt_buyer_ok': answered('buyer', (deal, { world, account }) => {
    // Charging comes first, so a failed payment leaves state and log untouched. The amount is in
    // hundredths: a price of 1500 is charged as 150000.
    const short = world.charge(account, deal.price * 100, 4, deal.domain);
    if (short) return { ...short, code: -110 };
    deal.state = 4;
    deal.log.push(`买家已付款 - ${formatTime(Date.now())}`);
    return { ...done, msg: '付款成功' };
  }),
  'user_ym/wt_buyer_no': answered('buyer', (deal, { form }) => close(deal, `买家违约：${form.sm}`)),
  'user_ym/wt_seller_ok': answered('seller', (deal) => {
    // Consent only adds a line to the log. The state stays as it is, and answered then removes the
    // seller from the sides being asked.
    deal.log.push(`卖家同意出售 - ${formatTime(Date.now())}`);
    return { ...done, msg: '已同意出售' };
  }),
  'user_ym/wt_seller_no': answered('seller', (deal) => close(deal, '卖家拒绝出售')),
};

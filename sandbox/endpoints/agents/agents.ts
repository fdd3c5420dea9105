/*
 * Serves agents: they give coupons and memberships, create invitation codes, look at users, and
 * buy and set a price markup. It also sells the gold account that makes a user an agent.
 * Invitations and markup are lazy state per account, while payments go through the `World`. Prices
 * are in yuan here and are multiplied by 100 for a charge. A purchase is charged first and takes
 * effect only if the charge returned no refusal.
 */
import { filterRows, matchesWords, oneOf } from '../../conditions';
import { done, pageOf, refused } from '../../reply';
import { type Account, DAY, formatTime, lazyState, yuan } from '../../world';
import { movePoints } from '../funds/points';
import type { Endpoint } from '../index';

/**
 * One invitation code. New entries go to the front of the list.
 */
interface Invitation {
  readonly id: number;
  readonly code: string;
  readonly at: number;
  readonly used: boolean;
}

/**
 * `markup` and `markupEnds` change independently: new terms don't prolong the markup, and a
 * purchase doesn't touch the terms.
 */
interface Agency {
  readonly invitations: Invitation[];
  markup: { fs: string; qian: string; excluded: string };
  /** When the account's price markup ends. 0 if the account never had one. */
  markupEnds: number;
}

/**
 * An account starts with one unused invitation from 5 days ago, a used one from 10 days ago, and a
 * markup that runs for another 20 days.
 */
export const agencyOf = lazyState<Account, Agency>(() => ({
  invitations: ['gold7k2', 'gold9x4'].map((code, i) => ({
    id: i + 1,
    code,
    at: Date.now() - (i + 1) * 5 * DAY,
    used: i === 1,
  })),
  markup: { fs: '1', qian: '10', excluded: '100321,110020' },
  markupEnds: Date.now() + 20 * DAY,
}));

/**
 * The keys are the values of `lx` in requests, and the prices are in yuan.
 */
const COUPONS = {
  c20: { title: '续费满减券 ¥20', price: 20 },
  c50: { title: '交易手续费券 ¥50', price: 50 },
};
/**
 * The keys are the values of `sj` in requests.
 */
const MEMBERSHIPS = { 1: { title: '1年', price: 199 }, 3: { title: '3年', price: 499 } };

/** The packages for a price markup: id, price in yuan, duration, label and description. */
const PACKAGES = [
  ['1', '188', '1年', '', '适合新手'],
  ['0', '1288', '10年', '推荐', '每年低至128.8元'],
] as const;

/** The price of a gold account in yuan. */
const GOLD_ACCOUNT = '1888';
/**
 * The one invitation code that is refused. Other codes, or none, are accepted without a lookup in
 * the invitations.
 */
const WRONG_CODE = 'wrong';

/**
 * Adds to the time that is left, or counts from now if the markup has ended. `parseInt` reads the
 * number in front of the unit, so "10年" gives 10 years, or 3650 days. With 20 days left, a package
 * of one year ends in 385 days.
 */
function prolong(agency: Agency, [, , years]: (typeof PACKAGES)[number]): void {
  agency.markupEnds = Math.max(agency.markupEnds, Date.now()) + parseInt(years, 10) * 365 * DAY;
}

/**
 * Creates an endpoint with which an agent gives a coupon or a membership to another account. `table` contains the
 * possible gifts. Each request needs a solved picture captcha.
 * The agent pays from the balance. If `points` is true, the agent can also pay with points: one point per yuan.
 */
const gives =
  (
    field: string,
    points: boolean,
    table: Readonly<Record<string, { readonly price: number; readonly title: string }>>,
  ): Endpoint =>
  (world, form, { account }) => {
    if (!world.pictures.accepts(form.re_yzm)) return refused('验证码错误');
    // `field` names the form field with the gift's key. If the field is missing, the key becomes
    // "undefined", which neither table has, so the request is refused below.
    const gift = table[form[field]!];
    if (!gift) return refused('请选择要赠送的内容');
    if (!world.accounts.has(Number(form.uid))) return refused('该UID不存在');
    // If points aren't allowed, "11" falls through to the check of `xffs` further down and is
    // refused there. Coupons can therefore only be paid from the balance.
    if (form.xffs === '11' && points) {
      if (account.points < gift.price) return refused('积分不足');
      movePoints(world, account, -gift.price, `赠送${gift.title}`);
      return { ...done, msg: '赠送成功' };
    }
    if (form.xffs !== '1') return refused('请选择消费方式');
    // `charge` returns a refusal if it fails and nothing otherwise, so `short` decides which reply
    // goes out. A price of 199 yuan is charged as 19900.
    const short = world.charge(account, gift.price * 100, 4, `赠送${gift.title}`);
    return short ?? { ...done, msg: '赠送成功' };
  };

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_agent/s_yhq_data': () => ({
    ...done,
    data: Object.entries(COUPONS).map(([lx, { title }]) => ({ lx, title })),
  }),
  'user_agent/s_yhq': gives('lx', false, COUPONS),
  'user_agent/s_vip_data': () => ({
    ...done,
    data: Object.fromEntries(Object.entries(MEMBERSHIPS).map(([key, { title }]) => [key, title])),
  }),
  'user_agent/s_vip': gives('sj', true, MEMBERSHIPS),

  'user_agent/yqm_list': (_, form, { account }) => ({
    ...pageOf(
      filterRows(agencyOf(account).invitations, form, { zt: oneOf(({ used }) => Number(used)) }),
      form,
      ({ id, code, at, used }) => ({
        id,
        yqm: code,
        zt: Number(used),
        zt_txt: used ? '已使用' : '未使用',
        qian: '1888',
        dlqian: '800',
        sj: formatTime(at),
      }),
    ),
    sm: '1. 每个邀请码只能使用一次。<br>2. 对方开通后，折扣将返还给您。',
  }),
  'user_agent/scyqm': (world, _, { account }) => {
    const id = world.newId();
    // Derived from the new id, so two created codes don't collide.
    const code = `gold${id}`;
    agencyOf(account).invitations.unshift({ id, code, at: Date.now(), used: false });
    return { ...done, msg: '生成成功', data: code };
  },

  'user_agent/zyh_list': (world, form, { account }) => {
    // Only uid, email and balance are real account data. The rest follows from the position: the
    // third account joined 120 days ago and last signed in 2 days ago.
    const users = [...world.accounts.values()].map(({ uid, email, balance }, i) => ({
      id: uid,
      user: email,
      t_tuiguang: uid === account.uid ? '' : `活动${i}`,
      zqian: yuan(balance),
      kjsqian: yuan(balance / 20),
      jrsj: formatTime(Date.now() - (i + 1) * 40 * DAY),
      dlsj: formatTime(Date.now() - i * DAY),
    }));
    // `sou` is matched against id, email and campaign together, joined into one text.
    const found = filterRows(users, form, {
      sou: ({ id, user, t_tuiguang }, words) => matchesWords([id, user, t_tuiguang].join(), words),
    });
    return pageOf(found, form, (user) => user);
  },

  'user_agent/huo_jiage': (_, _form, { account }) => {
    const { markup, markupEnds } = agencyOf(account);
    const { fs, qian, excluded } = markup;
    const dqsj = markupEnds ? formatTime(markupEnds) : '';
    // `code` is 1 while the markup runs and -1 otherwise. The terms are returned in both cases.
    const mr = { fs, qian, code: markupEnds > Date.now() ? 1 : -1, dqsj };
    return { ...done, data: { mr, pcuid: excluded ? excluded.split(',') : [] } };
  },
  'user_agent/set_jiage': (_, { fs = '', qian = '', pcuid = '' }, { account }) => {
    // The limit is 100 for `fs` "1" and 10,000 otherwise. Text that isn't a number becomes NaN,
    // fails both comparisons and is refused because of the outer negation.
    if (!(Number(qian) > 0 && Number(qian) <= (fs === '1' ? 100 : 10_000))) return refused('加价幅度不正确');
    agencyOf(account).markup = { fs, qian, excluded: pcuid };
    return { ...done, msg: '设置成功' };
  },
  'user_agent/v_agent': (_, _form, { account }) => {
    const { markupEnds } = agencyOf(account);
    const jpdqsj = markupEnds ? formatTime(markupEnds) : '';
    return { ...done, data: { kqian: yuan(account.balance - account.frozen), jpdqsj, agent_info: PACKAGES } };
  },
  'user_agent/jpagent_kai': (world, { lx }, { account }) => {
    const wanted = PACKAGES.find(([id]) => id === lx);
    if (!wanted) return refused('套餐不存在');
    const short = world.charge(account, Number(wanted[1]) * 100, 4, '一口价加价');
    if (short) return short;
    prolong(agencyOf(account), wanted);
    return { ...done, msg: '开通成功' };
  },

  'user_agent/get_yqm': (_, { yqm = '' }) =>
    yqm === WRONG_CODE
      ? refused('邀请码不存在')
      : {
          ...done,
          data: {
            yqm,
            qian: GOLD_ACCOUNT,
            yhqian_txt: yqm ? '(已优惠800元)' : '',
            dllx: PACKAGES.map(([lx, qian, years]) => [lx, qian, years]),
          },
        },
  /**
   * Upgrades the user to a gold account. `lx` is the id of an optional markup package. `ktdl` is the id of the package
   * that the app showed as selected. If the two ids differ, the request is refused.
   */
  'user_agent/kai': (world, { qian1, lx = '', ktdl = '', xieyi, yqm }, { account }) => {
    if (xieyi !== '1') return refused('请先同意协议');
    if (yqm === WRONG_CODE) return refused('邀请码不存在');
    // The app sends the price that it showed. A different price is refused before anything is
    // charged.
    if (qian1 !== GOLD_ACCOUNT) return refused('升级费用已变更，请刷新后重试');
    const addon = PACKAGES.find(([id]) => id === lx);
    if (lx && (lx !== ktdl || !addon)) return refused('套餐不存在');
    // One charge covers both purchases, so they succeed or fail together. With package "1", the
    // sum is 1888 + 188 = 2076 yuan.
    const sum = Number(qian1) + Number(addon?.[1] ?? 0);
    const short = world.charge(account, sum * 100, 4, '金牌账户');
    if (short) return short;
    account.isAgent = true;
    if (addon) prolong(agencyOf(account), addon);
    return { ...done, msg: '开通成功' };
  },
};

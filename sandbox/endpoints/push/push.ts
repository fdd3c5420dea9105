/*
 * Lets an account offer domains to another account, for money or for free, and lets both sides
 * follow and end the offers. The pushes of a world are in one list, which the handlers search by
 * id and side. A new push goes to the front of it and puts its domains in state 77. To cancel,
 * refuse or accept, `openOf` finds the open push, and `end` closes it and returns the domains to
 * state 0. For a push with a price, `accept` charges the receiver before `end` and credits the
 * sender after it.
 */
import { filterRows, matchesWords, oneOf } from '../../conditions';
import { done, type Form, pageOf, refused, type Reply } from '../../reply';
import { type Account, ACCOUNTS, formatTime, lazyState, toAscii, type World } from '../../world';
import { change } from '../dns/records';
import type { Endpoint } from '../index';
import { protectionRefusal } from '../portfolio/domains';
import { earn } from '../settlement';

/** A push: the sender offers domains to another account of the registrar, for a price or for free. */
interface Push {
  readonly id: number;
  readonly from: number;
  readonly to: number;
  readonly names: readonly string[];
  /** The price in yuan. 0 means that the push is free. */
  price: number;
  /** How the price is paid: a key of `WAYS`. */
  readonly way: string;
  readonly at: number;
  readonly about: string;
  /** The receiver's remark. */
  remark: string;
  state: keyof typeof STATES;
  /** Whether the sender can't withdraw the money for some days. */
  readonly held?: boolean;
  /** 1 while the registrar checks the push, 2 if the check has failed. Undefined if there is no check. */
  readonly check?: 1 | 2;
}
const STATES = { 0: '未接受', 1: '已接受', 2: '请求已取消', 3: '已拒绝', 4: '请求过期' } as const;
/**
 * The key decides how `accept` settles a price: 0 credits the sender through `earn`, 1 stops at a
 * payment link, 2 credits the sender through `world.pay`.
 */
const WAYS: Readonly<Record<string, string>> = { 0: '余额(可结算)', 1: '支付宝', 2: '余额(只消费)' };

const [trader, shop] = ACCOUNTS;

/** The pushes of all accounts, newest first. */
const pushesOf = lazyState((world: World): Push[] => {
  // Builds an example push. Without `from`, the shop sends it to the trader. `i` sets the id and
  // the age: 3 gives id 7003 and a time 2.1e7 ms ago, which is 5 hours 50 minutes.
  const push = (name: string, more: Partial<Push>, i: number): Push => {
    const [from, to] = more.from === trader.uid ? [trader.uid, shop.uid] : [shop.uid, trader.uid];
    const names = more.names ?? [name];
    // The domains of an open push must be in the world, because `end` looks them up and assumes
    // that they exist.
    if ((more.state ?? 0) === 0)
      for (const each of names) world.add({ name: each, owner: from, state: 77, received: 0 });
    const usual = { id: 7000 + i, price: 0, way: '0', at: Date.now() - i * 7e6, about: '', remark: '' };
    return { ...usual, state: 0, ...more, from, to, names };
  };
  const sent = { from: trader.uid };
  const received: readonly (readonly [string, Partial<Push>])[] = [
    ['gift1.com', { names: ['gift1.com', toAscii('礼物.com'), 'gift3.com'] }],
    ['gift4.com', {}],
    ['priced.com', { price: 88 }],
    ['alipay.net', { price: 500, way: '1' }],
    ['taken.cn', { state: 1, remark: '已付定金' }],
    ['late.cn', { state: 4 }],
    ['sent1.com', { ...sent, price: 200, way: '2', held: true, about: '老客户' }],
    ['sent2.com', { ...sent, price: 300, way: '1', check: 1 }],
    ['sent3.com', { ...sent, state: 1 }],
    ['sent4.com', { ...sent, state: 4, price: 60, about: '再联系' }],
  ];
  return received.map(([name, more], i) => push(name, more, i));
});

const sumOf = (push: Push): string => push.price.toFixed(2);

const rowOf = (push: Push) => ({
  id: push.id,
  zt: push.state,
  zt_txt: STATES[push.state],
  uid: push.from,
  puid: push.to,
  ymlb: push.names.join(','),
  ymsl: push.names.length,
  qian: sumOf(push),
  sj: formatTime(push.at),
  zffs: push.way,
  zffs_txt: WAYS[push.way],
  sm: push.about,
  pbz: push.remark,
  xshg: push.held ? '1' : '',
  tian_txt: push.held ? '7天' : '',
  ifpd: push.check ?? 0,
});

const listOf =
  (side: 'from' | 'to'): Endpoint =>
  (world, form, { account }) => {
    const own = pushesOf(world).filter((push) => push[side] === account.uid);
    const found = filterRows(own, form, {
      sou: ({ names }, words) => names.some((name) => matchesWords(name, words)),
      zt: oneOf(({ state }) => state),
    });
    return pageOf(found, form, rowOf);
  };

/**
 * Finds an open push if the account is on the given side of it. An ended push isn't found, so
 * accepting it a second time is refused and no money moves twice.
 */
export const openOf = (world: World, account: Account, id = '', side: 'from' | 'to' = 'from') =>
  pushesOf(world).find((push) => String(push.id) === id && push[side] === account.uid && push.state === 0);

/** Ends a push. With `state` 1, the receiver becomes the owner of the domains. Otherwise they stay with the sender. */
export function end(world: World, push: Push, state: Push['state']): void {
  push.state = state;
  for (const name of push.names) {
    const domain = world.domains.get(name)!;
    // Frees the domain whatever the outcome. In state 77 it couldn't be offered again, because
    // 'user_ym/push' requires state 0.
    domain.state = 0;
    if (state === 1) Object.assign(domain, { owner: push.to, received: Date.now(), group: 0 });
  }
}

/**
 * Accepts a push. If the push has a price, the user must first confirm with `ty` 1. The user then pays from the balance
 * or with Alipay.
 * With `qkjx` 1, the DNS records of the domains are deleted.
 */
function accept(world: World, account: Account, push: Push, { ty, qkjx = '' }: Form): Reply {
  if (!/^[012]$/.test(qkjx)) return refused('请选择是否清空原解析');
  if (account.templates.size === 0) return refused('请先添加一个域名模板！', -11);
  if (push.price > 0 && ty !== '1')
    return { ...refused(`接收需要支付${push.price}元`, -9), ty: '1', ym: push.names };
  // Nothing is charged here and the push stays open. Below this line, a push with a price isn't
  // paid with Alipay.
  if (push.price > 0 && push.way === '1')
    return { ...refused('请先支付', -10), alipay: `${world.site.url}pay_here.html?id=push${push.id}` };
  const [name] = push.names as [string];
  // Comes before `end`, so that a refused charge leaves the push open and the domains with the
  // sender. The amount is in hundredths of a yuan: a price of 88 is charged as 8800.
  const short = push.price > 0 ? world.charge(account, push.price * 100, 4, name) : undefined;
  if (short) return short;
  end(world, push, 1);
  for (const each of qkjx === '1' ? push.names : [])
    change(world.domains.get(each)!, '清空', '接收PUSH时清空解析', []);
  const sender = world.accounts.get(push.from);
  // `earn` takes the price in yuan, such as 88. `world.pay` takes hundredths, and the minus sign
  // turns the payment into a credit: -8800.
  if (push.price > 0 && push.way === '0') earn(sender, 'PUSH域名', push.price, name);
  else if (push.price > 0 && sender) world.pay(sender, -push.price * 100, 5, name);
  return { ...done, msg: '接收成功' };
}

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/push': (world, form, { account }) => {
    const { ymlb = '', puid, sm = '', qian, pushfs, zffs = '0', chkagreement } = form;
    const to = world.accounts.get(Number(puid));
    if (chkagreement !== '1') return refused('请同意协议');
    if (!to || to === account) return refused('对方账户ID不正确');
    const price = Number(qian);
    // With `pushfs` 1 the price must be at least 5, otherwise exactly 0. `!(price >= 5)` also
    // refuses text that isn't a number, while `price < 5` would let NaN through.
    if (pushfs === '1' ? !(price >= 5) : price !== 0) return refused('索要金额不正确');
    const domains = ymlb.split('\n').map((ym) => {
      const domain = world.ownDomain(account, ym);
      const msg = domain ? protectionRefusal(domain) : '域名不在您的账号下';
      return { ym, domain, msg: msg ?? (domain?.state === 0 ? undefined : '域名当前状态无法PUSH') };
    });
    const data = domains.flatMap(({ ym, msg }) => (msg ? [{ ym, msg }] : []));
    // One unsuitable domain stops the whole push. No domain has changed its state yet, so there is
    // nothing to undo.
    if (data.length > 0) return { ...refused('部分域名无法PUSH'), data };
    for (const { domain } of domains) domain!.state = 77;
    pushesOf(world).unshift({
      id: world.newId(),
      from: account.uid,
      to: to.uid,
      names: domains.map(({ domain }) => domain!.name),
      price,
      way: zffs,
      at: Date.now(),
      about: sm,
      remark: '',
      state: 0,
    });
    return { ...done, msg: 'PUSH成功' };
  },

  'user_ym/push_list': listOf('from'),
  'user_ym/pushin_list': listOf('to'),

  'user_ym/push_xq': (world, { id }, { account }) => {
    const push = pushesOf(world).find(
      (each) => String(each.id) === id && [each.from, each.to].includes(account.uid),
    );
    return push ? { ...done, data: { ...rowOf(push), ymlb: push.names } } : refused('PUSH不存在');
  },

  /** `fs`: 1 accepts, 2 cancels, 3 refuses. */
  'user_ym/push_cz': (world, form, { account }) => {
    const { id, fs } = form;
    const push = openOf(world, account, id, fs === '2' ? 'from' : 'to');
    if (!push) return refused('该PUSH已结束');
    if (fs === '1') return accept(world, account, push, form);
    // Any `fs` other than 1 and 2 counts as a refusal by the receiver.
    end(world, push, fs === '2' ? 2 : 3);
    return { ...done, msg: fs === '2' ? 'PUSH已取消' : 'PUSH已拒绝' };
  },

  'user_ym/push_gqian': (world, { id, qian }, { account }) => {
    // Without a side, `openOf` searches the pushes that the account has sent, so the receiver
    // can't change the price.
    const push = openOf(world, account, id);
    if (!push) return refused('该PUSH已结束');
    if (!(Number(qian) >= 5)) return refused('索要金额最低为5元');
    push.price = Number(qian);
    return { ...done, msg: '金额已修改' };
  },

  'user_ym/push_bz': (world, { id, bz = '' }, { account }) => {
    // Doesn't use `openOf`, so the receiver can still edit the remark after the push has ended.
    const push = pushesOf(world).find((each) => String(each.id) === id && each.to === account.uid);
    if (!push) return refused('PUSH不存在');
    push.remark = bz;
    return { ...done, msg: '备注已保存' };
  },
};

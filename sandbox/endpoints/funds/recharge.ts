import { done, refused } from '../../reply';
import { type Account, lazyState, type World } from '../../world';
import type { Endpoint, OpenEndpoint } from '../index';

/** A recharge of `amount` yuan. */
export interface Order {
  readonly id: string;
  readonly uid: number;
  readonly amount: number;
  paid: boolean;
}

export const ordersOf = lazyState<World, Map<string, Order>>(() => new Map());

/** Marks an order as paid and adds its amount to the account. Returns false if the order is unknown or already paid. */
export function payOrder(world: World, id: string): boolean {
  const order = ordersOf(world).get(id);
  const account = order && world.accounts.get(order.uid);
  if (!account || order.paid) return false;
  order.paid = true;
  world.pay(account, -order.amount * 100, 1, '');
  return true;
}

function begin(world: World, money = '', uid = '', email = ''): Order | undefined {
  const account = world.accounts.get(Number(uid));
  if (!/^[1-9]\d{0,9}$/.test(money) || !account || ![account.email, account.name].includes(email))
    return undefined;
  const order = { id: String(world.newId()), uid: account.uid, amount: Number(money), paid: false };
  ordersOf(world).set(order.id, order);
  return order;
}

/** The address of the page that pays an order. */
const placeOf = ({ site }: World, { id }: Order) => `${site.url}pay_here.html?id=${id}`;

const WAYS = ['zfb', 'wx', 'huabei', 'antom', 'wechat', 'paypal', 'mct', 'yhhk'];

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/v_chong': (_, __, { account }: { readonly account: Account }) => ({
    ...done,
    data: {
      uid: account.uid,
      email: account.name,
      xz: '0',
      ...Object.fromEntries(WAYS.map((way) => [way, '1'])),
    },
  }),

  pay: (world, { qian, uid, email }) => {
    const order = begin(world, qian, uid, email);
    return order ? { ...done, id: order.id, url: placeOf(world, order) } : refused('账户ID与邮箱不匹配');
  },

  'pay/wechatzt': (world, { id = '' }) =>
    ordersOf(world).get(id)?.paid ? { ...done, msg: '支付成功' } : refused('等待支付', 0),
};

/**
 * Starts a recharge on the payment server. This server has no sessions, so the request is verified by the digest `key`.
 */
const opened: OpenEndpoint = (world, { money, user_id, email, key }) => {
  if (key !== world.orderProof(`${money}${user_id}`)) return refused('签名错误');
  const order = begin(world, money, user_id, email);
  if (!order) return refused('账户ID与邮箱不匹配');
  const place = placeOf(world, order);
  return { ...done, data: { ALIPay: { orderString: place }, WXPay: place } };
};

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'pay_app/alipay': opened,
  'pay_wap/wx': opened,
};

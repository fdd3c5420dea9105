import type { Auction } from './market';
import type { SeededRandom } from './random';
import { DAY } from './time';

/** A conversation of the message centre. The kinds: 1 system messages, 2 notifications, 3 one person, 4 a group. */
export interface Conversation {
  readonly id: number;
  readonly kind: 1 | 2 | 3 | 4;
  readonly name: string;
  unread: number;
  /** The newest message is the last. */
  readonly messages: Message[];
}

export interface Message {
  readonly id: number;
  readonly at: number;
  /** The number of a text template in the app. The app fills in the values from `content`. */
  readonly template: number;
  readonly title: string;
  readonly content: Readonly<Record<string, string | number>>;
}

/** The kinds of notifications: template number, title, and a function that creates the values for the template. */
const NEWS: readonly (readonly [number, string, (ym: string, qian: number) => Message['content']])[] = [
  [2, '竞价奖励提醒', (ym, qian) => ({ ym, qian: Math.ceil(qian / 100) })],
  [3, '竞价取消提醒', (ym) => ({ ym, sclxsc: '原持有者已续费' })],
  [4, '抢注预订提醒', (ym) => ({ ym, bz: '预订即将截止', scsj: '今日 18:00' })],
  [5, '域名售出提醒', (ym, qian) => ({ ym, qian, tudata: '一口价售出' })],
  [12, '域名下架通知', (ym) => ({ ym, sm: '域名即将到期' })],
  [18, '转入成功通知', (ym) => ({ ym })],
  [19, '转入失败通知', (ym) => ({ ym })],
  [20, '转移密码错误', (ym) => ({ ym })],
  [6, '优惠券到期提醒', () => ({ num: 3 })],
  [7, '域名交换通知', (ym) => ({ puid: 6620173, ymlb: ym })],
  [8, '域名push安全提醒', (ym) => ({ puid: 6620173, ymlb: `${ym},mogu365.example` })],
  [9, '域名push接收提醒', (ym, qian) => ({ puid: 6620173, ymlb: ym, qian })],
  [25, '域名push接收安全提醒', (ym) => ({ puid: 6620173, ymlb: ym })],
  [10, '归还信用额度提醒', (_, qian) => ({ qian })],
  [23, '额度调整通知', (_, qian) => ({ xy: qian, url: '/help/33.htm' })],
  [11, '域名赎回提醒', (ym) => ({ ym, sclxsc: '原持有者已赎回' })],
  [13, '主推超越通知', (ym) => ({ ym })],
  [14, '被封通知', () => ({ sm: '出售违规域名' })],
  [15, '解封通知', () => ({})],
  [16, '模板未通过审核', () => ({ mbmc: '沙小盒', sm: '证件照片不清晰' })],
  [17, '入库申请已处理', () => ({ id: 7016 })],
  [24, '有问必答已回复', () => ({ id: 7000, bt: '域名无法解析' })],
  [26, '活动通知', () => ({ nr: '元旦期间充值有礼，<a href="/help/33.htm">查看详情</a>' })],
];

export function conversations(random: SeededRandom, uid: number, names: readonly string[], now: number) {
  const message = (id: number, template: number, title: string, content: Message['content']): Message => ({
    id,
    at: now - (80 - id) * DAY * 0.7,
    template,
    title,
    content: { uid, ...content },
  });
  const news = Array.from({ length: 60 }, (_, i) => {
    const [template, title, content] = random.pick(NEWS);
    return message(i + 20, template, title, content(random.pick(names), random.whole(1, 90) * 100));
  });
  const system = ['系统维护通知', '实名认证有效期提醒', '春节期间客服安排'].map((title, i) =>
    message(i + 1, 1, title, { nr: `${title}：请留意站内公告。` }),
  );
  const all: Conversation[] = [
    { id: 1, kind: 1, name: '系统消息', unread: 1, messages: system },
    { id: 2, kind: 2, name: '通知消息', unread: 7, messages: news },
  ];
  return all;
}

/** A message in the auction hall. A bid has a domain and a price. For a won auction, `won` is true as well. */
export interface HallMessage {
  readonly uid: number;
  readonly name: string;
  readonly text: string;
  readonly domain?: string;
  readonly price?: number;
  readonly won?: boolean;
}

const TALK = ['这个不错', '价格有点高了', '恭喜恭喜', '还有一小时，慢慢来', '谁在跟？'];

export function hallMessages(random: SeededRandom, auctions: readonly Auction[]): HallMessage[] {
  const bids = auctions.flatMap(({ domain, bids }) => bids.slice(-1).map((bid) => ({ domain, ...bid })));
  return bids.slice(0, 40).map(({ domain, uid, price }): HallMessage => {
    const who = { uid, name: `竞拍者${uid % 1000}` };
    const chance = random.next();
    if (chance < 0.3) return { ...who, text: random.pick(TALK) };
    return { ...who, text: '', domain, price, won: chance > 0.9 };
  });
}

import { DAY } from './time';

/** A support ticket. */
export interface Ticket {
  readonly id: number;
  readonly title: string;
  readonly type: string;
  state: 'waiting' | 'answered' | 'closed';
  /** Whether the app shows the ticket only after the user has unlocked operation protection. */
  locked: boolean;
  urged: boolean;
  readonly opened: number;
  readonly posts: {
    readonly own: boolean;
    readonly at: number;
    readonly text: string;
    readonly files?: number;
    /** Whether the user had unlocked operation protection when writing this message. */
    readonly isUnlocked?: boolean;
  }[];
}

const ASKED = [
  [
    '域名无法解析',
    '域名问题',
    '刚修改了 DNS，为什么还不能访问？',
    '您好，该域名开启了操作保护。为了您的账户安全，请先<a class="yanzheng" data-lx="验证手机">验证手机</a>，' +
      '并<a class="sqenv" data-id="7" data-zt="1">同意授权</a>或<a class="sqenv" data-id="7" data-zt="0">拒绝</a>。' +
      '处理后欢迎<a class="pingjia">评价</a>。',
  ],
  ['申请转出密码', '域名问题', '请问转移密码发到哪个邮箱？', ''],
  ['发票抬头更改', '申请发票', '发票抬头写错了，可以重开吗？', '已为您作废，请重新申请。'],
] as const;

export const tickets = (now: number): Ticket[] =>
  ASKED.map(([title, type, question, answer], i) => {
    const at = now - (i * 9 + 1) * DAY;
    const reply = answer ? [{ own: false, at: at + DAY / 4, text: answer }] : [];
    return {
      id: 7000 + i,
      title,
      type,
      state: answer ? (i === 0 ? 'answered' : 'closed') : 'waiting',
      locked: false,
      urged: false,
      opened: at,
      posts: [{ own: true, at, text: question }, ...reply],
    };
  });

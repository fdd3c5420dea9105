import { DAY } from './time';

/** A question to the customer service. */
export interface Ticket {
  readonly id: number;
  readonly title: string;
  state: 'waiting' | 'answered' | 'closed';
  readonly posts: { readonly own: boolean; readonly at: number; readonly text: string }[];
}

const ASKED = [
  ['域名无法解析', '刚修改了 DNS，为什么还不能访问？', '解析生效需要一些时间，请一小时后再试。'],
  ['申请转出密码', '请问转移密码发到哪个邮箱？', ''],
  ['发票抬头更改', '发票抬头写错了，可以重开吗？', '已为您作废，请重新申请。'],
] as const;

export const tickets = (now: number): Ticket[] =>
  ASKED.map(([title, question, answer], i) => {
    const at = now - (i * 9 + 1) * DAY;
    const reply = answer ? [{ own: false, at: at + DAY / 4, text: answer }] : [];
    return {
      id: 7000 + i,
      title,
      state: answer ? (i === 0 ? 'answered' : 'closed') : 'waiting',
      posts: [{ own: true, at, text: question }, ...reply],
    };
  });

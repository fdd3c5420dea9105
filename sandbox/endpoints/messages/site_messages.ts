/*
 * Simulates a user's inbox and the counter of unread messages from customer service. The inbox is
 * a list per account, built from three templates. Their placeholders are filled in when the list
 * is requested, so the text follows the account's current domains. Deleting changes the stored
 * list in place.
 */
import { filterRows, oneOf } from '../../conditions';
import { done, pageOf, refused } from '../../reply';
import { type Account, DAY, formatDay, formatTime, lazyState, type World } from '../../world';
import type { Endpoint } from '../index';

interface SiteMessage {
  readonly id: number;
  readonly at: number;
  readonly kind: number;
  readonly title: string;
  readonly text: string;
  readonly read: boolean;
}

/**
 * The position is the `kind` of a message, so the order matters.
 */
const KINDS = ['系统通知', '域名通知', '账户通知'];

/**
 * Each entry is kind, title and text. `filled` replaces {rows} and {names}.
 */
const TEXTS = [
  [
    0,
    '关于春节期间客服与审核安排的通知',
    '<p>尊敬的用户：</p><p>春节期间，<b>实名认证审核</b>与提现将顺延处理。</p><p>详情请查看<a href="https://www.sandbox.example/news/1.htm">公告</a>，或致电<a href="tel:4000168168">400-0168-168</a>。</p>',
  ],
  [
    1,
    '您有域名即将到期，请及时续费',
    '<p>以下域名将在30天内到期：</p><table><tbody><tr><th>域名</th><th>到期时间</th></tr>{rows}</tbody></table><p><font color="red">过期后域名将停止解析。</font><a href="/user/#/xufei/ymlb={names}">立即续费</a></p>',
  ],
  [2, '账户组邀请', '<p>账户100168邀请您加入其账户组，是否同意？</p>'],
] as const;

/**
 * Repeats the templates in turn, three days apart: ids run from 900 down to 867, and the first
 * four are unread.
 */
const messagesOf = lazyState((): SiteMessage[] =>
  Array.from({ length: 34 }, (__, i) => {
    const [kind, title, text] = TEXTS[i % TEXTS.length]!;
    return { id: 900 - i, at: Date.now() - i * 3 * DAY, kind, title, text, read: i > 3 };
  }),
);

/** Fills in the text of a message: inserts the names of the two domains that expire next. */
function filled(text: string, world: World, account: Account): string {
  // `filter` makes a new array, so sorting it doesn't reorder the list that `domainsOf` returned.
  const [first, second] = world
    .domainsOf(account)
    .filter(({ state, expires }) => state === 0 && expires > Date.now())
    .sort((a, b) => a.expires - b.expires);
  // Drops the undefined entries when fewer than two domains qualify.
  const next = [first, second].flatMap((domain) => domain ?? []);
  const rows = next
    .map(({ name, expires }) => `<tr><td>${name}</td><td>${formatDay(expires)}</td></tr>`)
    .join('');
  return text.replace('{rows}', rows).replace('{names}', next.map(({ name }) => name).join());
}

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/msg_list': (world, form, { account }) =>
    pageOf(
      filterRows(messagesOf(account), form, { zt: oneOf(({ read }) => Number(read)) }),
      form,
      ({ id, at, kind, title, text, read }) => ({
        id,
        uid: account.uid,
        zt: read ? 1 : 0,
        zt_txt: read ? '已读' : '未读',
        lx: kind,
        lx_txt: KINDS[kind],
        bt: title,
        sj: formatTime(at),
        nr: filled(text, world, account),
      }),
    ),

  'user_main/del_xiaoxi': (_, { id }, { account }) => {
    const all = messagesOf(account);
    const place = all.findIndex((message) => String(message.id) === id);
    // This check has to come before `splice`, which would take -1 as the last message and delete
    // that one.
    if (place < 0) return refused('消息不存在');
    all.splice(place, 1);
    return done;
  },
  'user_qt/huo_kfxx_wdsl': (_, __, { account }) => ({
    ...done,
    data: { wd_num: String(account.fromService) },
  }),
  'user_qt/qc_kfxx_wdsl': (_, __, { account }) => {
    // The endpoint above reads the same counter, so it reports "0" after this.
    account.fromService = 0;
    return done;
  },
};

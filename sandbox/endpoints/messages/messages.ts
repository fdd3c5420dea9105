import { done, refused, type Reply } from '../../reply';
import { type Account, formatTime, type HallMessage, type Message, type World } from '../../world';

/** The WebSocket connection of an app, after the handshake. */
export interface Line {
  readonly device: string;
  /** The signed-in account. Undefined until a user signs in on this connection. */
  account?: Account;
}

export type Fields = Readonly<Record<string, unknown>>;
type Operation = (world: World, fields: Fields, line: Line) => Reply;
type SignedIn = (world: World, fields: Fields, account: Account) => Reply;

/** The operations that work without signing in, by the message field `czlx`. */
export const openOperations: Readonly<Record<string, Operation>> = {
  ping: () => done,

  /** Connects a device on which no user is signed in. */
  sblogin: () => done,

  /** Signs in with the token from the sign-in by HTTP. Returns a message token for later connections. */
  login: (world, { kvapptoken }, line) => {
    line.account = [...world.accounts.values()].find((each) => world.appToken(each) === kvapptoken);
    return line.account ? { ...done, data: world.messageTokens.issue(line.account) } : refused('请重新登录');
  },

  tuilogin: (world, { xxtoken }, line) => {
    world.messageTokens.end(xxtoken);
    line.account = undefined;
    return done;
  },

  zhlogin: (world, { xxtoken }, line) => {
    line.account = world.messageTokens.holder(xxtoken);
    return line.account ? done : refused('请重新登录');
  },
};

/** The operations that need a signed-in account, by the message field `czlx`. */
export const operations: Readonly<Record<string, SignedIn>> = {
  get_wdxxzs: (_, __, { conversations }) => ({
    ...done,
    data: conversations.reduce((sum, { unread }) => sum + unread, 0),
  }),

  get_hhlist: (_, __, { uid, conversations }) => ({
    ...done,
    count: conversations.length,
    data: conversations.map(({ id, kind, name, unread, messages }) => ({
      id,
      uid,
      hhlx: kind,
      hhmc: name,
      wds: unread,
      gxnr: { nr: messages.at(-1)?.title ?? '' },
      gxsj: messages.length > 0 ? formatTime(messages.at(-1)!.at) : '',
    })),
  }),

  /** Returns ten messages per page. Page 1 has the newest. */
  get_xxlist: (_, { hhid, page }, { conversations }) => {
    const found = conversations.find(({ id }) => id === Number(hhid));
    if (!found) return refused('会话不存在');
    const { kind, name, unread, messages } = found;
    const end = messages.length - (Number(page) - 1) * 10;
    const shown = end > 0 ? messages.slice(Math.max(0, end - 10), end) : [];
    return {
      ...done,
      data: { hhlx: kind, hhmc: name, wds: unread, count: messages.length, data: shown.map(messageOf) },
    };
  },

  /** `lx` 1 marks a conversation as read. `lx` 5 also deletes its messages. */
  edit_hh: (_, { id, lx }, { conversations }) => {
    const found = conversations.find((each) => each.id === Number(id));
    if (!found) return refused('会话不存在');
    found.unread = 0;
    if (lx === '5') found.messages.length = 0;
    return { ...done, data: { id: String(id), lx, wds: 0 } };
  },

  ydall: (_, __, { conversations }) => {
    for (const each of conversations) each.unread = 0;
    return done;
  },

  get_xxsz: ({ site }, __, { notices }) => ({
    ...done,
    data: notices.map(({ id, name, about, on }) => ({
      id,
      mc: name,
      sm: about,
      tzzt: on ? 1 : 0,
      icon: `${site.url}pub/img/notice/${id}.png`,
    })),
  }),

  xx_sz: (_, { xtid, tzzt }, { notices }) => {
    const found = notices.find(({ id }) => String(id) === xtid);
    if (!found) return refused('设置不存在');
    found.on = tzzt === '1';
    return { ...done, data: { xtid, tzzt } };
  },

  get_user: (_, __, { uid, nickname }) => ({
    ...done,
    data: { uid, id: uid, nc: nickname, mc: nickname, tx: '' },
  }),

  edit_user: (_, { mc }, account) => {
    if (typeof mc !== 'string' || !mc) return refused('请输入昵称');
    account.nickname = mc;
    return done;
  },

  // --- The auction hall ---
  get_kjhf_list: ({ hall }) => ({ ...done, data: hall.map(hallMessageOf) }),
  get_kjhf: () => ({ ...done, data: ['大家好', '恭喜得标', '继续加油', '下次再战'] }),
  get_zxrs: ({ hall }) => ({ ...done, data: { zxrs: new Set(hall.map(({ uid }) => uid)).size, tx: [] } }),
  tuichuroom: () => done,

  send_xx: (world, { nr }, { uid, nickname }) => {
    if (typeof nr !== 'string' || !nr) return refused('请输入内容');
    return { ...done, data: tellHall(world, { uid, name: nickname, text: nr }) };
  },
};

/** Adds a message to the auction hall and sends it to all connected apps. */
export function tellHall(world: World, message: HallMessage): object {
  const data = hallMessageOf(message);
  world.hall.push(message);
  world.push('send_all', data);
  return data;
}

const hallMessageOf = ({ uid, name, text, domain, price, won }: HallMessage) => ({
  uid: String(uid),
  mc: name,
  rid: 'jingjiadating',
  debiao: won ? 2 : 0,
  nr: { nr: text, ym: domain ?? '', qian: String(price ?? '') },
});

const messageOf = ({ id, at, template, title, content }: Message) => ({
  id: String(id),
  lx: String(template),
  bt: title,
  sj: formatTime(at),
  nr: content,
});

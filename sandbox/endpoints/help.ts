/*
 * Runs the support tickets of an account: uploading files, opening a ticket, listing, reading,
 * replying, urging, rating, locking and deleting. Requests about a single ticket go through
 * `ticketEndpoint`, which finds the ticket and checks whether it is closed before the action runs.
 * A ticket moves between waiting, answered and closed, and its conversation grows in `posts`,
 * where `post` adds the user's entries and `answer` the replies.
 */
import { between, filterRows, matchesWords, oneOf } from '../conditions';
import { done, type Form, itemsOf, pageOf, refused, type Reply } from '../reply';
import { type Account, formatTime, type Ticket } from '../world';
import type { Endpoint } from './index';

/**
 * Two of the questions pass 0 for `mr`; the others keep 1.
 */
const question = (mc: string, mr = 1) => ({ mc, mr });
/**
 * Entries with `isbd` spread this result, so that every type has both `bt` and `mb`.
 */
const plain = (bt = '', mb = '') => ({ bt, mb });

/** The types of tickets, in groups. */
const TYPES = {
  域名问题: {
    域名问题: plain(),
    域名解封申诉: plain('域名解封申诉'),
    一口价域名解封申诉: plain('一口价域名解封申诉'),
    过期赎回域名: plain('申请赎回域名', '要赎回的域名：'),
    转入入库: plain('申请转入入库'),
    CN入库权限: plain(),
  },
  账户问题: {
    修改密保: { ...plain(), isbd: [question('手机能否验证'), question('邮箱能否验证', 0)] },
    修改手机: { ...plain(), isbd: [question('原手机能否验证', 0)] },
    修改MFA验证: { ...plain(), isbd: [question('手机能否验证')] },
    修改邮箱: { ...plain(), isbd: [question('原邮箱能否验证')] },
    注销账户: { ...plain(), isbd: [question('账户内是否已无资产')] },
    黑名单申诉: plain('黑名单申诉'),
  },
  财务问题: {
    申请发票: plain('申请发票'),
    资金提现: plain(),
    信用额度: plain('申请信用额度'),
    结算异常申诉: plain(),
  },
  其他: {
    合作平台转赠账户: plain(),
    店铺违规信息举报: { ...plain(), isbd: [question('是否为侵权')] },
  },
};

/**
 * Each state has the code that requests and rows use, then its label. The status filter compares
 * codes, so '2' finds answered tickets.
 */
const STATES = { waiting: ['0', '等待处理'], answered: ['2', '已回复'], closed: ['4', '已完成'] } as const;

/**
 * Needs at least one post, because the time of the last one is the time of the latest change.
 * `jiami` is the reverse of `locked`: a locked ticket has 0.
 */
function rowOf({ id, title, type, state, locked, opened, posts }: Ticket) {
  const [zt, zt_txt] = STATES[state];
  return {
    id,
    bt: title,
    lx: type,
    zt,
    zt_txt,
    sj: formatTime(opened),
    gxsj: formatTime(posts.at(-1)!.at),
    jiami: locked ? 0 : 1,
  };
}

/**
 * Ids are numbers but arrive as text, so they are compared as text. A request without an id finds
 * nothing.
 */
const find = ({ tickets }: Account, { id }: Form) => tickets.find((ticket) => String(ticket.id) === id);

/**
 * Creates an endpoint for one ticket. By default, the endpoint refuses closed tickets. With `any`, the endpoint also
 * accepts closed tickets.
 */
export const ticketEndpoint =
  (act: (ticket: Ticket, form: Form, account: Account) => Reply, any = false): Endpoint =>
  (_, form, { account }) => {
    const ticket = find(account, form);
    if (!ticket) return refused('工单不存在');
    // The action runs only for an existing ticket that is open or allowed by `any`, so actions
    // needn't check either.
    return ticket.state === 'closed' && !any ? refused('工单已关闭') : act(ticket, form, account);
  };

const MISSING_FILES = '附件不存在，请重新上传';
/**
 * The prefix is the one that `wt_up` puts before its file names. An empty list passes, so
 * attachments are optional.
 */
const areUploaded = (places: readonly string[]) => places.every((place) => place.startsWith('upload/'));

/**
 * Records whether protection was off at the time of posting. Changing the setting later doesn't
 * affect earlier posts.
 */
function post(ticket: Pick<Ticket, 'posts'>, text: string, files: number, { protection }: Account): void {
  ticket.posts.push({ own: true, at: Date.now(), text, files, isUnlocked: protection === 'off' });
}
/**
 * Leaves the state alone, so a rating doesn't reopen a closed ticket. An endpoint that wants the
 * ticket to count as answered sets that itself.
 */
export const answer = (ticket: Ticket, text: string): Reply => {
  ticket.posts.push({ own: false, at: Date.now(), text });
  return done;
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/get_wtlx': () => ({ ...done, data: TYPES, jsd_bccl_doc: 'user/style/res/cns.docx' }),
  'user_main/wt_up': (world, { wtup }) =>
    wtup ? { ...done, data: `upload/${world.newId()}_${wtup}` } : refused('请选择文件'),

  'user_main/wt_add_x': (world, form, { account }) => {
    const { lx = '', bt = '', nr = '' } = form;
    // The types are nested in groups, so each group is searched for `lx`. Without a type, the
    // empty default is in none of them and the request is refused.
    if (!Object.values(TYPES).some((types) => lx in types)) return refused('请选择工单类型');
    const files = itemsOf(form, 'fujian');
    // Checked before the ticket exists, so a refusal leaves nothing behind.
    if (!areUploaded(files)) return refused(MISSING_FILES);
    const opened = Date.now();
    const ticket: Ticket = {
      id: world.newId(),
      title: bt,
      type: lx,
      state: 'waiting',
      locked: false,
      urged: false,
      opened,
      posts: [],
    };
    // The first post goes in before the ticket joins the account, since `rowOf` can't handle a
    // ticket without posts.
    post(ticket, nr, files.length, account);
    account.tickets.unshift(ticket);
    return { ...done, msg: '提交成功，请等待处理' };
  },

  'user_main/v_wtlist_mb': () => ({
    ...done,
    data: {
      zt: [Object.fromEntries(Object.values(STATES).map(([zt, text]) => [text, Number(zt)]))],
      lx: [
        Object.fromEntries(Object.values(TYPES).flatMap((types) => Object.keys(types).map((lx) => [lx, lx]))),
      ],
    },
  }),

  'user_main/wt_list_x': (_, form, { account }) => {
    const found = filterRows(account.tickets, form, {
      sou: ({ title }, words) => matchesWords(title, words),
      zt: oneOf(({ state }) => STATES[state][0]),
      lx: oneOf(({ type }) => type),
      sjfw: between(({ opened }) => opened),
    });
    return pageOf(found, form, rowOf);
  },

  'user_main/wt_xq_x': ticketEndpoint((ticket) => {
    // Posts made by `answer` have neither `files` nor `isUnlocked`, so they show no attachment and
    // a `jie` of 0.
    const list = ticket.posts.map(({ own, at, text, files = 0, isUnlocked }) => ({
      nr: text,
      fj: files ? `[附件${files}]` : '',
      sj: formatTime(at),
      jie: isUnlocked ? '1' : '0',
      lx: own ? '0' : '1',
    }));
    return { ...done, data: { ...rowOf(ticket), gb: 1, cdcs: ticket.urged ? '1' : '0', list } };
  }, true),

  'user_main/wt_hf_x': ticketEndpoint((ticket, form, account) => {
    // Closing ends here: text or files in the same request are ignored.
    if (form.czlx === '关闭工单') {
      ticket.state = 'closed';
      return { ...done, msg: '工单已关闭' };
    }
    const files = itemsOf(form, 'fujian');
    if (!areUploaded(files)) return refused(MISSING_FILES);
    post(ticket, form.nr ?? '', files.length, account);
    // A further message puts an answered ticket back in the queue.
    ticket.state = 'waiting';
    return { ...done, msg: '追加成功' };
  }),
  'user_main/wt_cui': ticketEndpoint((ticket) => {
    // A ticket can be urged once. The flag stays set even when a later message makes the ticket
    // wait again.
    if (ticket.urged) return refused('您已经催过单了');
    Object.assign(ticket, { urged: true, state: 'answered' });
    return answer(ticket, '您好，已在为您处理，请稍候。');
  }),
  'user_main/wt_ping': ticketEndpoint(
    (ticket, { pf, py }) => answer(ticket, `感谢您的${pf}星评价！${py}`),
    true,
  ),
  'user_main/wt_jiami': ticketEndpoint((ticket) => {
    ticket.locked = !ticket.locked;
    return done;
  }, true),
  'user_main/wt_shanchu': ticketEndpoint((ticket, _, account) => {
    // The reverse of the usual rule: only closed tickets can be deleted. The endpoint therefore
    // passes `any`, or closed tickets would be refused before reaching this check.
    if (ticket.state !== 'closed') return refused('只能删除已完成的工单');
    account.tickets = account.tickets.filter((each) => each !== ticket);
    return { ...done, msg: '删除成功' };
  }, true),
  'user_zh/set_kfsq_x': (_, { zt }) => ({ ...done, msg: zt === '1' ? '授权成功' : '已拒绝授权' }),
};

import { choices, int, list, type Of, record, text } from '#/base/record';
import type { Paging } from '#/state/paged_list';
import { call } from '../call';
import { pageOf, resp } from '../replies';

// An agent brings users to the registrar, and can give them something.

export const RespAgentCouponType = record({ lx: text, title: text });
export type RespAgentCouponType = Of<typeof RespAgentCouponType>;

export const isValid = ({ lx, title }: RespAgentCouponType): boolean => lx !== '' && title !== '';

export const getGiveCouponTypes = call('user_agent/s_yhq_data', {
  reply: ({ data }) => list(RespAgentCouponType)(data).filter(isValid),
});

/** Who gets it, how it is paid (`xffs`: "1" by funds, "11" by points), and what the picture shows. */
export interface Gift {
  readonly uid: string;
  readonly xffs: string;
  readonly re_yzm: string;
}

export const giveCoupon = call('user_agent/s_yhq', {
  binding: true,
  fields: (lx: string, { uid, xffs, re_yzm }: Gift) => ({ uid, lx, xffs, re_yzm }),
});

/** For how long a membership can be given. */
export const getGiveVipLimit = call('user_agent/s_vip_data', { reply: ({ data }) => choices(data) });

export const giveVip = call('user_agent/s_vip', {
  binding: true,
  fields: (sj: string, { uid, xffs, re_yzm }: Gift) => ({ uid, sj, xffs, re_yzm }),
});

// --- Whom the agent has brought ---

/** A code that opens a gold account for `qian`, or `dlqian` less. */
export const InviteVipData = record({
  id: text,
  /** 0 as long as nobody has used it. */
  zt: int,
  yqm: text,
  qian: text,
  dlqian: text,
  uid: text,
  sj: text,
  zt_txt: text,
  cuid: text,
  yquid: text,
});
export type InviteVipData = Of<typeof InviteVipData>;

const invitations = pageOf(InviteVipData, record({ sm: text }));

/**
 * `zt` is "0" for those that nobody has used, "1" for the others; beside them `sm` explains what such a code is for. The
 * first page is the whole list.
 */
export const getInviteVipList = call('user_agent/yqm_list', {
  fields: (paging: Paging, zt: string) => ({ ...paging, zt }),
  reply: (json) => {
    const page = invitations(json);
    return { ...page, total: page.rows.length };
  },
});

/** Answers with the new code as "data". */
export const createInviteCode = call('user_agent/scyqm', { binding: true, reply: resp(text).of });

/** A user with the address `user`, here since `jrsj` and last seen at `dlsj`. */
export const UnderlingData = record({
  id: text,
  user: text,
  t_tuiguang: text,
  zqian: text,
  czqian: text,
  xfqian: text,
  jrsj: text,
  dlsj: text,
  kjsqian: text,
  hy: int,
});
export type UnderlingData = Of<typeof UnderlingData>;

export const getUnderlingList = call('user_agent/zyh_list', {
  fields: (paging: Paging, sou?: string) => ({ ...paging, sou: sou || undefined }),
  reply: pageOf(UnderlingData),
});

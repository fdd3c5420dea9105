import { choices, type Infer, int, list, record, text } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call } from '../call';
import { answerWith, pageOf } from '../replies';

// An agent brings users to the registrar, and can give them something.

export const GiftCouponKind = record({ lx: text, title: text });
export type GiftCouponKind = Infer<typeof GiftCouponKind>;

const isValid = ({ lx, title }: GiftCouponKind): boolean => lx !== '' && title !== '';

export const getCouponKinds = call('user_agent/s_yhq_data', {
  reply: ({ data }) => list(GiftCouponKind)(data).filter(isValid),
});

/** Who gets it, how it is paid (`xffs`: "1" by funds, "11" by points), and what the picture shows. */
export interface Gift {
  readonly uid: string;
  readonly xffs: string;
  readonly re_yzm: string;
}

export const giveCoupon = call('user_agent/s_yhq', {
  idempotencyKey: ['uid', 'lx'],
  fields: (lx: string, { uid, xffs, re_yzm }: Gift) => ({ uid, lx, xffs, re_yzm }),
});

/** For how long a membership can be given. */
export const getMembershipTerms = call('user_agent/s_vip_data', { reply: ({ data }) => choices(data) });

export const giveMembership = call('user_agent/s_vip', {
  idempotencyKey: ['uid'],
  fields: (sj: string, { uid, xffs, re_yzm }: Gift) => ({ uid, sj, xffs, re_yzm }),
});

// --- Whom the agent has brought ---

/** A code that opens a gold account for `qian`, or `dlqian` less. */
export const Invitation = record({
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
export type Invitation = Infer<typeof Invitation>;

const invitations = pageOf(Invitation, record({ sm: text }));

/**
 * `zt` is "0" for those that nobody has used, "1" for the others; beside them `sm` explains what such a code is for. The
 * first page is the whole list.
 */
export const getInvitations = call('user_agent/yqm_list', {
  fields: (paging: Pagination, zt: string) => ({ ...paging, zt }),
  reply: (json) => {
    const page = invitations(json);
    return { ...page, total: page.rows.length };
  },
});

/** Answers with the new code as "data". */
export const createInvitation = call('user_agent/scyqm', {
  idempotencyKey: 'repeatable',
  reply: answerWith(text).parse,
});

/** A user with the address `user`, here since `jrsj` and last seen at `dlsj`. */
export const ReferredUser = record({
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
export type ReferredUser = Infer<typeof ReferredUser>;

export const getReferredUsers = call('user_agent/zyh_list', {
  fields: (paging: Pagination, sou?: string) => ({ ...paging, sou: sou || undefined }),
  reply: pageOf(ReferredUser),
});

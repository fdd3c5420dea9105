import { choices, type Infer, int, list, record, text } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { answerWith, pageOf } from '../replies';

// An agent brings new users to the registrar, and can give coupons and memberships to users.

export const GiftCouponKind = record({ lx: text, title: text });
export type GiftCouponKind = Infer<typeof GiftCouponKind>;

const isValid = ({ lx, title }: GiftCouponKind): boolean => lx !== '' && title !== '';

export const getCouponKinds = call('user_agent/s_yhq_data', {
  reply: ({ data }) => list(GiftCouponKind)(data).filter(isValid),
});

/**
 * A gift for the account `uid`. `xffs` is how the agent pays: "1" with money, "11" with points. `re_yzm` is the text
 * that the agent has read in the captcha picture.
 */
export interface Gift {
  readonly uid: string;
  readonly xffs: string;
  readonly re_yzm: string;
}

export const giveCoupon = call('user_agent/s_yhq', {
  idempotencyKey: ['uid', 'lx'],
  fields: (lx: string, { uid, xffs, re_yzm }: Gift) => ({ uid, lx, xffs, re_yzm }),
});

/** Returns the possible durations of a membership that an agent gives to a user. */
export const getMembershipTerms = call('user_agent/s_vip_data', { reply: ({ data }) => choices(data) });

export const giveMembership = call('user_agent/s_vip', {
  idempotencyKey: ['uid'],
  fields: (sj: string, { uid, xffs, re_yzm }: Gift) => ({ uid, sj, xffs, re_yzm }),
});

// --- Users whom the agent has brought to the registrar ---

/** The invitation code `yqm` for a gold account. `qian` is the price of the account, and `dlqian` the discount. */
export const Invitation = record({
  id: text,
  /** 0 until the invitation code is used. */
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
 * With `zt` "0", returns the unused codes, and with "1" the used codes. `extra.sm` explains what the codes are for. The
 * first page contains all codes.
 */
export const getInvitations = call('user_agent/yqm_list', {
  fields: (paging: Pagination, zt: string) => ({ ...paging, zt }),
  reply: (json) => {
    const page = invitations(json);
    return { ...page, total: page.rows.length };
  },
});

/** `data` in the reply is the new invitation code. */
export const createInvitation = call('user_agent/scyqm', {
  idempotencyKey: 'repeatable',
  reply: answerWith(text).parse,
});

/**
 * A user whom the agent has brought to the registrar. `user` is the e-mail address, and `t_tuiguang` the mark of the
 * promotion. `jrsj` is the time of the registration, and `dlsj` the time of the last sign-in. `kjsqian` is the amount
 * that can be settled.
 */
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

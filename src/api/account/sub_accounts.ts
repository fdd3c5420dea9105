import { t } from '#/base/i18n';
import { firstOf, type Infer, int, orEmpty, record, text, texts } from '#/base/record';
import { call, indexedFields } from '../call';
import { dataOf, pageOf, rowsOf } from '../replies';
import { DomainCounts } from './account';

// An account can manage a group of other accounts. They are called sub-accounts, or members of the group.

/** The group `zuid`, created at `tjsj`. It has `oksl` members. `yqsl` accounts are invited, but haven't joined yet. */
export const SubAccountOverview = record({ zuid: text, oksl: text, yqsl: text, tjsj: text });

export const getSubAccountOverview = call('user_zu/v_zuxx', {
  method: 'GET',
  quiet: true,
  reply: dataOf(SubAccountOverview),
});

/** A member of the group `zuid`. `uid` is the user id, `bz` the remark, and `oksj` the time when the member joined. */
export const SubAccount = record({
  uid: text,
  id: text,
  zuid: text,
  zttxt: text,
  bz: text,
  oksj: text,
  /** 1 for the account that manages the group. */
  iszhu: int,
  /** 1 for the user's own account. */
  ziji: int,
  /** 0: invited. 1: member. 2: can be invited again. 99: locked. */
  zt: int,
  /** 1 if the user may manage this member. */
  qxok: int,
  name: firstOf(text, 'mc', 'name', 'zh', 'username', 'uid'),
});
export type SubAccount = Infer<typeof SubAccount>;
type Member = Pick<SubAccount, 'iszhu' | 'ziji' | 'zt' | 'qxok'>;

const isOther = ({ ziji }: Pick<Member, 'ziji'>) => ziji !== 1;
const isIn = ({ zt }: Pick<Member, 'zt'>) => zt === 1 || zt === 99;

export const canViewDetail = (member: Member): boolean =>
  member.qxok === 1 && isOther(member) && isIn(member);
export const canLock = (member: Member): boolean => canViewDetail(member) && member.zt === 1;
export const canUnlock = (member: Member): boolean => canViewDetail(member) && member.zt === 99;
export const canTransfer = (member: Member): boolean => isOther(member) && isIn(member);
export const canLookupDomain = ({ iszhu, ziji }: Member): boolean => iszhu === 1 && ziji === 1;
export const canReInvite = (member: Member): boolean => isOther(member) && member.zt === 2;
export const canResendInvite = (member: Member): boolean => isOther(member) && member.zt === 0;
export const displayRemark = ({ bz }: Pick<SubAccount, 'bz'>): string => bz.trim() || '--';
export const displayJoinTime = ({ oksj }: Pick<SubAccount, 'oksj'>): string => oksj.trim() || '-';

/**
 * The reply to `getSubAccounts` has these fields besides the members. `uid` contains the user ids of all members.
 * `yqok` is 1 if the user may invite more accounts.
 */
export const SubAccountsExtra = record({ uid: texts, yqok: int });

/** Returns all members in one page. */
export const getSubAccounts = call('user_zu/v_userlb', {
  method: 'GET',
  fields: () => ({ page: 1, limit: 10_000, _: Date.now() }),
  reply: pageOf(SubAccount, SubAccountsExtra),
});

/** By default, invites a new account. With `resend`, sends an existing invitation again. */
export const inviteSubAccount = call('user_zu/yaoqing', {
  idempotencyKey: 'repeatable',
  fields: (uid: string, { bz, resend }: { readonly bz?: string; readonly resend?: boolean } = {}) => ({
    uid,
    bz: bz || undefined,
    faznx: resend ? '1' : undefined,
  }),
});

export const lockSubAccount = call('user_zu/cl_fengjie', {
  idempotencyKey: 'repeatable',
  fields: (uid: string, { isLocked }: { readonly isLocked: boolean }) => ({ uid, fs: isLocked ? '1' : '0' }),
});

/**
 * `lx` is sent in the language of the app, because the server expects the word that the user sees. The `operation` is the
 * same in all languages.
 */
const operation = (what: '余额' | '积分') => ({
  operation: what,
  fields: (uid: string, qian: string) => ({ uid, qian, lx: t(what) }),
});
export const moveMoneyToSubAccount = call('user_zu/zhuanyi', {
  idempotencyKey: ['uid'],
  ...operation('余额'),
});
export const movePointsToSubAccount = call('user_zu/zhuanyi', {
  idempotencyKey: ['uid'],
  ...operation('积分'),
});

/** `id` is the field `id` of a `SubAccount`, not the user id. */
export const setSubAccountRemark = call('user_zu/xiugai', {
  idempotencyKey: 'repeatable',
  fields: (id: string, bz: string) => ({ id, bz, lx: '备注' }),
});

/**
 * The data of a member. `zqian` is the total balance, `dqian` the frozen money, and `kqian` the available money.
 * `kjsqian` is the money that waits for settlement. `jf` is the number of points, and `ymsl` the number of domains.
 */
export const SubAccountDetail = record({
  zqian: text,
  dqian: text,
  kqian: text,
  jf: text,
  kjsqian: text,
  ymsl: orEmpty(DomainCounts),
});

export const getSubAccountDetail = call('user_zu/chakan', {
  fields: (uid: string) => ({ uid }),
  reply: dataOf(SubAccountDetail),
});

/** The domain `ym`, and the member `uid` that owns it. */
export const SubAccountDomain = record({ ym: text, uid: text });
export type SubAccountDomain = Infer<typeof SubAccountDomain>;

export const findSubAccountDomains = call('user_zu/chakanym', {
  canRetry: true,
  loading: '',
  fields: (domains: readonly string[]) => indexedFields('ym', domains),
  reply: rowsOf(SubAccountDomain),
});

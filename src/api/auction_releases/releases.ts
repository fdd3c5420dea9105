import { isAtLeast, parseAmount, removeGrouping } from '#/base/money';
import {
  amount,
  choices,
  editableAmount,
  type Infer,
  int,
  intOr,
  type JsonObject,
  list,
  record,
  text,
} from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call, columnFields } from '../call';
import { answerWith, pageOf, parseBatchAnswer, rowsOf, ServerAnswer } from '../replies';
import { draftsFields } from '../selling/publish';
import { soldDaysFields } from '../selling/sales';

// With a release, a user puts one of their domains up for auction before the domain expires. If the domain isn't sold,
// the user may have to pay a fee.

/**
 * The release of the domain `ym`. `qian` is the current price, and `cbqian` the part of it that the user receives. The
 * auction ends at `jssj`.
 */
export const Release = record({
  uid: text,
  ym: text,
  id: text,
  /** The id of the auction. */
  jjid: text,
  /** The date of the release. */
  scsj: text,
  qian: text,
  /** When the auction ends. Begins with "0000-00-00" if this time isn't known yet. */
  jssj: text,
  zt: int,
  bljzt: text,
  /** When the domain expires. */
  dqsj: text,
  /** How many users have backordered the domain. */
  yd_ren: text,
  /** The reserve price. The domain isn't sold for less. */
  blj: text,
  cbqian: text,
  /** The price that the user has paid for the domain. */
  yhcbqian: text,
  zuid: text,
  sxfbl: text,
  /**
   * The state of the release. `sfzt_txt` is the state in words.
   *
   * - Before the auction: 0 without backorders, 2 with backorders.
   * - After the auction: 1 sold, 4 waits for `confirmDelivery`, 8 to 11 not sold.
   *
   * If the domain wasn't sold, the user owes a fee while `zt` is 0.
   */
  sfzt: intOr(-1),
  rkzt: text,
  /** The registrar's share of the price, in percent. */
  bl: text,
  /** 1 if the reserve price `blj` can't be lowered any more. */
  ifblj: int,
  sfzt_txt: text,
  /** 1: the price has reached the reserve price. 2: the server is still checking this. */
  bljok: int,
  /** The time of day at which the auction ends. */
  sfsjd: text,
  /** The highest price that a user has offered in a backorder for the domain. */
  yd_jg: amount,
});
export type Release = Infer<typeof Release>;

type Row<Key extends keyof Release> = Pick<Release, Key>;

export const isOpenEnd = ({ jssj }: Row<'jssj'>): boolean => jssj.startsWith('0000-00-00');

export const endTime = (row: Row<'jssj'>): string => (isOpenEnd(row) ? '等待系统处理' : row.jssj);
export const remainingTime = (row: Row<'jssj'>): string => (isOpenEnd(row) ? '--' : row.jssj);
export const endingTime = ({ sfsjd }: Row<'sfsjd'>): string => sfsjd || '--';

/** Whether this amount of a release is known. If not, the server sends 0. */
export const isAmountKnown = (amount: string): boolean => isAtLeast(parseAmount(amount), 0.01);

export const canLowerReservePrice = ({ ifblj, bljok }: Row<'ifblj' | 'bljok'>): boolean =>
  ifblj !== 1 && bljok !== 1;

const releasesBy = (path: string) =>
  call(path, {
    fields: (paging: Pagination, { sfzt, ...filter }: JsonObject) => ({
      ...filter,
      sfzt: sfzt || undefined,
      ...paging,
    }),
    reply: pageOf(Release),
  });

export const getWaitingReleases = releasesBy('user_pm/pm_sfz');
export const getRunningReleases = releasesBy('user_pm/pm_jjz');
export const getEndedReleases = releasesBy('user_pm/pm_jjjs');

/**
 * The sales of the day `jssj`: the number of domains `sl`, the revenue `qian`, the cost `yhcb`, the fees `sxf`, and the
 * profit `sy`.
 */
export const ReleaseStatistics = record({
  doc_count: text,
  sl: text,
  qian: text,
  cbqian: text,
  yhcb: text,
  jssj: text,
  sxf: text,
  sy: text,
});

/** The totals of all days. */
const ReleaseStatisticsExtra = record({ all: ReleaseStatistics });

export const getReleaseStatistics = call('user_pm/pm_tj_user', {
  fields: soldDaysFields,
  reply: pageOf(ReleaseStatistics, ReleaseStatisticsExtra),
});

// --- Creating and changing releases ---

/** Returns a refusal if the domain can't be put up for auction. */
export const checkReleasable = call('user_pm/pm_ymyz', {
  quiet: true,
  returnRefusal: true,
  fields: (ym: string) => ({ ym }),
  reply: ServerAnswer.parse,
});

/**
 * The settings of a release that isn't published yet. `qian` is the reserve price, `cbqian` what the user has paid for
 * the domain, and `scsj` the date of the release.
 */
export const ReleaseDraft = record({
  /** The registrar's share of the price, in percent. */
  bl: text,
  cbqian: editableAmount,
  /** The fee if the domain isn't sold. */
  lpf: text,
  qian: editableAmount,
  scsj: text,
  /** The time of day at which the auction ends, as a code. `ReleaseDraftsAnswer` contains the names of the codes. */
  sfsjd: text,
  ym: text,
  /** The id of the release, if the user changes an existing release. */
  id: text,
});
export type ReleaseDraft = Infer<typeof ReleaseDraft>;

/** `data` contains the settings of each release, and `sfsjd` the times of day at which auctions can end. */
export const ReleaseDraftsAnswer = answerWith(list(ReleaseDraft), {
  count: int,
  sfsjd: choices,
});
export type ReleaseDraftsAnswer = Infer<typeof ReleaseDraftsAnswer>;

export const endingTimeText = (
  { sfsjd }: Pick<ReleaseDraft, 'sfsjd'>,
  times: ReleaseDraftsAnswer['sfsjd'],
): string => times.find(({ value }) => value === sfsjd)?.label ?? '';

/**
 * With `czfs` "1", returns the initial settings for new releases of the domains. With "2", returns the settings of
 * their existing releases, so that the user can change them.
 */
export const getReleaseDrafts = call('user_pm/pm_fabu_yz', {
  canRetry: true,
  fields: (czfs: string, domains: readonly string[]) =>
    draftsFields({ xgfs: '1', czfs, csfs: '3', ymlb: domains, pmlx: 'tessly' }),
  reply: ReleaseDraftsAnswer.parse,
});

const publishFields = (rows: readonly ReleaseDraft[]): JsonObject => ({
  ...columnFields({
    ymlb: rows.map(({ ym }) => ym),
    qianlb: rows.map(({ qian }) => removeGrouping(qian)),
    cbqianlb: rows.map(({ cbqian }) => removeGrouping(cbqian)),
    scsjlb: rows.map(({ scsj }) => scsj),
    sfsjdlb: rows.map(({ sfsjd }) => sfsjd),
  }),
  chkagreement: '1',
});

/**
 * The reply contains a result for each domain. The code -33 means that the user still owes the fee `lpf` for an earlier
 * auction. `payFeeAndPublish` pays this fee and publishes the release.
 */
export const publishReleases = call('user_pm/pm_add', {
  idempotencyKey: ['ymlb'],
  returnRefusal: true,
  fields: publishFields,
  reply: parseBatchAnswer,
});

export const updateReleases = call('user_pm/pm_edit', {
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (rows: readonly ReleaseDraft[]) => ({
    ...publishFields(rows),
    ...columnFields({ id: rows.map(({ id }) => id) }),
  }),
  reply: parseBatchAnswer,
});

/**
 * A former price `cb` of the domain `ym`. The server also sends remarks, which can look like prices. They are ignored.
 */
const LastPrice = record({ ym: text, cb: text });

const lastPrices = (path: string) =>
  call(path, {
    canRetry: true,
    fields: (ym: string) => ({ ym }),
    reply: rowsOf(LastPrice),
  });

/**
 * `getFormerCosts` returns what the user has paid for domains. `getFormerPrices` returns the prices at which the
 * domains were on sale.
 */
export const getFormerCosts = lastPrices('user_ym/cha_ymcb');
export const getFormerPrices = lastPrices('user_ym/cha_ykjcb');

// --- Published releases ---

export const cancelReleases = call('user_pm/pm_qx', {
  idempotencyKey: 'repeatable',
  quiet: true,
  returnRefusal: true,
  fields: (id: string) => ({ id }),
  reply: ServerAnswer.parse,
});

/** Sets the reserve prices of several releases. The first price is for the first id, and so on. */
export const setReservePrices = call('user_pm/pm_jblj', {
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (ids: readonly string[], prices: readonly string[]) =>
    columnFields({ idlb: ids, qianlb: prices.map(removeGrouping) }),
  reply: parseBatchAnswer,
});

/** Hands a sold domain over to its buyer. */
export const confirmDelivery = call('user_pm/pm_jg', {
  idempotencyKey: ['sou'],
  fields: (ym: string) => ({ sou: ym }),
});

/** The fee that the user owes for a domain that wasn't sold. */
export const OwedFee = record({ qian: text });
export const OwedFeeAnswer = answerWith(OwedFee);
export type OwedFeeAnswer = Infer<typeof OwedFeeAnswer>;

export const getOwedFee = call('user_pm/pm_lpf_yz', {
  canRetry: true,
  fields: (ym: string) => ({ ym }),
  reply: OwedFeeAnswer.parse,
});

export const FeePayment = answerWith(text, { oid: text, yhq: text });
export type FeePayment = Infer<typeof FeePayment>;

export const payFee = call('user_pm/pm_zflpf', {
  idempotencyKey: ['ym'],
  fields: (ym: string) => ({ ym }),
  reply: FeePayment.parse,
});

/** Pays the fee that the user owes for the domain, and publishes the new release of the domain. */
export const payFeeAndPublish = call('user_pm/pm_zflpf', {
  idempotencyKey: ['ym'],
  quiet: true,
  returnRefusal: true,
  fields: (ym: string, { withCoupon }: { readonly withCoupon: boolean }) => ({
    ym,
    fulp: '1',
    zffs: withCoupon ? 'lpq' : undefined,
  }),
  reply: FeePayment.parse,
});

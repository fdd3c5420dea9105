import { parseAmount, removeGrouping } from '#/base/money';
import { amount, choices, type Infer, int, intOr, type JsonObject, list, record, text } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call, columnFields } from '../call';
import { answerWith, pageOf, parseBatchAnswer, rowsOf, ServerAnswer } from '../replies';
import { draftsFields } from '../selling/publish';
import { soldDaysFields } from '../selling/sales';

// The user can have own domains put up for auction before they expire ("release"). One that nobody buys may cost a fee.

/** A domain for auction, at the price `qian` so far, until `jssj`. The user gets `cbqian` of it. */
export const Release = record({
  uid: text,
  ym: text,
  id: text,
  /** The auction's. */
  jjid: text,
  /** When it is released. */
  scsj: text,
  qian: text,
  /** "0000-00-00 …": nobody knows yet. */
  jssj: text,
  zt: int,
  bljzt: text,
  /** When the domain expires. */
  dqsj: text,
  /** How many users want it. */
  yd_ren: text,
  /** The least that it is sold for. */
  blj: text,
  cbqian: text,
  /** What the user has paid for it. */
  yhcbqian: text,
  zuid: text,
  sxfbl: text,
  /**
   * The state of the release, as code and in words: 0 to come, 2 wanted by others. Once it has ended: 1 sold, 4 waits for
   * `confirmDelivery`, and from 8 to 11 a fee is owed as long as `zt` is 0.
   */
  sfzt: intOr(-1),
  rkzt: text,
  /** The registrar's share, in percent. */
  bl: text,
  /** 1: `blj` stays as it is. */
  ifblj: int,
  sfzt_txt: text,
  /** 1: the price has reached `blj`; 2: that is being looked at. */
  bljok: int,
  /** At what time of the day the auction ends. */
  sfsjd: text,
  /** The most that one of them offers. */
  yd_jg: amount,
});
export type Release = Infer<typeof Release>;

type Row<Key extends keyof Release> = Pick<Release, Key>;

export const isOpenEnd = ({ jssj }: Row<'jssj'>): boolean => jssj.startsWith('0000-00-00');

export const endTime = (row: Row<'jssj'>): string => (isOpenEnd(row) ? '等待系统处理' : row.jssj);
export const remainingTime = (row: Row<'jssj'>): string => (isOpenEnd(row) ? '--' : row.jssj);
export const endingTime = ({ sfsjd }: Row<'sfsjd'>): string => sfsjd || '--';

export const hasCurrentPrice = ({ qian }: Row<'qian'>): boolean => parseAmount(qian) !== 0;
export const currentPrice = (row: Row<'qian'>): string => (hasCurrentPrice(row) ? row.qian : '--');
export const hasPayout = ({ cbqian }: Row<'cbqian'>): boolean => parseAmount(cbqian) !== 0;
export const payout = (row: Row<'cbqian'>): string => (hasPayout(row) ? row.cbqian : '--');
export const hasCostPrice = ({ yhcbqian }: Row<'yhcbqian'>): boolean => parseAmount(yhcbqian) !== 0;

/** The user may lower the least price. */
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

/** The sales of a day `jssj`: how many `sl`, for how much `qian`, what they had cost, the fees, and the profit `sy`. */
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

/** The same for all the days together. */
const ReleaseStatisticsExtra = record({ all: ReleaseStatistics });

export const getReleaseStatistics = call('user_pm/pm_tj_user', {
  fields: soldDaysFields,
  reply: pageOf(ReleaseStatistics, ReleaseStatisticsExtra),
});

// --- Putting domains up, or changing how they are ---

/** Whether a domain can be put up for auction. */
export const checkReleasable = call('user_pm/pm_ymyz', {
  quiet: true,
  returnRefusal: true,
  fields: (ym: string) => ({ ym }),
  reply: ServerAnswer.parse,
});

/** A domain for the user to set up: the least price `qian`, what it has cost `cbqian`, and the day of its release. */
export const ReleaseDraft = record({
  /** The registrar's share, in percent. */
  bl: text,
  cbqian: text,
  /** What it costs if nobody buys. */
  lpf: text,
  qian: text,
  scsj: text,
  /** At what time of the day the auction ends, as code. */
  sfsjd: text,
  ym: text,
  /** Of the release that is to be changed. */
  id: text,
});
export type ReleaseDraft = Infer<typeof ReleaseDraft>;

/** The domains, and the times at which auctions can end. */
export const ReleaseDraftsAnswer = answerWith(list(ReleaseDraft), {
  count: int,
  sfsjd: choices,
});
export type ReleaseDraftsAnswer = Infer<typeof ReleaseDraftsAnswer>;

export const endingTimeText = (
  { sfsjd }: Pick<ReleaseDraft, 'sfsjd'>,
  times: ReleaseDraftsAnswer['sfsjd'],
): string => times.find(({ value }) => value === sfsjd)?.label ?? '';

/** `czfs` is "2" for changes. */
export const getReleaseDrafts = call('user_pm/pm_fabu_yz', {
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

/** An item refused with -33 owes the fee `lpf` of an earlier auction: `payFeeAndPublish` pays it and puts the item up. */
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

/** What else such a row has is a remark, also where it looks like a price. */
const LastPrice = record({ ym: text, cb: text });

const lastPrices = (path: string) =>
  call(path, {
    fields: (ym: string) => ({ ym }),
    reply: rowsOf(LastPrice),
  });

/** What domains have cost, and for how much they were on sale. */
export const getFormerCosts = lastPrices('user_ym/cha_ymcb');
export const getFormerPrices = lastPrices('user_ym/cha_ykjcb');

// --- While it runs, and after it ---

export const cancelReleases = call('user_pm/pm_qx', {
  idempotencyKey: 'repeatable',
  quiet: true,
  returnRefusal: true,
  fields: (id: string) => ({ id }),
  reply: ServerAnswer.parse,
});

/** Sets the least prices of releases, in their order. */
export const setReservePrices = call('user_pm/pm_jblj', {
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (ids: readonly string[], prices: readonly string[]) =>
    columnFields({ idlb: ids, qianlb: prices.map(removeGrouping) }),
  reply: parseBatchAnswer,
});

/** Confirms that a domain has come to its buyer. */
export const confirmDelivery = call('user_pm/pm_jg', {
  idempotencyKey: ['sou'],
  fields: (ym: string) => ({ sou: ym }),
});

/** What the user owes for a domain that nobody has bought. */
export const OwedFee = record({ qian: text });
export const OwedFeeAnswer = answerWith(OwedFee);
export type OwedFeeAnswer = Infer<typeof OwedFeeAnswer>;

export const getOwedFee = call('user_pm/pm_lpf_yz', {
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

/** Pays what the domain owes, so that it can be put up again. */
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

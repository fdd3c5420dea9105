import { isAtLeast, parseAmount } from '#/base/money';
import { choicesByLabel, flag, type Infer, int, intOr, list, record, text } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { optionsOf } from '../options';
import { answerWith, dataOf, pageOf, parseBatchAnswer, ServerAnswer } from '../replies';

// With a backorder, the registrar registers a domain for the user as soon as the domain is deleted.

/**
 * `zt` says what the user can do with a domain:
 *
 * - 0 and 2: only set a reminder, because the domain won't be deleted soon.
 * - 1: register it.
 * - 3: buy the listing `id`.
 * - 4: bid in the auction `id`.
 * - 5: backorder it. `scsj` is the time of the deletion, and `sclx` the kind of deletion.
 */
export const BackorderCheck = answerWith(text, {
  zt: int,
  lx: text,
  jssj: text,
  url: text,
  /** The id of the recommended `Channel` for the domain. */
  td: text,
  td_txt: text,
  scsj: text,
  sclx: text,
  /** 1 if the backorder needs no deposit. */
  mianfei: int,
  qian1: text,
});
export type BackorderCheck = Infer<typeof BackorderCheck>;

export const shouldUseMatchedChannel = ({
  code,
  zt,
  td,
}: Pick<BackorderCheck, 'code' | 'zt' | 'td'>): boolean => code === 1 && zt === 5 && td !== '';

/** If the server can't check the domain, returns a refusal that says why. */
export const checkBackorder = call('qiang/cha_ydzt', {
  quiet: true,
  returnRefusal: true,
  fields: (ym: string) => ({ ym }),
  reply: BackorderCheck.parse,
});

// --- Channels ---

/**
 * A channel through which domains can be backordered. `jk` is the number of registrars that the channel uses, `qian`
 * the price, and `qian1` the deposit.
 */
export const Channel = record({
  id: text,
  /** The channel's success rate, in words. */
  cglsm: text,
  jk: text,
  /** The supported domain suffixes. */
  hz: text,
  qian: text,
  qian1: text,
  sm: text,
  /** The number that the app shows as the name of the channel. */
  px: text,
  qzs: text,
  /** Whether this is the user's default channel. */
  yhmr: flag,
});
export type Channel = Infer<typeof Channel>;

/**
 * `ydtd` contains all channels. `yhtd` is the id of the user's default channel. If the user has none, the default is
 * `mrtd`.
 */
export const Channels = record({
  ...ServerAnswer.fields,
  yhtd: int,
  mrtd: int,
  ydtd: list(Channel),
});
export type Channels = Infer<typeof Channels>;

export const getChannels = call('qiang/app_get_td', { reply: Channels.parse });

type Offer = Pick<Channels, 'ydtd' | 'yhtd' | 'mrtd'>;

/** Returns the user's default channel. If the user has none, returns the general default. */
export const usualChannelId = ({ yhtd, mrtd }: Offer): string => String(yhtd >= 1 ? yhtd : mrtd);

/**
 * Returns the first channel in `ids` that the server offers. Returns undefined if the server offers none of these
 * channels.
 */
export function channelOf({ ydtd }: Offer, ...ids: readonly string[]): Channel | undefined {
  const offered = ids.map((id) => ydtd.find((channel) => channel.id === id));
  return offered.find((channel) => channel !== undefined);
}

/** Sets the user's default channel. */
export const setUsualChannel = call('qiang/save_mrtd', {
  idempotencyKey: 'repeatable',
  method: 'GET',
  fields: (id: string) => ({ id }),
});

export const clearUsualChannel = call('qiang/del_mrtd', { idempotencyKey: 'repeatable' });

// --- Creating backorders ---

/** Returns the groups to which backordered domains can be added. */
export const getBackorderGroups = optionsOf('fenzu', { fz: '1', qydp: '1' });

interface NewBackorder {
  /** The id of the group to which the domains are added. */
  readonly fenzu: string;
  readonly remark: string;
  readonly channelId: string;
  /**
   * The highest offline bid. If other users want the domain too, the server bids up to this amount while the user is
   * away.
   */
  readonly budget?: string;
}

/**
 * The reply contains a result for each domain. Code -9 or -92: the domain was backordered before. Code -201: the user
 * can set a reminder instead.
 */
export const placeBackorder = call('qiang/add', {
  idempotencyKey: ['ymlb'],
  quiet: true,
  returnRefusal: true,
  fields: (domains: readonly string[], { fenzu, remark, channelId, budget }: NewBackorder) => ({
    chkagreement: '1',
    bzsm: remark,
    ydfs: channelId,
    ymlb: domains.join(','),
    fenzu,
    ys: budget || undefined,
  }),
  reply: parseBatchAnswer,
});

// --- Existing backorders ---

/**
 * A backorder. `qian` is the price, and `qian1` the frozen deposit. `bz` is the remark, `zt` the code of the state, and
 * `zttxt` the state in words.
 */
export const Backorder = record({
  uid: text,
  qian: text,
  scsj: text,
  ym: text,
  qian1: text,
  /** When the user placed the backorder. */
  sj: text,
  qtsm: text,
  sclx: text,
  /** The highest offline bid: how much the server may bid while the user is away. */
  ys: text,
  zt: intOr(-1),
  zttxt: text,
  uidx: text,
  id: text,
  bz: text,
});
export type Backorder = Infer<typeof Backorder>;

/** The states of a backorder, in the order of their codes in `zt`. The first state has the code 0. */
const BACKORDER_STATES = [
  'orderIng',
  'directlyObtained',
  'biddingObtained',
  'bidding',
  'otherObtained',
  'biddingLost',
  'hasBeenRedeemed',
  'grabFailed',
] as const;
export type BackorderState = (typeof BACKORDER_STATES)[number];

type State = Pick<Backorder, 'zt'>;
type Budget = Pick<Backorder, 'ys'>;

export const backorderState = ({ zt }: State): BackorderState | undefined => BACKORDER_STATES[zt];
export const canSetOfflineBudget = (row: State): boolean => backorderState(row) === 'orderIng';
export const offlineBudget = ({ ys }: Budget): number | undefined => parseAmount(ys);
export const hasOfflineBudget = (row: Budget): boolean => isAtLeast(offlineBudget(row), 1);

/** The filter for the user's backorders. An empty or missing field doesn't limit the list. */
export interface BackorderQuery {
  /** The state of the backorders, as a code from `getBackorderChoices`. */
  readonly status: string;
  readonly words?: string;
  /** The date on which the domain is deleted. */
  readonly date?: string;
  readonly minBudget?: string;
  readonly maxBudget?: string;
  readonly budgetStatus?: string;
  readonly field?: string;
  readonly order?: string;
}

/** The filter options for the user's backorders: states `zt`, kinds `lx`, and accounts `zuid`. */
export const BackorderChoices = record({
  zt: choicesByLabel,
  lx: choicesByLabel,
  /** Whether the user may set a budget for offline bids. */
  isdl: flag,
  zuid: choicesByLabel,
});

export const getBackorderChoices = call('user_yd/v_yd', { reply: dataOf(BackorderChoices) });

export const getBackorders = call('user_yd/get_list_new', {
  fields: (paging: Pagination, query: BackorderQuery) => ({
    ...paging,
    czfs: query.status || undefined,
    sou: query.words || undefined,
    scsj: query.date || undefined,
    ys_1: query.minBudget || undefined,
    ys_2: query.maxBudget || undefined,
    yszt: query.budgetStatus || undefined,
    field: query.field || undefined,
    order: query.order || undefined,
  }),
  reply: pageOf(Backorder),
});

/** Sets how much the server may bid for a domain while the user is away. "0" switches offline bids off. */
export const setOfflineBudget = call('user_yd/yd_set', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (ym: string, budget: string) => ({ ym, ys: budget }),
  reply: ServerAnswer.parse,
});

/** Returns the user's remark on a backordered domain. */
export const getBackorderRemark = call('p/chabz', {
  canRetry: true,
  loading: '',
  fields: (ym: string) => ({ ym }),
  reply: (json) => text(json.bz ?? json.data),
});

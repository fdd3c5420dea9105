import { parseAmount } from '#/base/money';
import { choicesByLabel, flag, type Infer, int, intOr, list, record, text } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call } from '../call';
import { optionsOf } from '../options';
import { answerWith, dataOf, pageOf, parseBatchAnswer, ServerAnswer } from '../replies';

// An order has the registrar register a domain for the user in the moment in which it is deleted.

/**
 * What can be done with a domain: 0 and 2 it isn't about to be deleted, 1 register it, 3 buy or 4 bid for it under the
 * `id`, 5 order it before it is deleted at `scsj` in the way `sclx`.
 */
export const BackorderCheck = answerWith(text, {
  zt: int,
  lx: text,
  jssj: text,
  url: text,
  /** The channel that suits the domain. */
  td: text,
  td_txt: text,
  scsj: text,
  sclx: text,
  /** 1: it takes no deposit. */
  mianfei: int,
  qian1: text,
});
export type BackorderCheck = Infer<typeof BackorderCheck>;

export const shouldUseMatchedChannel = ({
  code,
  zt,
  td,
}: Pick<BackorderCheck, 'code' | 'zt' | 'td'>): boolean => code === 1 && zt === 5 && td !== '';

/** A refusal says why nothing is known of the domain. */
export const checkBackorder = call('qiang/cha_ydzt', {
  quiet: true,
  returnRefusal: true,
  fields: (ym: string) => ({ ym }),
  reply: BackorderCheck.parse,
});

// --- Channels ---

/** A way to order domains, through `jk` registrars, for the price `qian` and the deposit `qian1`. */
export const Channel = record({
  id: text,
  /** How often it succeeds. */
  cglsm: text,
  jk: text,
  /** For which endings. */
  hz: text,
  qian: text,
  qian1: text,
  sm: text,
  /** Its number, by which it is called. */
  px: text,
  qzs: text,
  /** The user's default. */
  yhmr: flag,
});
export type Channel = Infer<typeof Channel>;

/** All channels, the id `yhtd` of the user's default one, and that of everybody's: `mrtd`. */
export const Channels = record({
  ...ServerAnswer.fields,
  yhtd: int,
  mrtd: int,
  ydtd: list(Channel),
});
export type Channels = Infer<typeof Channels>;

export const getChannels = call('qiang/app_get_td', { reply: Channels.parse });

type Offer = Pick<Channels, 'ydtd' | 'yhtd' | 'mrtd'>;

/** The channel that is taken unless the user wants another: their own default, or else everybody's. */
export const usualChannelId = ({ yhtd, mrtd }: Offer): string => String(yhtd >= 1 ? yhtd : mrtd);

/** The first of these that the server offers: no other can be ordered through. */
export function channelOf({ ydtd }: Offer, ...ids: readonly string[]): Channel | undefined {
  const offered = ids.map((id) => ydtd.find((channel) => channel.id === id));
  return offered.find((channel) => channel !== undefined);
}

/** Makes a channel the user's default. */
export const setUsualChannel = call('qiang/save_mrtd', {
  idempotencyKey: 'repeatable',
  method: 'GET',
  fields: (id: string) => ({ id }),
});

export const clearUsualChannel = call('qiang/del_mrtd', { idempotencyKey: 'repeatable' });

// --- Ordering ---

/** The groups that ordered domains can come to. */
export const getBackorderGroups = optionsOf('fenzu', { fz: '1', qydp: '1' });

interface NewBackorder {
  /** The group that the domains come to. */
  readonly fenzu: string;
  readonly remark: string;
  readonly channelId: string;
  /** How far the server may bid when others want the domain too, while the user is away. */
  readonly budget?: string;
}

/** An item refused with -9 or -92 was ordered before; for one with -201 the user can have a reminder. */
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

// --- What was ordered ---

/** An order for the price `qian`, with `qian1` frozen for it: its remark `bz`, and its state as code `zt` and in words. */
export const Backorder = record({
  uid: text,
  qian: text,
  scsj: text,
  ym: text,
  qian1: text,
  /** When it was ordered. */
  sj: text,
  qtsm: text,
  sclx: text,
  /** How far the server may bid while the user is away. */
  ys: text,
  zt: intOr(-1),
  zttxt: text,
  uidx: text,
  id: text,
  bz: text,
});
export type Backorder = Infer<typeof Backorder>;

/** What has become of an order, by its `zt`. */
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
export const offlineBudget = ({ ys }: Budget): number => parseAmount(ys);
export const hasOfflineBudget = (row: Budget): boolean => offlineBudget(row) >= 1;

/** An empty text chooses nothing. */
export interface BackorderQuery {
  /** A state, as `getBackorderChoices` names them. */
  readonly status: string;
  readonly words?: string;
  /** When the domain is deleted. */
  readonly date?: string;
  readonly minBudget?: string;
  readonly maxBudget?: string;
  readonly budgetStatus?: string;
  readonly field?: string;
  readonly order?: string;
}

/** By what the user's reservations of domains can be chosen: their states, kinds and accounts. */
export const BackorderChoices = record({
  zt: choicesByLabel,
  lx: choicesByLabel,
  /** The user may set a budget for what is won while nobody is there. */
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

/** Lets the server bid for a domain up to a budget while the user is away; with "0" it no longer does. */
export const setOfflineBudget = call('user_yd/yd_set', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (ym: string, budget: string) => ({ ym, ys: budget }),
  reply: ServerAnswer.parse,
});

/** The remark on the domain of an order. */
export const getBackorderRemark = call('p/chabz', {
  fields: (ym: string) => ({ ym }),
  reply: (json) => text(json.bz ?? json.data),
});

import {
  amount,
  choices,
  choicesByLabel,
  digits,
  flag,
  type Infer,
  int,
  type JsonObject,
  list,
  orEmpty,
  record,
  text,
  withDefault,
} from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call } from '../call';
import { dataOf, pageOf, ServerAnswer } from '../replies';
import { ProtectionAnswer } from '../security/removal';
import { HiddenFacts } from './seller_credit';

/** A change `nr` of the shop, and the address that it came from. */
export const ShopLog = record({ ip: text, nr: text });

/** The user's own shop for domains at fixed prices: its name `dpmc`, its picture and its notice `dpgg`. */
export const OwnShop = record({
  uid: text,
  /** It was opened once, at `sj`. */
  kai: flag,
  /** 0 open, 2 blocked, else closed. */
  zt: int,
  /** The deposit. */
  bzj: text,
  /** Sales from this price on are told by SMS; "0" for none. */
  dxtx: text,
  dpmc: text,
  dplogo: text,
  dpgg: text,
  csjl: flag,
  /** Closed to visitors. */
  sfkf: flag,
  /** How many users follow it. */
  scuid: int,
  /** One of the orders `pxs`, in which it shows its domains at first. */
  px: withDefault(text, '0'),
  /** Accounts whose listings it shows as well. */
  gluid: text,
  /** By how many percent a price has to change for its followers to hear of it. */
  jgbl: text,
  /** The lowest offer that may be made, in percent of the price, and from which price on. */
  kjbl: text,
  kjzuidj: text,
  pxs: choicesByLabel,
  lx: text,
  lxtxt: text,
  /** How its contract stands, and where it can be read. */
  qyzt: digits,
  qyht: text,
  dpycsz: orEmpty(HiddenFacts),
  czlog: list(ShopLog),
  sj: text,
  /** What its owner may do with auctions, and their fee. */
  pmzt: digits,
  pmdj: digits,
  pmsxf: text,
});
export type OwnShop = Infer<typeof OwnShop>;

export const mayRelease = ({ pmzt }: Pick<OwnShop, 'pmzt'>): boolean => pmzt === 1;
export const isBigClient = ({ pmdj }: Pick<OwnShop, 'pmdj'>): boolean => pmdj === 2;

export const getOwnShop = call('user_ym/dianpu_info', { reply: dataOf(OwnShop) });

/** What of it the user can change. */
export type ShopChange = Pick<
  OwnShop,
  | 'dpmc'
  | 'dplogo'
  | 'dpgg'
  | 'csjl'
  | 'sfkf'
  | 'gluid'
  | 'dxtx'
  | 'px'
  | 'jgbl'
  | 'kjbl'
  | 'kjzuidj'
  | 'dpycsz'
>;

/** The codes of what is hidden: `szyc[2]=3` for the third of them. */
const hidden = (settings: HiddenFacts): JsonObject =>
  Object.fromEntries(
    Object.keys(HiddenFacts.fields).flatMap((key, i) =>
      settings[key as keyof HiddenFacts] ? [[`szyc[${i}]`, String(i + 1)]] : [],
    ),
  );

export const updateShop = call('user_ym/dianpu_edit', {
  idempotencyKey: 'repeatable',
  fields: ({ dpmc, dplogo, dpgg, csjl, sfkf, ...settings }: ShopChange) => ({
    dpmc,
    dplogo,
    dpjj: dpgg,
    csjl: csjl ? '1' : '0',
    sfkf: sfkf ? '1' : '0',
    gluid: settings.gluid
      .split(/[\s,，]+/)
      .filter(Boolean)
      .join(),
    dxtx: settings.dxtx,
    px: settings.px,
    jgbl: settings.jgbl,
    kjbl: settings.kjbl,
    chkagreement: '1',
    kjzuidj: settings.kjzuidj,
    ...hidden(settings.dpycsz),
  }),
});

/** Takes a picture that was sent before, by its id, and answers its address. */
export const setShopLogo = call('user_ym/dianpu_logo', {
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ zd: 'dplogoup', id }),
  reply: ({ data }) => text(data),
});

/** `sm` says why. */
export const endShop = call('user_ym/qydianpu_guan', {
  idempotencyKey: [],
  returnRefusal: true,
  fields: (sm: string) => ({ sm }),
  reply: ServerAnswer.parse,
});

// --- Its contract ---

/** The real name of who signs: `hm` is empty as long as nobody has verified it. */
export const SignerName = record({ lx: text, hm: text });

/** How to reach who signs, and the invitation code of the account's manager. */
export const SignerContact = record({ lxdz: text, kfyqm: text });

/** What a contract costs, `qian`, and what is known of who signs it. */
export const ShopContractOffer = record({
  /** The kinds of contract. */
  qylx: choices,
  qian: text,
  yhqian_txt: text,
  /** "1" when there is a contract already, which can be upgraded. */
  dplx: text,
  /** "1" when an account at Hanlo is bound. */
  isbdhl: text,
  smxx: orEmpty(SignerName),
  skzhxx: orEmpty(SignerContact),
  /** Credit that could pay for it. */
  jiekuan: amount,
});

export const getShopContractOffer = call('user_main/v_qydp', { reply: dataOf(ShopContractOffer) });

/** The kind of contract, an invitation code and, if there is credit, whether to use it: "1" or "0". */
export interface ShopContract {
  readonly qylx: string;
  readonly yqm: string;
  readonly isUpgrade: boolean;
  readonly jiekuan?: string;
}

/** Refused with -2 when the address on the licence couldn't be read: the user has to type it. */
export const signShopContract = call('user_main/sq_ktdp', {
  idempotencyKey: [],
  fields: ({ qylx, yqm, isUpgrade, jiekuan }: ShopContract) => ({
    qylx,
    yqm,
    chkagreement: '1',
    shengji: isUpgrade ? 1 : undefined,
    jiekuan,
  }),
  reply: ProtectionAnswer.parse,
});

// --- Shops that the user follows ---

/** The shop of the seller `uid`, open since `sj`, with the user's remark `bz`. Its page is opened by `dpurl`. */
export const CollectedShop = record({
  uid: text,
  sj: text,
  dpmc: text,
  /** "1": the seller stays unnamed. */
  mjid_yin: text,
  dpurl: text,
  bz: text,
  /** How far the seller can be trusted. */
  m_xinyong: text,
});
export type CollectedShop = Infer<typeof CollectedShop>;

export const remarkText = ({ bz }: Pick<CollectedShop, 'bz'>): string => bz.trim() || '--';
export const creditText = ({ m_xinyong }: Pick<CollectedShop, 'm_xinyong'>): string =>
  m_xinyong.trim() || '--';

export const getCollectedShops = call('user_ym/ykj_scdplist', {
  fields: (paging: Pagination, { sou }: { readonly sou: string }) => ({ ...paging, sou }),
  reply: pageOf(CollectedShop),
});

export const setShopRemark = call('ykj/dianpu_bz', {
  idempotencyKey: 'repeatable',
  fields: (id: string, bz: string) => ({ id, bz }),
});

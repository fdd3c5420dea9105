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
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { dataOf, dataOrEmpty, pageOf, ServerAnswer } from '../replies';
import { ProtectionAnswer } from '../security/removal';
import { HiddenFacts } from './seller_credit';

/** An entry in the history of the shop: description `nr` and IP address `ip`. */
export const ShopLog = record({ ip: text, nr: text });

/** The user's own shop for domains at fixed prices: name `dpmc`, logo `dplogo`, notice `dpgg`. */
export const OwnShop = record({
  uid: text,
  /** Whether the shop has ever been opened. `sj` is the time. */
  kai: flag,
  /** The state. 0: open. 2: blocked. Other values: closed. */
  zt: int,
  /** The deposit that the user has paid. */
  bzj: text,
  /** The user gets an SMS for each sale at this price or a higher price. "0": no SMS. */
  dxtx: text,
  dpmc: text,
  dplogo: text,
  dpgg: text,
  /** No page shows this setting. The app sends it back unchanged. */
  csjl: flag,
  /** Whether the shop is closed to visitors. */
  sfkf: flag,
  /** The number of users who follow the shop. */
  scuid: int,
  /** The code of the default sort order of the listings. `pxs` contains all sort orders with their codes. */
  px: withDefault(text, '0'),
  /** The ids of other accounts whose listings the shop also shows. */
  gluid: text,
  /** If the seller lowers a price by this percentage or more, the app shows a warning. "0" for no warning. */
  jgbl: text,
  /**
   * The lowest offer in percent of the price (`kjbl`), and the lowest price of a listing that accepts offers
   * (`kjzuidj`).
   */
  kjbl: text,
  kjzuidj: text,
  pxs: choicesByLabel,
  lx: text,
  lxtxt: text,
  /** The state of the contract (`qyzt`), and its address (`qyht`). */
  qyzt: digits,
  qyht: text,
  /** The facts that the shop hides from visitors. Null if the server hasn't sent them. */
  dpycsz: (value) => (value ? orEmpty(HiddenFacts)(value) : null),
  czlog: list(ShopLog),
  sj: text,
  /**
   * For auctions: whether the user may put domains up for auction (`pmzt`), the user's level (`pmdj`), and the fee
   * (`pmsxf`).
   */
  pmzt: digits,
  pmdj: digits,
  pmsxf: text,
});
export type OwnShop = Infer<typeof OwnShop>;

export const mayRelease = ({ pmzt }: Pick<OwnShop, 'pmzt'>): boolean => pmzt === 1;
export const isBigClient = ({ pmdj }: Pick<OwnShop, 'pmdj'>): boolean => pmdj === 2;

export const getOwnShop = call('user_ym/dianpu_info', { reply: dataOrEmpty(OwnShop) });

/** The shop settings that the user can change. */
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

/** Returns the codes of the hidden facts as indexed fields. `szyc[2]=3` hides the third fact. */
const hidden = (settings: HiddenFacts | null): JsonObject =>
  Object.fromEntries(
    Object.keys(HiddenFacts.fields).flatMap((key, i) =>
      settings?.[key as keyof HiddenFacts] ? [[`szyc[${i}]`, String(i + 1)]] : [],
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
    gluid: settings.gluid,
    dxtx: settings.dxtx,
    px: settings.px,
    jgbl: settings.jgbl,
    kjbl: settings.kjbl,
    chkagreement: '1',
    kjzuidj: settings.kjzuidj,
    ...hidden(settings.dpycsz),
  }),
});

/** Takes the id of an uploaded picture. Returns the address of the new logo. */
export const setShopLogo = call('user_ym/dianpu_logo', {
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ zd: 'dplogoup', id }),
  reply: ({ data }) => text(data),
});

/** Closes the shop. `sm` is the reason. */
export const endShop = call('user_ym/qydianpu_guan', {
  idempotencyKey: [],
  returnRefusal: true,
  fields: (sm: string) => ({ sm }),
  reply: ServerAnswer.parse,
});

// --- Shop contract ---

/** The verified real name of the signer. `hm` is empty if the name isn't verified. */
export const SignerName = record({ lx: text, hm: text });

/** The signer's contact address `lxdz`, and the invitation code `kfyqm` of the account manager. */
export const SignerContact = record({ lxdz: text, kfyqm: text });

/** The price `qian` of a contract, and the known data of the signer. */
export const ShopContractOffer = record({
  /** The types of contracts. */
  qylx: choices,
  qian: text,
  yhqian_txt: text,
  /** "1" if the user already has a contract, which can be upgraded. */
  dplx: text,
  /** "1" if a Hanlo account is bound. */
  isbdhl: text,
  smxx: orEmpty(SignerName),
  skzhxx: orEmpty(SignerContact),
  /** The credit that the user can pay the contract with. 0 if the server offers none. */
  jiekuan: (value) => amount(value) ?? 0,
});

export const getShopContractOffer = call('user_main/v_qydp', { reply: dataOf(ShopContractOffer) });

/**
 * The contract type `qylx` and an invitation code `yqm`. `jiekuan` is "1" to pay with credit, "0" to pay without
 * credit, and undefined if the user has no credit.
 */
export interface ShopContract {
  readonly qylx: string;
  readonly yqm: string;
  readonly isUpgrade: boolean;
  readonly jiekuan?: string;
}

/**
 * Signs or upgrades the contract. Code -2 means that the server couldn't read the address on the business licence: the
 * user has to type it.
 */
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

// --- Followed shops ---

/**
 * A shop that the user follows. `uid` is the seller, `sj` the opening date, `bz` the user's remark, `dpurl` the address
 * of the shop.
 */
export const CollectedShop = record({
  uid: text,
  sj: text,
  dpmc: text,
  /** "1": the seller's id is hidden. */
  mjid_yin: text,
  dpurl: text,
  bz: text,
  /** The seller's credit rating. */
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

import {
  always,
  amount,
  choices,
  digits,
  flag,
  int,
  labels,
  list,
  type Of,
  or,
  record,
  type Source,
  text,
} from '#/base/record';
import type { Paging } from '#/state/paged_list';
import { call } from '../call';
import { dataOf, pageOf, RespBase } from '../replies';
import { RespOperateProtect } from '../security/removal';
import { Dpycsz } from './seller_credit';

/** A change `nr` of the shop, and the address that it came from. */
export const ShopLog = record({ ip: text, nr: text });
export type ShopLog = Of<typeof ShopLog>;

/** The user's own shop for domains at fixed prices: its name `dpmc`, its picture and its notice `dpgg`. */
export const ShopSetInfoData = record({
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
  px: or(text, '0'),
  /** Accounts whose listings it shows as well. */
  gluid: text,
  /** By how many percent a price has to change for its followers to hear of it. */
  jgbl: text,
  /** The lowest offer that may be made, in percent of the price, and from which price on. */
  kjbl: text,
  kjzuidj: text,
  pxs: labels,
  lx: text,
  lxtxt: text,
  /** How its contract stands, and where it can be read. */
  qyzt: digits,
  qyht: text,
  dpycsz: always(Dpycsz),
  czlog: list(ShopLog),
  sj: text,
  /** What its owner may do with auctions, and their fee. */
  pmzt: digits,
  pmdj: digits,
  pmsxf: text,
});
export type ShopSetInfoData = Of<typeof ShopSetInfoData>;

export const isOpenSf = ({ pmzt }: Pick<ShopSetInfoData, 'pmzt'>): boolean => pmzt === 1;
export const isBigClient = ({ pmdj }: Pick<ShopSetInfoData, 'pmdj'>): boolean => pmdj === 2;

export const getShopSetInfo = call('user_ym/dianpu_info', { reply: dataOf(ShopSetInfoData) });

/** What of it the user can change. */
export type ReqShopInfoUpdate = Pick<
  ShopSetInfoData,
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
const hidden = (settings: Dpycsz): Source =>
  Object.fromEntries(
    Object.keys(Dpycsz.fields).flatMap((key, i) =>
      settings[key as keyof Dpycsz] ? [[`szyc[${i}]`, String(i + 1)]] : [],
    ),
  );

export const doUpdateShopInfo = call('user_ym/dianpu_edit', {
  fields: ({ dpmc, dplogo, dpgg, csjl, sfkf, ...settings }: ReqShopInfoUpdate) => ({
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

/** Takes a picture that was sent before, by its id, and answers its address. */
export const doUploadShopLogo = call('user_ym/dianpu_logo', {
  fields: (id: string) => ({ zd: 'dplogoup', id }),
  reply: ({ data }) => text(data),
});

/** `sm` says why. */
export const doCloseShop = call('user_ym/qydianpu_guan', {
  binding: true,
  mayRefuse: true,
  fields: (sm: string) => ({ sm }),
  reply: RespBase.of,
});

// --- Its contract ---

/** The real name of who signs: `hm` is empty as long as nobody has verified it. */
export const SmxxDTO = record({ lx: text, hm: text });
export type SmxxDTO = Of<typeof SmxxDTO>;

/** How to reach who signs, and the invitation code of the account's manager. */
export const SkzhxxDTO = record({ lxdz: text, kfyqm: text });
export type SkzhxxDTO = Of<typeof SkzhxxDTO>;

/** What a contract costs, `qian`, and what is known of who signs it. */
export const QydpStatusData = record({
  /** The kinds of contract. */
  qylx: choices,
  qian: text,
  yhqian_txt: text,
  /** "1" when there is a contract already, which can be upgraded. */
  dplx: text,
  /** "1" when an account at Hanlo is bound. */
  isbdhl: text,
  smxx: always(SmxxDTO),
  skzhxx: always(SkzhxxDTO),
  /** Credit that could pay for it. */
  jiekuan: amount,
});
export type QydpStatusData = Of<typeof QydpStatusData>;

export const getShopSignStatus = call('user_main/v_qydp', { reply: dataOf(QydpStatusData) });

/** The kind of contract, an invitation code and, if there is credit, whether to use it: "1" or "0". */
export interface ShopContract {
  readonly qylx: string;
  readonly yqm: string;
  readonly isUpgrade: boolean;
  readonly jiekuan?: string;
}

/** Refused with -2 when the address on the licence couldn't be read: the user has to type it. */
export const doShopSign = call('user_main/sq_ktdp', {
  binding: true,
  fields: ({ qylx, yqm, isUpgrade, jiekuan }: ShopContract) => ({
    qylx,
    yqm,
    chkagreement: '1',
    shengji: isUpgrade ? 1 : undefined,
    jiekuan,
  }),
  reply: RespOperateProtect.of,
});

// --- Shops that the user follows ---

/** The shop of the seller `uid`, open since `sj`, with the user's remark `bz`. Its page is opened by `dpurl`. */
export const ShopCollectListData = record({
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
export type ShopCollectListData = Of<typeof ShopCollectListData>;

export const showRemark = ({ bz }: Pick<ShopCollectListData, 'bz'>): string => bz.trim() || '--';
export const showSellerCredit = ({ m_xinyong }: Pick<ShopCollectListData, 'm_xinyong'>): string =>
  m_xinyong.trim() || '--';

export const getShopCollectList = call('user_ym/ykj_scdplist', {
  fields: (paging: Paging, sou: string) => ({ ...paging, sou }),
  reply: pageOf(ShopCollectListData),
});

export const shopCollectRemarkEdit = call('ykj/dianpu_bz', {
  binding: true,
  fields: (id: string, bz: string) => ({ id, bz }),
});

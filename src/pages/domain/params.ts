import type { RespBase } from '#/api/replies';
import { MyDomainsListData } from '#/api/user/domains';
import { DomainAllListPageParams } from '#/base/filter_params';
import type { FilterType } from '#/base/filter_type';
import {
  flag,
  int,
  list,
  type Of,
  oneOf,
  optional,
  or,
  record,
  type Source,
  text,
  texts,
} from '#/base/record';

// What the pages of this module take. The records stand in addresses too; the rest never leaves the app.

// --- The account's domains ---

export const DomainDetailPageParams = record({
  ym: text,
  /** Its row in the list, to begin with. */
  data: optional(MyDomainsListData),
});

const SEARCHED = [
  'rush',
  'bidding',
  'price',
  'home',
  'myDomain',
  'myOrder',
  'myBid',
  'myBidEnd',
  'shop',
] as const;
export type SearchedList = (typeof SEARCHED)[number];
export const DomainSearchParams = record({
  /** The list that is searched. */
  type: oneOf('', ...SEARCHED),
  /** The tab or the state of that list from which the search began. */
  status: text,
  params: optional(DomainAllListPageParams),
});
export type DomainSearchParams = Of<typeof DomainSearchParams>;

export interface AdvancedFilterPageParams {
  /** The list that is filtered. */
  readonly type: FilterType;
  /** What it is filtered by now. */
  readonly filterParams?: Source | null;
  /** "1": shows what is found above this page, instead of handing back the conditions. */
  readonly isBackJump?: string;
  /** The tab of the list, for what is found. */
  readonly status?: string;
}

/** The budgets `ys` of ordered domains for auctions that run without the user. */
export const MyOrderBudgetPageParams = record({
  mode: oneOf('set', 'cancel'),
  list: list(record({ id: text, ym: text, ys: text })),
});

/** A domain that the user puts onto the list of orders. */
export const DomainReserveResParamsData = record({
  domain: text,
  channel: text,
  channelId: text,
  channelName: text,
  remark: text,
  group: text,
  groupId: text,
  budget: text,
});
export type DomainReserveResParamsData = Of<typeof DomainReserveResParamsData>;
export const DomainReserveResParams = record({ list: list(DomainReserveResParamsData) });

// --- Name servers and records ---

/** `index` is 0 for the records, 1 for the name servers. */
export const DomainDetailDnsPageParams = record({ ym: text, index: int });

/** A new record of the domain, or with `isEdit` one to be changed. */
export const DomainDetailDnsParseAddPageParams = record({
  ym: text,
  isEdit: flag,
  id: optional(text),
  host: optional(text),
  type: optional(text),
  record: optional(text),
  line: optional(text),
  mx: optional(int),
});

export const DnsAddOrEditPageParams = record({
  isEdit: flag,
  domain: optional(text),
  currentDns: optional(text),
  dnsList: optional(texts),
});

export const AnalysisTemplateEditParams = record({ id: text, name: text });

export const AnalysisTemplateRecordEditParams = record({
  id: text,
  host: text,
  type: or(text, 'A'),
  value: text,
  line: or(text, '默认'),
  mx: (value) => (value === undefined ? 5 : int(value)),
});

/** What it takes to send a batch of records again. */
export interface AnalysisSubmitRetryParams {
  /** "4" for a template. */
  readonly fs: string;
  /** What was there goes first. */
  readonly isClear: boolean;
  readonly operateType: string;
  readonly groupID: string;
  readonly ip: string;
  /** The values, one a line. */
  readonly njlz: string;
  readonly zjt: string;
  readonly jllx: string;
  readonly xllx: string;
  readonly templateId: string;
  readonly templateRecordsText: string;
  readonly submitLines: readonly string[];
}

// --- Registering and renewing ---

export const DomainBatchRegisterPageParams = record({
  domains: texts,
  /** They come from the cart. */
  isCartEnter: optional(flag),
});

export interface DomainRegisterParams {
  readonly domains: readonly string[];
  /** 1 uses coupons. */
  readonly useYhq: number;
  readonly fzid: string;
}

/** Domains to be checked before they leave, or are renewed for `nian` years. */
export const DomainOutOrRenewVerifyPageParams = record({
  isOut: flag,
  /** How they leave and for which registrar, and below why. */
  fs: optional(text),
  zcs: optional(text),
  fzid: optional(text),
  nian: optional(int),
  jk: optional(text),
  reasons: optional(texts),
  domains: texts,
});
export type DomainOutOrRenewVerifyPageParams = Of<typeof DomainOutOrRenewVerifyPageParams>;

/** What a check has found; `qr` confirms a price `qian` that was agreed on, `jk` is the registrar's interface. */
export interface DomainIntoVerifyData extends Pick<
  RespBase,
  'code' | 'msg' | 'ym' | 'qr' | 'qian' | 'yijia' | 'cz'
> {
  readonly jk: string;
}

export interface DomainRenewResultParams {
  readonly list: readonly DomainIntoVerifyData[];
  readonly params: DomainOutOrRenewVerifyPageParams;
}

// --- Moving domains ---

/** A domain that another account is to get; `id` when this is offered again. */
export const DomainPushParams = record({ ym: text, id: text });

export const DomainIntoPageParams = record({ domains: texts, isBatch: optional(flag) });
export const DomainIntoVerifyParams = record({ domains: texts, remark: text });
export interface DomainIntoResultParams {
  readonly list: readonly DomainIntoVerifyData[];
  readonly remark: string;
}

/** `index` is the way in which they leave: the tab. */
export const DomainOutPageParams = record({ index: int, domains: texts });

/** Domains that stay at the registrar `zcs`, in the account `zid` there, and are to be traded here. */
export const DomainEntryVerifyPageParams = record({ domains: texts, zcs: text, zid: text, price: text });

// --- What became of a batch ---

/** The kinds of operations whose outcome the result page shows. */
export type OperateResultType =
  | 'register'
  | 'modify'
  | 'submit'
  | 'renewal'
  | 'advance'
  | 'offer'
  | 'rollout'
  | 'interface'
  | 'registrar'
  | 'dns'
  | 'template'
  | 'note'
  | 'publish'
  | 'group'
  | 'shelves'
  | 'intoRegister'
  | 'parse'
  | 'clear'
  | 'change'
  | 'offlineBid'
  | 'bulkDomainProtect'
  | 'fixedPrice';

export interface OperateResultPageParams {
  readonly type: OperateResultType;
  /** The good ones first. */
  readonly list: readonly RespBase[];
  /** The server may have done these too: no answer came. */
  readonly unknown?: readonly RespBase[];
  readonly remark?: string;
  readonly analysisParams?: AnalysisSubmitRetryParams;
}

/** Domains that are to get the template `mbid`. */
export interface TemplateTransferParams {
  readonly domains: readonly string[];
  readonly mbid: string;
  readonly fzid: string;
}

// --- Buying ---

export interface DomainBuyBargainSubmitParams {
  readonly list: readonly DomainBuyBargainSubmitItem[];
}
/** An offer. */
export interface DomainBuyBargainSubmitItem {
  readonly id: string;
  readonly domain: string;
  readonly price: string;
  readonly remark: string;
}
export interface DomainBuyResPageParams {
  readonly list: readonly Pick<RespBase, 'code' | 'ym' | 'msg' | 'id' | 'qian' | 'ty'>[];
}

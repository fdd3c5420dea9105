import type { RespBase } from '#/api/replies';
import { MyDomainsListData } from '#/api/user/domains';
import { DomainAllListPageParams } from '#/base/filter_params';
import type { FilterType } from '#/base/filter_type';
import { flag, int, list, or, record, type Source, text, texts } from '#/base/record';

// What the pages of this module take. The records stand in addresses too; the rest never leaves the app.

// --- The account's domains ---

export interface DomainDetailPageParams {
  readonly ym: string;
  /** Its row in the list, to begin with. */
  readonly data?: MyDomainsListData | null;
}
export const DomainDetailPageParams = record<DomainDetailPageParams>({ ym: text, data: MyDomainsListData });

export interface DomainSearchParams {
  /** The list that is searched. */
  readonly type: SearchedList | '';
  /** The tab or the state of that list from which the search began. */
  readonly status: string;
  readonly params?: DomainAllListPageParams | null;
}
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
export const DomainSearchParams = record<DomainSearchParams>({
  type: (value) => SEARCHED.find((each) => each === value) ?? '',
  status: text,
  params: DomainAllListPageParams,
});

export interface AdvancedFilterPageParams {
  /** The list that is filtered. */
  readonly type: FilterType;
  /** What it is filtered by now. */
  readonly filterParams?: Source | null | undefined;
  /** "1": shows what is found above this page, instead of handing back the conditions. */
  readonly isBackJump?: string | undefined;
  /** The tab of the list, for what is found. */
  readonly status?: string | undefined;
}

/** The budgets `ys` of ordered domains for auctions that run without the user. */
export interface MyOrderBudgetPageParams {
  readonly mode: 'set' | 'cancel';
  readonly list: readonly { readonly id: string; readonly ym: string; readonly ys: string }[];
}
export const MyOrderBudgetPageParams = record<MyOrderBudgetPageParams>({
  mode: (value) => (value === 'cancel' ? value : 'set'),
  list: list(record({ id: text, ym: text, ys: text })),
});

/** A domain that the user puts onto the list of orders. */
export interface DomainReserveResParamsData {
  readonly domain: string;
  readonly channel: string;
  readonly channelId: string;
  readonly channelName: string;
  readonly remark: string;
  readonly group: string;
  readonly groupId: string;
  readonly budget: string;
}
export const DomainReserveResParamsData = record<DomainReserveResParamsData>({
  domain: text,
  channel: text,
  channelId: text,
  channelName: text,
  remark: text,
  group: text,
  groupId: text,
  budget: text,
});
export const DomainReserveResParams = record({ list: list(DomainReserveResParamsData) });

// --- Name servers and records ---

export interface DomainDetailDnsPageParams {
  readonly ym: string;
  /** 0 for the records, 1 for the name servers. */
  readonly index: number;
}
export const DomainDetailDnsPageParams = record<DomainDetailDnsPageParams>({ ym: text, index: int });

/** A new record of the domain, or with `isEdit` one to be changed. */
export interface DomainDetailDnsParseAddPageParams {
  readonly ym: string;
  readonly isEdit: boolean;
  readonly id?: string;
  readonly host?: string;
  readonly type?: string;
  readonly record?: string;
  readonly line?: string;
  readonly mx?: number;
}
export const DomainDetailDnsParseAddPageParams = record<DomainDetailDnsParseAddPageParams>({
  ym: text,
  isEdit: flag,
  id: text,
  host: text,
  type: text,
  record: text,
  line: text,
  mx: int,
});

export interface DnsAddOrEditPageParams {
  readonly isEdit: boolean;
  readonly domain?: string;
  readonly currentDns?: string;
  readonly dnsList?: readonly string[];
}
export const DnsAddOrEditPageParams = record<DnsAddOrEditPageParams>({
  isEdit: flag,
  domain: text,
  currentDns: text,
  dnsList: texts,
});

export const AnalysisTemplateEditParams = record({ id: text, name: text });

export interface AnalysisTemplateRecordEditParams {
  readonly id: string;
  readonly host: string;
  readonly type: string;
  readonly value: string;
  readonly line: string;
  readonly mx: number;
}
export const AnalysisTemplateRecordEditParams = record<AnalysisTemplateRecordEditParams>({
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

export interface DomainBatchRegisterPageParams {
  readonly domains: readonly string[];
  /** They come from the cart. */
  readonly isCartEnter?: boolean;
}
export const DomainBatchRegisterPageParams = record<DomainBatchRegisterPageParams>({
  domains: texts,
  isCartEnter: flag,
});

export interface DomainRegisterParams {
  readonly domains: readonly string[];
  /** 1 uses coupons. */
  readonly useYhq: number;
  readonly fzid: string;
}

/** Domains to be checked before they leave, or are renewed for `nian` years. */
export interface DomainOutOrRenewVerifyPageParams {
  readonly isOut: boolean;
  readonly domains: readonly string[];
  /** How they leave, for which registrar, and why. */
  readonly fs?: string;
  readonly zcs?: string;
  readonly reasons?: readonly string[];
  readonly fzid?: string;
  readonly nian?: number;
  readonly jk?: string;
}
export const DomainOutOrRenewVerifyPageParams = record<DomainOutOrRenewVerifyPageParams>({
  isOut: flag,
  fs: text,
  zcs: text,
  fzid: text,
  nian: int,
  jk: text,
  reasons: texts,
  domains: texts,
});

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

export interface DomainIntoPageParams {
  readonly domains: readonly string[];
  readonly isBatch?: boolean;
}
export const DomainIntoPageParams = record<DomainIntoPageParams>({ domains: texts, isBatch: flag });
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

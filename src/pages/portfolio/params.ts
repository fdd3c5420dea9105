import type { RespBase } from '#/api/replies';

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

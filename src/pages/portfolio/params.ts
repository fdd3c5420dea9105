import type { RespBase } from '#/api/replies';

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
}

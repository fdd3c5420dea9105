import type { ServerAnswer } from '#/api/replies';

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

export interface OperateResultParams {
  readonly type: OperateResultType;
  /** The good ones first. */
  readonly list: readonly ServerAnswer[];
  /** The server may have done these too: no answer came. */
  readonly unknown?: readonly ServerAnswer[];
  /** What the server has said to several of those at once. */
  readonly said?: readonly string[];
  readonly remark?: string;
}

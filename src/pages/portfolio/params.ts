import type { ServerAnswer } from '#/api/replies';

/** The operations whose results `OperateResultPage` can show. */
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
  /** One reply for each item. The successful items come first. */
  readonly list: readonly ServerAnswer[];
  /** The items whose request got no reply. The server may have processed them. */
  readonly unknown?: readonly ServerAnswer[];
  /** Messages of the server that apply to several items at once. */
  readonly said?: readonly string[];
}

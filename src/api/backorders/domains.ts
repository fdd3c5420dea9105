import { type Infer, int, intOr, type JsonObject, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { answerWith, pageOf } from '../replies';
import { savedSearches, searchSaver } from '../search/saved_searches';

/**
 * A domain that is deleted at the time `scsj`, which can be in the past. The user can backorder the domain until
 * somebody registers it again.
 */
export const Drop = record({
  ym: text,
  /** The length of the domain name. */
  cd: int,
  /** When the domain was first registered. */
  zcsj: text,
  scsj: text,
  /** The estimated value. */
  gj: text,
  /** 1 if the domain can be backordered. */
  zt: int,
  /** The key of this row. `getDropState` needs the key to load the current state of the domain. */
  key: text,
  jj: text,
  /** 1 if the domain is one of the user's favourites. */
  fav: int,
  /** 1 if the user has backordered the domain. */
  ydzt: int,
  /** 1 if the backorder needs no deposit. */
  free: int,
  /**
   * `id`, `msg`, `code` and `status` come from the reply to `getDropState`. `id` is the id of the domain's listing or
   * auction. `status` is -1 until this reply has come.
   */
  id: text,
  msg: text,
  code: int,
  status: intOr(-1),
  statusStr: text,
  /** The names of the domain's badges. */
  icon2: texts,
});
export type Drop = Infer<typeof Drop>;

type Standing = Pick<Drop, 'ydzt' | 'zt' | 'status'>;

/**
 * Returns -2 if the user has backordered the domain, and 0 if the domain can be backordered. Otherwise returns
 * `status`, which is -1 until the state of the domain is loaded.
 */
export const standing = ({ ydzt, zt, status }: Standing): number => (ydzt === 1 ? -2 : zt === 1 ? 0 : status);

export const getDrops = call('newcha/get_list_app', {
  fields: ({ page, limit }: Pagination, filter: JsonObject) => ({ page, psize: limit, fs: 'app', ...filter }),
  reply: pageOf(Drop),
});

export const getSavedDropSearches = savedSearches('newcha/diy_get');
export const saveDropSearch = searchSaver('newcha/diy_add');

/**
 * The reply to `getDropState`. `zt` is the current state of the domain. `withState` copies it to the `status` of the
 * row. If `code` isn't 1, `withState` copies `code` instead.
 */
export const DropState = answerWith(text, { zt: int });
export type DropState = Infer<typeof DropState>;

export const getDropState = call('newcha/cha_zc', {
  canRetry: true,
  loading: '',
  returnRefusal: true,
  fields: ({ ym, key }: Pick<Drop, 'ym' | 'key'>) => ({ ym, _: Date.now(), kvkey: key }),
  reply: DropState.parse,
});

/** Returns the row of a domain, updated with the state that `getDropState` has loaded. */
export const withState = (row: Drop, { code, zt, id, msg }: DropState): Drop => ({
  ...row,
  status: code === 1 ? zt : code,
  id,
  msg,
  code,
});

export const collectDrop = call('newcha/add_sc', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (ym: string) => ({ ym, _: Date.now() }),
});

export const uncollectDrop = call('newcha/qx_sc', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (ym: string) => ({ ym, _: Date.now() }),
});

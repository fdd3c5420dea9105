import { type Infer, int, intOr, type JsonObject, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/paged_list';
import { call } from '../call';
import { answerWith, pageOf } from '../replies';
import { savedSearches, searchSaver } from '../search/saved_searches';

/** A domain that is deleted at the time `scsj`, or was, and that the user may order before others register it. */
export const Drop = record({
  ym: text,
  /** How long the name is. */
  cd: int,
  /** When it was registered first. */
  zcsj: text,
  scsj: text,
  /** What it may be worth. */
  gj: text,
  /** 1: it can be ordered. */
  zt: int,
  /** For `getDropState`. */
  key: text,
  jj: text,
  /** 1: the user has put it by. */
  fav: int,
  /** 1: the user has ordered it. */
  ydzt: int,
  /** 1: ordering it takes no deposit. */
  free: int,
  /** What `getDropState` has told: its code and message, how the domain stands, and the listing or auction `id`. */
  id: text,
  msg: text,
  code: int,
  status: intOr(-1),
  statusStr: text,
  /** The names of its badges. */
  icon2: texts,
});
export type Drop = Infer<typeof Drop>;

type Standing = Pick<Drop, 'ydzt' | 'zt' | 'status'>;

/** -2 for a domain that the user has ordered, 0 for one that can be, -1 for one of which that isn't known; else its `status`. */
export const standing = ({ ydzt, zt, status }: Standing): number => (ydzt === 1 ? -2 : zt === 1 ? 0 : status);

/** The domains that fit the conditions of a filter. */
export const getDrops = call('newcha/get_list_app', {
  fields: ({ page, limit }: Pagination, filter: JsonObject) => ({ page, psize: limit, fs: 'app', ...filter }),
  reply: pageOf(Drop),
});

export const getSavedDropSearches = savedSearches('newcha/diy_get');
export const saveDropSearch = searchSaver('newcha/diy_add');

/** How a domain stands at this moment, as `status` of its row. */
export const DropState = answerWith(text, { zt: int });
export type DropState = Infer<typeof DropState>;

export const getDropState = call('newcha/cha_zc', {
  loading: '',
  returnRefusal: true,
  fields: ({ ym, key }: Pick<Drop, 'ym' | 'key'>) => ({ ym, _: Date.now(), kvkey: key }),
  reply: DropState.parse,
});

/** The row with what was told about its domain. */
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

import { amount, type Infer, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call } from '../call';
import { pageOf } from '../replies';

/**
 * A change of the user's points. `qian` is the number of points. It is negative if the user has spent points. `sheng`
 * is the number of points after the change.
 */
export const PointsMovement = record({
  fs: text,
  id: text,
  lx: text,
  lx_txt: text,
  qian: amount,
  sheng: text,
  sj: text,
  sm: text,
});
export type PointsMovement = Infer<typeof PointsMovement>;

export const getPointsMovements = call('user_main/jf_list', {
  fields: (paging: Pagination, { fs }: { readonly fs: string }) => ({ ...paging, fs }),
  reply: pageOf(PointsMovement),
});

/** Returns the possible reasons for a change of the points. `getPointsMovements` can filter by these reasons. */
export const getPointsKinds = call('user_main/jf_fs', {
  reply: ({ data }) => texts(data),
});

import { type Infer, record, text } from '#/base/record';
import { call } from '../call';
import { pageOf } from '../replies';

/**
 * The app recommends the domain `ym`, because the account `uid` has paid for this. `yzw` says how long the domain has
 * been recommended.
 */
export const RecommendedPlace = record({
  uid: text,
  ym: text,
  id: text,
  tsj: text,
  tqian: text,
  yzw: text,
});
export type RecommendedPlace = Infer<typeof RecommendedPlace>;

export const getRecommendedPlaces = call('user_ym/ztj_list', {
  fields: () => ({ page: 1, limit: 10 }),
  reply: pageOf(RecommendedPlace),
});

/** Pays for the recommendation of a domain. */
export const buyRecommendedPlace = call('user_ym/ztj_tj', {
  onlyCode1: true,
  idempotencyKey: ['ym'],
  fields: (ym: string) => ({ ym }),
});

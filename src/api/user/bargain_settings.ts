import { type Of, record, text } from '#/base/record';
import { call } from '../call';
import { dataOf, RespBase } from '../replies';

/**
 * Which offers the seller `uid` takes: from `kjbl` percent of the price on, where 100 means none, and for listings from
 * the price `kjzuidj` on. What reaches `kjzdty` is agreed to by itself.
 */
export const KanjiaInfoData = record({ uid: text, kjbl: text, kjzuidj: text, kjzdty: text });
export type KanjiaInfoData = Of<typeof KanjiaInfoData>;

export const getKanjiaInfo = call('user_ym/my_kj_info', { reply: dataOf(KanjiaInfoData) });

/** Takes only what has changed. */
export const doKanjiaSet = call('user_ym/dianpu_xgset', {
  fields: ({ kjzdty, kjzuidj, kjbl }: Partial<Omit<KanjiaInfoData, 'uid'>>) => ({ kjzdty, kjzuidj, kjbl }),
  reply: RespBase.of,
});

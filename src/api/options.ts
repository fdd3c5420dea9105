import type { Source } from '#/base/record';
import { type Call, call } from './call';
import { RespVDataMap } from './option_tables';
import { dataOf } from './replies';

const options = dataOf(RespVDataMap);

/** Option tables and settings, each asked for by a field of its own, such as `mb` "1". */
export const getVDataMap = call('user_ym/v_data', { fields: (asked: Source) => asked, reply: options });

/** One of the tables, with all that the server wants to be asked for it. */
export const optionsOf = <Name extends keyof RespVDataMap>(
  name: Name,
  asked: Source,
): Call<[], RespVDataMap[Name]> =>
  call('user_ym/v_data', { fields: () => asked, reply: (json) => options(json)[name] });

export const getFenzuDomainLs = optionsOf('fenzu', { fz: '1' });
export const getFenzu2DomainLs = optionsOf('fenzu2', { fz: '1', fz2: '1' });
export const getZjk = optionsOf('zjk', { fz: '1', ios: '1', nian: '1', zjk: '2' });

/** The groups with what holds for listings at fixed prices. */
export const getUpdateTimeFenzuDomainLs = () => getVDataMap({ fz: '1', qydp: '1' });

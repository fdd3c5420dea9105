import { choices, decimal, flag, labels, type Of, or, record, type Source, text } from '#/base/record';
import { type Call, call } from '../call';
import { dataOf } from '../replies';

/** A rate in percent. */
const percent =
  (usual: number) =>
  (value: unknown): number =>
    /\d/.test(text(value)) ? decimal(value) : usual;

/**
 * The option tables and settings of "user_ym/v_data" and "user_rk/v_data". A request asks for some of them by fields of
 * its own; the others are empty.
 */
export const RespVDataMap = record({
  /** States of domains brought in from other accounts, and their registrars. */
  zt: labels,
  zcs: choices,
  /** Groups of domains, by what the request asks for them. */
  fenzu: labels,
  fenzu2: labels,
  ymfz: labels,
  /** Registrar interfaces. */
  zjk: labels,
  /** Registrant templates. */
  mb: labels,
  /** Sets of name servers or, asked with "2", what can be done to many records. */
  dns: labels,
  /** States of renewals, of transfers out and in, of entrusted purchases, and of listings that the user follows. */
  xfzt: labels,
  zczt: labels,
  zrzt: labels,
  wtzt: labels,
  ykjzt: labels,
  /** Registrars of transfers out. */
  zczcs: labels,
  /** By what part of the price a buyer pays more: 0.15 is 15 %. */
  fudu: decimal,
  /** How many changes of listings are still free today, to be shown if `gxfb_ists` says so. */
  mfsycs: or(text, '0'),
  gxfb_ists: flag,
  /** The fees of a push that is paid by balance, by Alipay, and the further one for a Hanlo account. */
  ye_pushbl: percent(13),
  zfb_pushbl: percent(5),
  push_hl_ewbt: percent(8),
});
export type RespVDataMap = Of<typeof RespVDataMap>;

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

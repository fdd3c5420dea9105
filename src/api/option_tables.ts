import { choices, choicesByLabel, decimal, flag, type Infer, record, text, withDefault } from '#/base/record';

/** A rate in percent. */
const percent =
  (usual: number) =>
  (value: unknown): number =>
    /\d/.test(text(value)) ? decimal(value) : usual;

/**
 * The option tables and settings of "user_ym/v_data" and "user_rk/v_data". A request asks for some of them by fields of
 * its own; the others are empty.
 */
export const OptionTables = record({
  /** States of domains brought in from other accounts, and their registrars. */
  zt: choicesByLabel,
  zcs: choices,
  /** Groups of domains, by what the request asks for them. */
  fenzu: choicesByLabel,
  fenzu2: choicesByLabel,
  ymfz: choicesByLabel,
  /** Registrar interfaces. */
  zjk: choicesByLabel,
  /** Registrant templates. */
  mb: choicesByLabel,
  /** Sets of name servers or, asked with "2", what can be done to many records. */
  dns: choicesByLabel,
  /** States of renewals, of transfers out and in, of entrusted purchases, and of listings that the user follows. */
  xfzt: choicesByLabel,
  zczt: choicesByLabel,
  zrzt: choicesByLabel,
  wtzt: choicesByLabel,
  ykjzt: choicesByLabel,
  /** Registrars of transfers out. */
  zczcs: choicesByLabel,
  /** By what part of the price a buyer pays more: 0.15 is 15 %. */
  fudu: decimal,
  /** How many changes of listings are still free today, to be shown if `gxfb_ists` says so. */
  mfsycs: withDefault(text, '0'),
  gxfb_ists: flag,
  /** The fees of a push that is paid by balance, by Alipay, and the further one for a Hanlo account. */
  ye_pushbl: percent(13),
  zfb_pushbl: percent(5),
  push_hl_ewbt: percent(8),
});
export type OptionTables = Infer<typeof OptionTables>;

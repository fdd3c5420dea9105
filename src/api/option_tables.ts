import { choices, choicesByLabel, decimal, flag, type Infer, record, text, withDefault } from '#/base/record';

/** Reads a rate in percent. `usual` is the default if the server sends no number. */
const percent =
  (usual: number) =>
  (value: unknown): number =>
    /\d/.test(text(value)) ? decimal(value) : usual;

/**
 * The option tables and settings that "user_ym/v_data" and "user_rk/v_data" return. The fields of the request select
 * the tables. Tables that aren't selected are empty.
 */
export const OptionTables = record({
  /** The states (`zt`) and registrars (`zcs`) of domains that are traded here, but stay at another registrar. */
  zt: choicesByLabel,
  zcs: choices,
  /** Groups of domains. Which of these fields is filled depends on the fields of the request. */
  fenzu: choicesByLabel,
  fenzu2: choicesByLabel,
  ymfz: choicesByLabel,
  /** The registry interfaces. */
  zjk: choicesByLabel,
  /** The registrant templates. */
  mb: choicesByLabel,
  /**
   * Sets of name servers. If the request contains `dns: '2'`, the table contains something else: the operations that
   * change the DNS records of many domains.
   */
  dns: choicesByLabel,
  /** States of renewals, transfers out, transfers in, entrusted purchases, and followed listings. */
  xfzt: choicesByLabel,
  zczt: choicesByLabel,
  zrzt: choicesByLabel,
  wtzt: choicesByLabel,
  ykjzt: choicesByLabel,
  /** The registrars in the list of transfers out. */
  zczcs: choicesByLabel,
  /** The fee that a buyer pays in addition to the price, as a fraction of the price: 0.15 is 15 %. */
  fudu: decimal,
  /** How many listings the user can still update today without paying points. Only shown if `gxfb_ists` is set. */
  mfsycs: withDefault(text, '0'),
  gxfb_ists: flag,
  /**
   * The fees of a push in percent: `ye_pushbl` if the sender gets the money on the balance, `zfb_pushbl` if the sender
   * gets the money by Alipay. `push_hl_ewbt` is the highest extra subsidy for users who settle through Hanlo.
   */
  ye_pushbl: percent(13),
  zfb_pushbl: percent(5),
  push_hl_ewbt: percent(8),
});
export type OptionTables = Infer<typeof OptionTables>;

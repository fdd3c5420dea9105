import { int, type Of, record, text, texts } from '#/base/record';
import { RespBase } from '../replies';

/** What a fingerprint has to prove, and for which operation. */
export const AppYz = record({ token: text, cz: text });

/** How the account is protected against changes, or what the server wants before it lifts that protection. */
export const RespOperateProtect = record({
  ...RespBase.fields,
  /** A text, or as JSON the list of ways or of inputs, which `list` reads. */
  data: text,
  wt: text,
  token: text,
  sj: text,
  wt_list: texts,
  /** The ways to lift it; "appyz" is the fingerprint. */
  aqfs: texts,
  yl: int,
  jcqx: int,
  /** What a fingerprint on this device will prove. */
  kvkey: text,
  /** An order for the payment app, when `data` has none. */
  alipay: text,
  zt: text,
  wsxx: text,
  appyz: AppYz,
});
export type RespOperateProtect = Of<typeof RespOperateProtect>;

/** The account's profile is complete. */
export const isWsxx = ({ wsxx }: Pick<RespOperateProtect, 'wsxx'>): boolean => wsxx === '1';

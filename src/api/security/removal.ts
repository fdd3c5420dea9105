import { type Infer, int, list, record, text, texts } from '#/base/record';
import { ServerAnswer } from '../replies';

/** The server's request for a fingerprint: `token` is the challenge, `cz` the operation. */
export const FingerprintDemand = record({ token: text, cz: text });

/** The state of the account protection, or what the server requires to lift it. */
export const ProtectionAnswer = record({
  ...ServerAnswer.fields,
  /** A text, or a list as JSON. The list contains the ways to lift the protection, or the inputs of a form. */
  data: text,
  wt: text,
  token: text,
  sj: text,
  wt_list: texts,
  /** The ways to lift the protection. "appyz" is the fingerprint. */
  aqfs: texts,
  yl: int,
  jcqx: int,
  /** The key that this device stores to lift the protection by fingerprint. */
  kvkey: text,
  /** The payment order for Alipay, if `data` doesn't contain the order. */
  alipay: text,
  zt: text,
  wsxx: text,
  appyz: FingerprintDemand,
});
export type ProtectionAnswer = Infer<typeof ProtectionAnswer>;

/** Whether the account's profile is complete. */
export const isProfileComplete = ({ wsxx }: Pick<ProtectionAnswer, 'wsxx'>): boolean => wsxx === '1';

/** An extra link or button beside an input: it opens a page, runs a request, sends a code or shows a picture. */
export const RemovalAid = record({ type: text, name: text, url: text });
export type RemovalAid = Infer<typeof RemovalAid>;

/**
 * A row of the form that lifts the protection. It shows the text `val`, or has an input with the field name `input`.
 */
export const RemovalField = record({ name: text, val: text, input: text, url: RemovalAid });
export type RemovalField = Infer<typeof RemovalField>;

/**
 * Returns the form with which the user lifts the protection. The server sends this form when it refuses a request
 * because of the protection. If the returned form is empty, the caller has to load it with `getProtection`.
 */
export const removalForm = ({ data }: Pick<ProtectionAnswer, 'data'>): readonly RemovalField[] =>
  list(RemovalField)(data);

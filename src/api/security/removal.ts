import { type Infer, int, list, record, text, texts } from '#/base/record';
import { ServerAnswer } from '../replies';

/** What a fingerprint has to prove, and for which operation. */
export const FingerprintDemand = record({ token: text, cz: text });

/** How the account is protected against changes, or what the server wants before it lifts that protection. */
export const ProtectionAnswer = record({
  ...ServerAnswer.fields,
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
  appyz: FingerprintDemand,
});
export type ProtectionAnswer = Infer<typeof ProtectionAnswer>;

/** The account's profile is complete. */
export const isProfileComplete = ({ wsxx }: Pick<ProtectionAnswer, 'wsxx'>): boolean => wsxx === '1';

/** What a row offers beside its input: a way to a page, a request, a code or a picture. */
export const RemovalAid = record({ type: text, name: text, url: text });
export type RemovalAid = Infer<typeof RemovalAid>;

/** A row of the form that lifts the protection. It shows `val`, or asks for what the server takes as `input`. */
export const RemovalField = record({ name: text, val: text, input: text, url: RemovalAid });
export type RemovalField = Infer<typeof RemovalField>;

/** The form that comes with the server's demand; it may have to be fetched. */
export const removalForm = ({ data }: Pick<ProtectionAnswer, 'data'>): readonly RemovalField[] =>
  list(RemovalField)(data);

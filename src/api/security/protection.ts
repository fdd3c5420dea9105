import { type Infer, int, type JsonObject, record, text, texts } from '#/base/record';
import type { Reply } from '#/network/request';
import { apiPathOf } from '#/network/transport';
import { call } from '../call';
import { ServerAnswer } from '../replies';
import { ProtectionAnswer } from './removal';

// The account protection blocks risky operations until the user has proved their identity.

/** Throws if the account protection is on. */
export const checkNotProtected = call('main/if_mmbh', {
  canRetry: true,
  loading: '',
  fields: () => ({ r: '1', _: Date.now() }),
  reply: ProtectionAnswer.parse,
});

/**
 * Returns code 2 if the protection isn't set up. While the protection is on, the reply is a refusal that says how to
 * lift it.
 */
export const getProtection = call('user_baohu/mmbh', {
  quiet: true,
  returnRefusal: true,
  fields: ({ isEdit }: { readonly isEdit?: boolean } = {}) => ({ edit: isEdit ? '1' : undefined }),
  reply: ProtectionAnswer.parse,
});

/** `unSet`: the protection was never set up. `unlock`: the protection is off. `lock`: the protection is on. */
export type ProtectionState = 'unSet' | 'unlock' | 'lock';

export function protectionState({ code }: Pick<ProtectionAnswer, 'code'>): ProtectionState {
  if (code === 2 || code === 0) return 'unSet';
  return code > 0 ? 'unlock' : 'lock';
}

/**
 * A way to lift the protection. `lx` is "mb" for the security question, "sj" for the phone, "lb" for an authenticator.
 */
export const ProtectionWay = record({
  lx: text,
  mc: text,
  /** The id of this way to lift the protection. `setProtectionWays` needs it. */
  cs: text,
  /**
   * "1" if the user has set up this way to lift the protection. `title` then contains details, for example the phone
   * number.
   */
  bdzt: text,
  title: text,
  /** "1" if the user has selected this way to lift the protection. */
  zt: text,
});
export type ProtectionWay = Infer<typeof ProtectionWay>;

export const isBound = ({ bdzt }: Pick<ProtectionWay, 'bdzt'>): boolean => bdzt === '1';
export const isChecked = ({ zt }: Pick<ProtectionWay, 'zt'>): boolean => zt === '1';

export const openProtection = call('user_baohu/open_baohu', {
  idempotencyKey: 'repeatable',
  reply: ServerAnswer.parse,
});

/** `fs` "1" changes the ways to lift the protection, "2" sets them up for the first time. */
export const setProtectionWays = call('user_baohu/set_baohu', {
  idempotencyKey: 'repeatable',
  fields: (fs: string, ways: readonly string[]) => ({ fs, aqfs: ways.join(',') }),
  reply: ServerAnswer.parse,
});

/** The questions that the user can choose from (`wt_list`). */
export const SecurityQuestion = record({ code: int, wt_list: texts, ismbda: int, msg: text });

export const getSecurityQuestions = call('user_main/get_mbwt', {
  loading: '',
  reply: SecurityQuestion.parse,
});

export const setSecurityQuestion = call('user_main/sz_mbwtda', {
  idempotencyKey: 'repeatable',
  fields: (question: string, answer: string, { isOwn }: { readonly isOwn: boolean }) => ({
    mmbhwt: isOwn ? 'qt' : question,
    mmbhwt2: isOwn ? question : '',
    mmbhda: answer,
  }),
  reply: ServerAnswer.parse,
});

/** Lifts the protection. Takes the values of all inputs in the form that the server has sent. */
export const answerRemoval = call('user_baohu/close_baohu', {
  idempotencyKey: 'repeatable',
  fields: (answers: JsonObject) => answers,
  reply: ServerAnswer.parse,
});

/**
 * Sends the request of a button beside an input, such as a button that sends an SMS code. The `address` comes from the
 * server. Throws if the address isn't on the API server.
 */
export async function requestRemovalAid(address: string, fields: JsonObject = {}): Promise<Reply> {
  const path = apiPathOf(address);
  if (path === undefined) throw new Error(`Not a path of the server: ${address}`);
  return call(path, { onlyCode1: true, fields: () => fields })();
}

/** Tells a waiting support ticket that the protection has been lifted. */
export const reportRemoval = call('user_main/yz_jcbh');

// --- Lift the protection by fingerprint ---

/** Checks whether a fingerprint can lift the protection. `setFingerprintRemoval` needs the `cz` of the reply. */
export const getFingerprintRemoval = call('user_appyz/issz_appyz', {
  fields: () => ({ cz: '解除保护' }),
  reply: ServerAnswer.parse,
});

export const setFingerprintRemoval = call('user_appyz/sz_apprz', {
  idempotencyKey: 'repeatable',
  fields: (cz: string, isOn: boolean) => ({ lx: '1', cz, zt: isOn ? '1' : '0' }),
  reply: ProtectionAnswer.parse,
});

/** `token` is computed from the server's `FingerprintDemand` and the key on this device. */
export const removeByFingerprint = call('user_appyz/apprz_jiebh', {
  idempotencyKey: 'repeatable',
  fields: (cz: string, token: string) => ({ lx: '1', cz, token }),
  reply: ServerAnswer.parse,
});

import { type Infer, int, type JsonObject, record, text, texts } from '#/base/record';
import type { Reply } from '#/network/request';
import { apiPathOf } from '#/network/transport';
import { call } from '../call';
import { ServerAnswer } from '../replies';
import { ProtectionAnswer } from './removal';

// The protection locks what would cost the user dearly in a stranger's hands, until its owner has answered for it.

/** Fails while the account is protected against changes. */
export const checkNotProtected = call('main/if_mmbh', {
  fields: () => ({ r: '1', _: Date.now() }),
  reply: ProtectionAnswer.parse,
});

/** Code 2 says that nothing is set up yet. While the protection is on, the refusal says how to lift it. */
export const getProtection = call('user_baohu/mmbh', {
  quiet: true,
  returnRefusal: true,
  fields: ({ isEdit }: { readonly isEdit?: boolean } = {}) => ({ edit: isEdit ? '1' : undefined }),
  reply: ProtectionAnswer.parse,
});

/** Nothing is set up, it is off, or on. */
export type ProtectionState = 'unSet' | 'unlock' | 'lock';

export function protectionState({ code }: Pick<ProtectionAnswer, 'code'>): ProtectionState {
  if (code === 2 || code === 0) return 'unSet';
  return code > 0 ? 'unlock' : 'lock';
}

/** A way to lift it: `lx` is "mb" for the security question, "sj" for the phone, "lb" for an authenticator. */
export const ProtectionWay = record({
  lx: text,
  mc: text,
  /** Its name for the server. */
  cs: text,
  /** "1" once it is set up; `title` then says with what. */
  bdzt: text,
  title: text,
  /** "1" while it is in force. */
  zt: text,
});
export type ProtectionWay = Infer<typeof ProtectionWay>;

export const isBound = ({ bdzt }: Pick<ProtectionWay, 'bdzt'>): boolean => bdzt === '1';
export const isChecked = ({ zt }: Pick<ProtectionWay, 'zt'>): boolean => zt === '1';

export const openProtection = call('user_baohu/open_baohu', {
  idempotencyKey: 'repeatable',
  reply: ServerAnswer.parse,
});

/** `fs` is "1" to change the ways to lift it, "2" to set them up. */
export const setProtectionWays = call('user_baohu/set_baohu', {
  idempotencyKey: 'repeatable',
  fields: (fs: string, ways: readonly string[]) => ({ fs, aqfs: ways.join(',') }),
  reply: ServerAnswer.parse,
});

/** The questions that the user can choose from. */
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

/** Takes an answer for each input that the server has asked for. */
export const answerRemoval = call('user_baohu/close_baohu', {
  idempotencyKey: 'repeatable',
  fields: (answers: JsonObject) => answers,
  reply: ServerAnswer.parse,
});

/** Does what an input offers beside it, such as sending a code: the server names the path itself. */
export async function requestRemovalAid(address: string, fields: JsonObject = {}): Promise<Reply> {
  const path = apiPathOf(address);
  if (path === undefined) throw new Error(`Not a path of the server: ${address}`);
  return call(path, { onlyCode1: true, fields: () => fields })();
}

/** Lets a support ticket that waits for it know that the protection is lifted. */
export const reportRemoval = call('user_main/yz_jcbh');

// --- By fingerprint ---

/** Whether a fingerprint may lift it, and the name `cz` of that operation. */
export const getFingerprintRemoval = call('user_appyz/issz_appyz', {
  fields: () => ({ cz: '解除保护' }),
  reply: ServerAnswer.parse,
});

export const setFingerprintRemoval = call('user_appyz/sz_apprz', {
  idempotencyKey: 'repeatable',
  fields: (cz: string, isOn: boolean) => ({ lx: '1', cz, zt: isOn ? '1' : '0' }),
  reply: ProtectionAnswer.parse,
});

/** `token` is made from the demand and the key on this device. */
export const removeByFingerprint = call('user_appyz/apprz_jiebh', {
  idempotencyKey: 'repeatable',
  fields: (cz: string, token: string) => ({ lx: '1', cz, token }),
  reply: ServerAnswer.parse,
});

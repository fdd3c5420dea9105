import { int, type Of, record, type Source, text, texts } from '#/base/record';
import type { Reply } from '#/network/request';
import { ownPath } from '#/network/wire';
import { call } from '../call';
import { RespBase } from '../replies';
import { RespOperateProtect } from './removal';

// The protection locks what would cost the user dearly in a stranger's hands, until its owner has answered for it.

/** Fails while the account is protected against changes. */
export const getOperateProtect = call('main/if_mmbh', {
  fields: () => ({ r: '1', _: Date.now() }),
  reply: RespOperateProtect.of,
});

/** Code 2 says that nothing is set up yet. While the protection is on, the refusal says how to lift it. */
export const getOProtectStatus = call('user_baohu/mmbh', {
  quiet: true,
  mayRefuse: true,
  fields: ({ isEdit }: { readonly isEdit?: boolean } = {}) => ({ edit: isEdit ? '1' : undefined }),
  reply: RespOperateProtect.of,
});

/** Nothing is set up, it is off, or on. */
export type OperateStatusEnum = 'unSet' | 'unlock' | 'lock';

export function operateStatus({ code }: Pick<RespOperateProtect, 'code'>): OperateStatusEnum {
  if (code === 2 || code === 0) return 'unSet';
  return code > 0 ? 'unlock' : 'lock';
}

/** A way to lift it: `lx` is "mb" for the security question, "sj" for the phone, "lb" for an authenticator. */
export const OperateChose = record({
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
export type OperateChose = Of<typeof OperateChose>;

export const isBind = ({ bdzt }: Pick<OperateChose, 'bdzt'>): boolean => bdzt === '1';
export const isChecked = ({ zt }: Pick<OperateChose, 'zt'>): boolean => zt === '1';

export const doOpenOperateProtect = call('user_baohu/open_baohu', { reply: RespBase.of });

/** `fs` is "1" to change the ways to lift it, "2" to set them up. */
export const doSetOProtect = call('user_baohu/set_baohu', {
  fields: (fs: string, ways: readonly string[]) => ({ fs, aqfs: ways.join(',') }),
  reply: RespBase.of,
});

/** The questions that the user can choose from. */
export const RespSecurityQuestionModel = record({ code: int, wt_list: texts, ismbda: int, msg: text });
export type RespSecurityQuestionModel = Of<typeof RespSecurityQuestionModel>;

export const securityQuestions = call('user_main/get_mbwt', {
  loading: '',
  reply: RespSecurityQuestionModel.of,
});

export const doSetOProtectMB = call('user_main/sz_mbwtda', {
  fields: (question: string, answer: string, { isOwn }: { readonly isOwn: boolean }) => ({
    mmbhwt: isOwn ? 'qt' : question,
    mmbhwt2: isOwn ? question : '',
    mmbhda: answer,
  }),
  reply: RespBase.of,
});

/** Takes an answer for each input that the server has asked for. */
export const doRemoveOProtect = call('user_baohu/close_baohu', {
  fields: (answers: Source) => answers,
  reply: RespBase.of,
});

/** Does what an input offers beside it, such as sending a code: the server names the path itself. */
export async function getDataByPath(address: string, fields: Source = {}): Promise<Reply> {
  const path = ownPath(address);
  if (path === undefined) throw new Error(`Not a path of the server: ${address}`);
  return call(path, { fields: () => fields })();
}

/** Lets a support ticket that waits for it know that the protection is lifted. */
export const doVerifyRemoveProtect = call('user_main/yz_jcbh');

// --- By fingerprint ---

/** Whether a fingerprint may lift it, and the name `cz` of that operation. */
export const getFingerProtectStatus = call('user_appyz/issz_appyz', {
  fields: () => ({ cz: '解除保护' }),
  reply: RespBase.of,
});

export const doFingerProtectToggle = call('user_appyz/sz_apprz', {
  fields: (cz: string, isOn: boolean) => ({ lx: '1', cz, zt: isOn ? '1' : '0' }),
  reply: RespOperateProtect.of,
});

/** `token` is made from the demand and the key on this device. */
export const doRemoveFingerProtect = call('user_appyz/apprz_jiebh', {
  fields: (cz: string, token: string) => ({ lx: '1', cz, token }),
  reply: RespBase.of,
});

import { digits, int, type Of, record, text, texts } from '#/base/record';
import { call } from '../call';
import { dataOf } from '../replies';

// The registrant of a template must have an e-mail address that has proved to be theirs.

/** The account's own address, and all that are verified. */
export const MbEmailYzData = record({ email: text, rzyx: texts });
export type MbEmailYzData = Of<typeof MbEmailYzData>;

export const getMbEmailYz = call('user_ym/cha_rzemail', {
  fields: () => ({ rz: '1' }),
  reply: dataOf(MbEmailYzData),
});

/** With the state `zt` 1 the address needs no further proof. */
export const RespMbSendEmail = record({ code: int, msg: text, zt: digits });

export const sendMbEmailYz = call('user_ym/mb_emailyz', {
  fields: (email: string) => ({ email }),
  reply: RespMbSendEmail.of,
});

export const doDelMbYzEmail = call('user_ym/del_rzemail', { fields: (email: string) => ({ email }) });

import { type Of, record, text } from '#/base/record';
import { ClientEvent } from '#/base/topics';
import type { Reply } from '#/network/request';
import { call } from '../call';

/** A new account: its e-mail address `re_yx`, the password twice, and how else its owner can be reached. */
export const RegisterReqModel = record({
  /** Of the solved captcha. */
  token: text,
  /** "on" when the agreements are accepted, else "off". */
  zctongyi: text,
  re_yx: text,
  re_mm: text,
  re_mm2: text,
  re_qq: text,
  re_sj: text,
  /** Telegram, and WhatsApp: asked by Sorvi alone. */
  tghm: text,
  whatsapp: text,
});
export type RegisterReqModel = Of<typeof RegisterReqModel>;

const signUp = call('user_zh/p_reg', {
  personal: true,
  binding: true,
  fields: (form: Partial<RegisterReqModel>) => ({ ...RegisterReqModel.of(form), sjyx: 1 }),
});

/** Opens an account, and lets the sign-in page know. */
export async function register(form: Partial<RegisterReqModel>): Promise<Reply> {
  const reply = await signUp(form);
  if (reply.code === 1) ClientEvent.send(form.re_yx ?? '');
  return reply;
}

/** Step "1" has a code `re_zhyzm` sent to the address `re_yx`; step "2" takes it with the new password. */
export const PasswordReqModel = record({
  re_yx: text,
  re_zhyzm: text,
  /** What the picture shows. */
  re_yzm: text,
  re_mm: text,
  re_mm2: text,
  step: text,
});
export type PasswordReqModel = Of<typeof PasswordReqModel>;

export const getPass = call('user_zh/p_getpass', {
  personal: true,
  loading: '',
  fields: (form: Partial<PasswordReqModel>) => PasswordReqModel.of(form),
});

/** Sends a code by SMS, or with "200" by Telegram. */
export const sendSms = call('user_zh/getyzm', {
  personal: true,
  loading: '',
  fields: (shouji: string, fsfs?: string) => ({ shouji, fsfs: fsfs || undefined }),
});

export const sendLoginEmailCode = call('user_zh/get_yxdlzc_yzm', {
  personal: true,
  fields: (email: string) => ({ email, fsfs: '1' }),
});

export const updatePassword = call('user_main/gaipass', {
  binding: true,
  fields: (old: string, password: string, repeated: string) => ({
    re_y_mm: old,
    re_mm: password,
    re_mm2: repeated,
  }),
});

/** What an account opened by phone still lacks: an address with the code sent to it, and a password. */
export const ReqPrefectInfo = record({ email: text, code: text, pass: text, repass: text, re_yzm: text });
export type ReqPrefectInfo = Of<typeof ReqPrefectInfo>;

export const doPrefectInfo = call('user_main/setemail', {
  binding: true,
  fields: (form: ReqPrefectInfo) => ReqPrefectInfo.of(form),
});

export const sendEmailByPrefect = call('user_main/setemail_yzm', {
  fields: (email: string) => ({ email }),
});

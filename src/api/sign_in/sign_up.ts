import { type Infer, record, text } from '#/base/record';
import { signedUp } from '#/base/topics';
import type { Reply } from '#/network/request';
import { call } from '../call';

/** The data of a new account: email address `re_yx`, the password twice, and contact data. */
export const SignUpForm = record({
  /** The token of the solved captcha. */
  token: text,
  /** "on" if the user accepts the agreements, otherwise "off". */
  zctongyi: text,
  re_yx: text,
  re_mm: text,
  re_mm2: text,
  re_qq: text,
  re_sj: text,
  /** The user's Telegram and WhatsApp numbers. Only Sorvi asks for them. */
  tghm: text,
  whatsapp: text,
});
export type SignUpForm = Infer<typeof SignUpForm>;

const signUp = call('user_zh/p_reg', {
  needsConsent: true,
  idempotencyKey: 'repeatable',
  fields: (form: Partial<SignUpForm>) => ({ ...SignUpForm.parse(form), sjyx: 1 }),
});

/** Creates an account, and publishes its email address for the sign-in page. */
export async function registerAccount(form: Partial<SignUpForm>): Promise<Reply> {
  const reply = await signUp(form);
  if (reply.code === 1) signedUp.publish(form.re_yx ?? '');
  return reply;
}

/** Step "1" sends the code `re_zhyzm` to the address `re_yx`. Step "2" takes this code and the new password. */
export const PasswordResetForm = record({
  re_yx: text,
  re_zhyzm: text,
  /** The characters of the picture captcha. */
  re_yzm: text,
  re_mm: text,
  re_mm2: text,
  step: text,
});
export type PasswordResetForm = Infer<typeof PasswordResetForm>;

export const resetPassword = call('user_zh/p_getpass', {
  idempotencyKey: 'repeatable',
  needsConsent: true,
  loading: '',
  fields: (form: Partial<PasswordResetForm>) => PasswordResetForm.parse(form),
});

/** Sends a code by SMS. If `fsfs` is "200", sends it by Telegram. */
export const sendSmsCode = call('user_zh/getyzm', {
  needsConsent: true,
  loading: '',
  fields: (shouji: string, fsfs?: string) => ({ shouji, fsfs: fsfs || undefined }),
});

export const sendSignInEmailCode = call('user_zh/get_yxdlzc_yzm', {
  needsConsent: true,
  fields: (email: string) => ({ email, fsfs: '1' }),
});

export const changePassword = call('user_main/gaipass', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  fields: (old: string, password: string, repeated: string) => ({
    re_y_mm: old,
    re_mm: password,
    re_mm2: repeated,
  }),
});

/**
 * Completes an account that was created with a phone number: adds an email address, the code that was sent there, and a
 * password.
 */
export const ProfileForm = record({ email: text, code: text, pass: text, repass: text, re_yzm: text });
export type ProfileForm = Infer<typeof ProfileForm>;

export const saveProfile = call('user_main/setemail', {
  idempotencyKey: 'repeatable',
  fields: (form: ProfileForm) => ProfileForm.parse(form),
});

export const sendProfileEmailCode = call('user_main/setemail_yzm', {
  fields: (email: string) => ({ email }),
});

import { type Infer, record, text } from '#/base/record';
import { signedUp } from '#/base/topics';
import type { Reply } from '#/network/request';
import { call } from '../call';

/** A new account: its e-mail address `re_yx`, the password twice, and how else its owner can be reached. */
export const SignUpForm = record({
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
export type SignUpForm = Infer<typeof SignUpForm>;

const signUp = call('user_zh/p_reg', {
  needsConsent: true,
  idempotencyKey: 'repeatable',
  fields: (form: Partial<SignUpForm>) => ({ ...SignUpForm.parse(form), sjyx: 1 }),
});

/** Opens an account, and lets the sign-in page know. */
export async function registerAccount(form: Partial<SignUpForm>): Promise<Reply> {
  const reply = await signUp(form);
  if (reply.code === 1) signedUp.publish(form.re_yx ?? '');
  return reply;
}

/** Step "1" has a code `re_zhyzm` sent to the address `re_yx`; step "2" takes it with the new password. */
export const PasswordResetForm = record({
  re_yx: text,
  re_zhyzm: text,
  /** What the picture shows. */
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

/** Sends a code by SMS, or with "200" by Telegram. */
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

/** What an account opened by phone still lacks: an address with the code sent to it, and a password. */
export const ProfileForm = record({ email: text, code: text, pass: text, repass: text, re_yzm: text });
export type ProfileForm = Infer<typeof ProfileForm>;

export const saveProfile = call('user_main/setemail', {
  idempotencyKey: 'repeatable',
  fields: (form: ProfileForm) => ProfileForm.parse(form),
});

export const sendProfileEmailCode = call('user_main/setemail_yzm', {
  fields: (email: string) => ({ email }),
});

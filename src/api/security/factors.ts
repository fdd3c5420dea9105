import { digits, type Infer, int, list, record, text } from '#/base/record';
import { call } from '../call';
import { CertifiedPhone } from '../certification/phone';
import { answerWith, dataOf } from '../replies';
import { FINGERPRINT } from '../sign_in/fingerprint';

/**
 * A sign-in method that is bound to the account. `pt` is its type. For an account at another service, such as WeChat,
 * the picture and the nickname come from this service.
 */
export const SignInBinding = record({ id: text, pt: text, head_img: text, nickname: text });
export type SignInBinding = Infer<typeof SignInBinding>;

/** The security settings of the account. Flags are 1 if they are set. */
export const SecurityFactors = record({
  email: text,
  emailok: int,
  rz: int,
  sj: text,
  sjdl: int,
  mmbh: int,
  wxrz: int,
  sf: list(SignInBinding),
  /** 1 if each sign-in needs a second factor. */
  dlyz: int,
  mfabd: int,
  ismbda: int,
  sqdlbd: int,
  /** 1 if each sign-in needs a code of the authenticator. */
  mfayz: int,
});
export type SecurityFactors = Infer<typeof SecurityFactors>;

/**
 * Returns the fingerprint that is bound to the account. This fingerprint may belong to another device. `unbindKey`
 * needs its `id`.
 */
export const fingerprintBinding = ({ sf }: Pick<SecurityFactors, 'sf'>): SignInBinding | undefined => {
  const bound = sf.find(({ pt }) => pt === FINGERPRINT);
  return bound && digits(bound.id) >= 1 ? bound : undefined;
};

export const getSecurityFactors = call('user_main/u_zhbd', { reply: answerWith(SecurityFactors).parse });

/** Creates a call that switches a security setting on or off. */
const securitySwitch = (path: string) =>
  call(path, {
    onlyCode1: true,
    idempotencyKey: 'repeatable',
    fields: (isOn: boolean) => ({ fs: isOn ? '1' : '0' }),
  });

export const setSignInCheck = securitySwitch('user_zh/jia_dlyz');
export const setAuthenticatorSignIn = securitySwitch('user_zh/jia_mfadlyz');

// --- Authenticator ---

/**
 * The data to set up an authenticator: `secret`, also as a QR code at `url`. The server can send a verification code to
 * the phone `sjhm` if `sjhmif` is "1", and to the address `email` if `emailif` is "1".
 */
export const AuthenticatorSetup = record({
  token: text,
  secret: text,
  url: text,
  sjhmif: text,
  sjhm: text,
  emailif: text,
  email: text,
});
export type AuthenticatorSetup = Infer<typeof AuthenticatorSetup>;

/** `isbd` is 1 if an authenticator is already bound. */
export const AuthenticatorSetupAnswer = answerWith(AuthenticatorSetup, { count: int, isbd: int });

export const getAuthenticatorSetup = call('user_main/get_mfa', { reply: AuthenticatorSetupAnswer.parse });

export const bindAuthenticator = call('user_main/bd_mfa', {
  idempotencyKey: 'repeatable',
  fields: (isbd: number, token: string, codes: { readonly sms: string; readonly authenticator: string }) => ({
    fs: String(isbd),
    yztoken: token,
    sjyzm: codes.sms,
    yzm: codes.authenticator,
  }),
});

export const sendAuthenticatorCode = call('user_main/mfa_send_sms', {
  fields: (token: string) => ({ fs: '1', yztoken: token }),
});

// --- National identity app ---

export const submitNationalIdentity = call('user_main/tj_gjsfrz', {
  idempotencyKey: 'repeatable',
  loading: '',
  fields: ({ yymc, ywxlh, sfpz, rzsj }: Readonly<Record<'yymc' | 'ywxlh' | 'sfpz' | 'rzsj', string>>) => ({
    yymc,
    ywxlh,
    sfpz,
    rzsj,
  }),
  reply: CertifiedPhone.parse,
});

// --- WeChat ---

/** A QR code with the picture `img_url`. `getWechatScan` needs the `token` of the QR code. */
export const WechatCode = record({ img_url: text, type: text, url: text, token: text });

export const getWechatCode = call('user_wxrz/renzhengwx_ewm', { reply: dataOf(WechatCode) });

/**
 * Returns code -1 until the user has scanned the QR code, and code 1 after the scan. Code -9 means that the QR code has
 * expired.
 */
export const getWechatScan = call('user_wxrz/wxrz_issm', {
  quiet: true,
  returnRefusal: true,
  fields: (token: string) => ({ token }),
});

export const bindWechat = call('user_wxrz/renzhengqt_ok', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  fields: (code: string, { isChange }: { readonly isChange: boolean }) => ({
    lx: 'weixin',
    code,
    fs: isChange ? '1' : '',
  }),
});

export const unbindWechat = call('user_wxrz/renzhengqt_quxiao', {
  idempotencyKey: 'repeatable',
  fields: () => ({ lx: 'weixin', sm: '用户取消' }),
});

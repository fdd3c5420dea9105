import { digits, type Infer, int, list, record, text } from '#/base/record';
import { call } from '../call';
import { CertifiedPhone } from '../certification/phone';
import { answerWith, dataOf } from '../replies';
import { FINGERPRINT } from '../sign_in/fingerprint';

/** A means to sign in that is bound to the account: its kind `pt`, and who the user is there. */
export const SignInBinding = record({ id: text, pt: text, head_img: text, nickname: text });
export type SignInBinding = Infer<typeof SignInBinding>;

/** What is bound to the account and switched on: 1 is yes. */
export const SecurityFactors = record({
  email: text,
  emailok: int,
  rz: int,
  sj: text,
  sjdl: int,
  mmbh: int,
  wxrz: int,
  sf: list(SignInBinding),
  /** Confirmation of each sign-in. */
  dlyz: int,
  mfabd: int,
  ismbda: int,
  sqdlbd: int,
  /** The code of an authenticator at each sign-in. */
  mfayz: int,
});
export type SecurityFactors = Infer<typeof SecurityFactors>;

/** The account's fingerprint binding, whose `id` ends it; the key may be on another device. */
export const fingerprintBinding = ({ sf }: Pick<SecurityFactors, 'sf'>): SignInBinding | undefined => {
  const bound = sf.find(({ pt }) => pt === FINGERPRINT);
  return bound && digits(bound.id) >= 1 ? bound : undefined;
};

export const getSecurityFactors = call('user_main/u_zhbd', { reply: answerWith(SecurityFactors).parse });

/** A switch of the security centre. */
const securitySwitch = (path: string) =>
  call(path, {
    onlyCode1: true,
    idempotencyKey: 'repeatable',
    fields: (isOn: boolean) => ({ fs: isOn ? '1' : '0' }),
  });

export const setSignInCheck = securitySwitch('user_zh/jia_dlyz');
export const setAuthenticatorSignIn = securitySwitch('user_zh/jia_mfadlyz');

// --- Authenticator ---

/** How to set up an authenticator: its `secret`, also as picture `url`; and where a code can be sent. */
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

/** `isbd` is 1 when one is bound already. */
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

// --- National network identity ---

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

/** The picture `img_url` of a QR code, which `token` stands for. */
export const WechatCode = record({ img_url: text, type: text, url: text, token: text });

export const getWechatCode = call('user_wxrz/renzhengwx_ewm', { reply: dataOf(WechatCode) });

/** Code 1 once the user has scanned it, -1 before, and -9 when it has expired. */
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

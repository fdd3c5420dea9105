import { type Infer, record, text } from '#/base/record';
import { call } from '../call';
import { answerWith } from '../replies';

// --- Face verification ---

/**
 * A face verification. The external service identifies it by `certifyid`. `endFaceCheck` sends back `cz` and `time`.
 */
export const FaceCheck = record({
  RequestId: text,
  VerifyToken: text,
  bizid: text,
  cz: text,
  time: text,
  certifyid: text,
});
export type FaceCheck = Infer<typeof FaceCheck>;

/**
 * `cz` is the operation that the user wants to perform. `metainfo` is the device data from the face-verification
 * service.
 */
export const beginFaceCheck = call('user_srrz/verify_token', {
  loading: '',
  fields: (cz: string, metainfo: string) => ({ cz, metainfo }),
  reply: answerWith(FaceCheck).parse,
});

export const endFaceCheck = call('user_srrz/verify_result', {
  fields: ({ cz, time }: Pick<FaceCheck, 'cz' | 'time'>) => ({ cz, time }),
});

// --- Verification for a support ticket. `id` is the id of the ticket ---

/**
 * Returns the data for a verification that the ticket requires. `check` is the name of the verification, such as
 * "验证手机".
 * `data` of the reply depends on `check`. It is the initial text of the input, a link to open, or an Alipay account
 * `zfbzh` with the `url` for a QR code.
 */
export const getIdentityCheck = call('user_main/get_yzxx', {
  canRetry: true,
  loading: '',
  fields: (id: string, check: string) => ({ id, czlx: check, ym: check }),
});

const ofTicket = (id: string) => ({ id });

export const sendPhoneCode = call('user_main/yzsj_fasms', { onlyCode1: true, fields: ofTicket });
export const sendEmailCode = call('user_main/yzyx_fasms', { onlyCode1: true, fields: ofTicket });
export const sendNewEmailCode = call('user_main/xgyx_fasms', {
  onlyCode1: true,
  fields: (id: string, yx: string) => ({ id, yx }),
});

const withCode = (id: string, code: string) => ({ id, code });

export const verifyPhone = call('user_main/yz_sjhm', { fields: withCode });
export const verifyEmail = call('user_main/yz_email', { fields: withCode });
export const verifyNewEmail = call('user_main/xgyz_email', {
  idempotencyKey: 'repeatable',
  fields: (id: string, yx: string, code: string) => ({ id, yx, code }),
});

/** `mmbhda` is the answer to the security question. */
export const verifySecurityAnswer = call('user_main/yz_mibao', {
  fields: (id: string, mmbhda: string) => ({ id, mmbhda }),
});

/** Takes the name `xm` and the number `sfzhm` of the identity document. */
export const verifyRealName = call('user_main/yz_shiming', {
  fields: (id: string, xm: string, sfzhm: string) => ({ id, xm, sfzhm }),
});

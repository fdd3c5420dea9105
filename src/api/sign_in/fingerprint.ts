import { type Infer, int, record, text } from '#/base/record';
import { call } from '../call';
import { answerWith } from '../replies';
import { SignInAnswer } from './sign_in';

/** The server's code for sign-in by fingerprint, the only biometric method that the app uses. */
export const FINGERPRINT = 'zhiwen';

/** The data that the key has to sign. Valid for `expires_in` seconds. */
export const Challenge = record({ challenge_id: text, payload_to_sign: text, expires_in: int });

export const getChallenge = call('user_zh/swsb_challenge', {
  loading: '',
  needsConsent: true,
  signed: 'biometric',
  fields: (credential_id: string) => ({ pt: FINGERPRINT, credential_id }),
  reply: answerWith(Challenge).parse,
});

export const signInByKey = call('user_zh/p_login', {
  needsConsent: true,
  signed: 'biometric',
  loading: '',
  fields: ({
    credential_id,
    challenge_id,
    signature,
    uid,
  }: {
    readonly credential_id: string;
    readonly challenge_id: string;
    readonly signature: string;
    readonly uid?: string;
  }) => ({ fs: 'sf', bs: FINGERPRINT, credential_id, challenge_id, signature, uid }),
  reply: SignInAnswer.parse,
});

/** The data that a new fingerprint key has to sign before the server binds the key to the account. */
export const KeyBinding = record({
  pt: text,
  credential_id: text,
  bind_challenge_id: text,
  payload_to_sign: text,
  expires_in: int,
  rebind: int,
  bind_id: int,
});
export type KeyBinding = Infer<typeof KeyBinding>;

interface Device {
  readonly name: string;
  readonly appVersion: string;
}

export const prepareKey = call('user_zh/swsb_prepare_bind', {
  loading: '',
  signed: 'biometric',
  fields: (device: Device) => ({
    pt: FINGERPRINT,
    device_name: device.name || undefined,
    app_version: device.appVersion || undefined,
  }),
  reply: answerWith(KeyBinding).parse,
});

/** The reply after a fingerprint key was bound or removed. `zt` is the new state of the key. */
export const BoundKey = record({ pt: text, zt: int });

export const bindKey = call('user_zh/swsb_bind', {
  idempotencyKey: 'repeatable',
  signed: 'biometric',
  fields: (
    { credential_id, bind_challenge_id }: KeyBinding,
    key: { readonly publicKey: string; readonly signature: string },
    device: Device & { readonly id: string },
  ) => ({
    pt: FINGERPRINT,
    credential_id,
    public_key: key.publicKey,
    algorithm: 'ECDSA_P256_SHA256_V1',
    bind_challenge_id,
    signature: key.signature,
    device_name: device.name || undefined,
    device_hash: device.id || undefined,
    app_version: device.appVersion || undefined,
  }),
  reply: answerWith(BoundKey).parse,
});

/** Removes a fingerprint from the account. `id` comes from `getSecurityFactors`. */
export const unbindKey = call('user_zh/sf_jiebang', {
  idempotencyKey: 'repeatable',
  signed: true,
  fields: (id: string) => ({ id }),
  reply: answerWith(BoundKey).parse,
});

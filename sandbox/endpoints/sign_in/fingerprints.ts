/*
 * Lets a device bind a fingerprint key to an account and later sign in with it. Both ways start
 * with a challenge: a random text kept in `world.challenges`, which the device signs and returns
 * with the challenge's id. Binding checks the signature with the key from the form before storing
 * that key in `account.fingerprints`. `signedByFinger` checks a sign-in with the stored key
 * instead.
 */
import { randomUUID, verify } from 'node:crypto';
import { done, type Form, refused } from '../../reply';
import type { Account, World } from '../../world';
import type { Endpoint, OpenEndpoint } from '../index';

/**
 * `expires_in` passes this on in seconds, while `until` needs milliseconds: 120 becomes 120000.
 */
const SECONDS = 120;

/** Creates a text that the device has to sign with its fingerprint key. */
const challenge = (world: World, credential: string) => {
  const id = randomUUID();
  const text = `${credential}.${id}`;
  world.challenges.set(id, { text, credential, until: Date.now() + SECONDS * 1000 });
  return { id, payload_to_sign: text, expires_in: SECONDS };
};

/** Whether the device has signed the text of this challenge with this key. Each challenge can be used once. */
function answers(world: World, id = '', credential = '', signature = '', publicKey: string): boolean {
  const asked = world.challenges.get(id);
  // Deleted before the checks, so a failed or late answer uses the challenge up too.
  world.challenges.delete(id);
  // An unknown id ends here as well, because `undefined` never equals the credential, which is a
  // string.
  if (asked?.credential !== credential || asked.until < Date.now()) return false;
  try {
    return verify('sha256', Buffer.from(asked.text), publicKey, Buffer.from(signature, 'base64'));
  } catch {
    return false; // `publicKey` isn't a valid key
  }
}

export function signedByFinger(world: World, { fingerprints }: Account, form: Form): boolean {
  const { credential_id = '', challenge_id, signature } = form;
  const key = fingerprints.get(credential_id)?.publicKey;
  // An account without this credential doesn't reach `answers`. When one form is tried on several
  // accounts, such an account therefore leaves the challenge intact.
  return key !== undefined && answers(world, challenge_id, credential_id, signature, key);
}

export const openEndpoints: Readonly<Record<string, OpenEndpoint>> = {
  'user_zh/swsb_challenge': (world, { credential_id = '' }) => {
    const known = [...world.accounts.values()].some(({ fingerprints }) => fingerprints.has(credential_id));
    if (!known) return refused('该设备的生物认证已失效', -222);
    const { id, ...asked } = challenge(world, credential_id);
    return { ...done, data: { challenge_id: id, ...asked } };
  },
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_zh/swsb_prepare_bind': (world, { pt }) => {
    const credential_id = randomUUID();
    // Ties the challenge to the new credential id, so `swsb_bind` has to send this same id.
    const { id, ...asked } = challenge(world, credential_id);
    return { ...done, data: { pt, credential_id, bind_challenge_id: id, ...asked, rebind: 0, bind_id: 0 } };
  },

  'user_zh/swsb_bind': (world, form, { account }) => {
    const { pt, credential_id = '', bind_challenge_id, signature, public_key = '', device_name = '' } = form;
    if (!answers(world, bind_challenge_id, credential_id, signature, public_key))
      return refused('签名验证失败');
    account.fingerprints.set(credential_id, {
      id: world.newId(),
      device: device_name,
      publicKey: public_key,
    });
    return { ...done, msg: '绑定成功', data: { pt, zt: 1 } };
  },

  'user_zh/sf_jiebang': (_, { id }, { account }) => {
    // `id` is the number given at binding, but the map is keyed by credential id, so the entry is
    // searched by its value.
    const bound = [...account.fingerprints].find(([, fingerprint]) => String(fingerprint.id) === id);
    if (!bound) return refused('未绑定');
    account.fingerprints.delete(bound[0]);
    return { ...done, msg: '解绑成功', data: { pt: 'zhiwen', zt: 0 } };
  },
};

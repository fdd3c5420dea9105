import { createPrivateKey, generateKeyPairSync, sign } from 'node:crypto';
import type { NodeHost } from '../src/platform/browser_calls';
import type { Vault } from './vault';

/**
 * Signing keys, like those in the keystore of a phone. These calls don't ask for a fingerprint: the caller must do that
 * first.
 */
export const keys = (
  vault: Vault,
): Pick<NodeHost, 'biometrics' | 'createKey' | 'signWithKey' | 'deleteKey'> => ({
  biometrics: async () => ({ screenLock: true, available: true, kinds: ['fingerprint'], reason: '' }),
  createKey: async ({ alias }) => {
    if (vault.read(alias)) return { fault: 'keyAlreadyExists' };
    const { publicKey, privateKey } = generateKeyPairSync('ec', {
      namedCurve: 'P-256',
      publicKeyEncoding: { type: 'spki', format: 'pem' },
      privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
    });
    vault.write(alias, privateKey);
    return { value: publicKey };
  },
  signWithKey: async ({ alias, payload }) => {
    const key = vault.read(alias);
    if (!key) return { fault: 'keyNotFound' };
    return { value: sign('sha256', Buffer.from(payload), createPrivateKey(key)).toString('base64') };
  },
  deleteKey: async ({ alias }) => {
    vault.write(alias, null);
    return {};
  },
});

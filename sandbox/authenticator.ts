import { createHmac } from 'node:crypto';
import { CODE } from './world';

/** The Base32 secret that all accounts get for their authenticator. */
export const AUTHENTICATOR_SECRET = 'JBSWY3DPEHPK3PXPJBSWY3DPEHPK3PXP';
/** The bytes of the secret. */
const KEY = Buffer.from('48656c6c6f21deadbeef'.repeat(2), 'hex');
const PERIOD_MS = 30_000;

/** Returns the code that an authenticator with this secret shows at the given time. The algorithm is RFC 6238. */
export function authenticatorCode(at = Date.now()): string {
  const counter = Buffer.alloc(8);
  counter.writeBigUInt64BE(BigInt(Math.floor(at / PERIOD_MS)));
  const mac = createHmac('sha1', KEY).update(counter).digest();
  const value = mac.readUInt32BE(mac.at(-1)! & 0xf) & 0x7fffffff;
  return String(value % 1_000_000).padStart(6, '0');
}

/**
 * Whether a code of the authenticator is accepted. The previous and the next code are accepted too, because clocks
 * differ. For users without an authenticator, the sandbox also accepts a fixed code.
 */
export const isAuthenticatorCode = (code: string | undefined): boolean =>
  code === CODE || [-1, 0, 1].some((step) => code === authenticatorCode(Date.now() + step * PERIOD_MS));

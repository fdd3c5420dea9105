import { toBase64 } from './base64';

/**
 * Returns the reply with which the host proves to a page that it knows the page's key. The reply doesn't contain the
 * key. It is valid for only one port: otherwise, a program at another port could get it from the host, and pass it on.
 */
export async function proveKey(key: string, port: number, challenge: string): Promise<string> {
  const bytes = (text: string) => new TextEncoder().encode(text);
  const algorithm = { name: 'HMAC', hash: 'SHA-256' };
  const secret = await crypto.subtle.importKey('raw', bytes(key), algorithm, false, ['sign']);
  const proof = await crypto.subtle.sign('HMAC', secret, bytes(`${port} ${challenge}`));
  return toBase64(new Uint8Array(proof));
}

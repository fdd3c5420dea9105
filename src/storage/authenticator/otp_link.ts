import { log } from '#/base/log';

/** The content of the QR code that a website shows for an authenticator. */
export interface OtpAuthLink {
  /** "totp", "hotp" or "steam", in upper or lower case. */
  readonly type: string;
  /** The name of the account, often with the website before it: "website:account". */
  readonly label: string;
  readonly secret: string;
  readonly issuer: string | null;
  readonly params: URLSearchParams;
  /** The text as it was scanned. */
  readonly link: string;
}

const LINK = /^otpauth:\/\/(totp|hotp|steam)(?:\/([^?]*))?\?(.*)$/is;

/**
 * Reads the content of a QR code. Returns undefined if it isn't a link for an authenticator, or if the secret is
 * missing.
 */
export function parseOtpLink(link: string): OtpAuthLink | undefined {
  const [, type, label = '', query] = LINK.exec(decoded(link).replaceAll('#', '-')) ?? [];
  const params = new URLSearchParams(query);
  const secret = params.get('secret');
  return type && secret ? { type, label, secret, issuer: params.get('issuer'), params, link } : undefined;
}

/** Decodes the whole link first, because some websites encode all of it. */
function decoded(link: string): string {
  try {
    return decodeURIComponent(link);
  } catch {
    log('[OTP Parser] 解析失败'); // the error isn't logged: its message could contain the secret
    return '';
  }
}

import { log } from '#/base/log';

/** What the code says that a site shows to be scanned. */
export interface OtpAuthLink {
  /** "totp", "hotp" or "steam", in any case. */
  readonly type: string;
  /** Names the account, often behind its site: "site:account". */
  readonly label: string;
  readonly secret: string;
  readonly issuer: string | null;
  readonly params: URLSearchParams;
  /** The text as it was scanned. */
  readonly link: string;
}

const LINK = /^otpauth:\/\/(totp|hotp|steam)(?:\/([^?]*))?\?(.*)$/is;

/** Nothing for a text that is no such link, or has no secret. */
export function parseOtpLink(link: string): OtpAuthLink | undefined {
  const [, type, label = '', query] = LINK.exec(decoded(link).replaceAll('#', '-')) ?? [];
  const params = new URLSearchParams(query);
  const secret = params.get('secret');
  return type && secret ? { type, label, secret, issuer: params.get('issuer'), params, link } : undefined;
}

/** Some sites encode the whole link, so it is decoded before it is read. */
function decoded(link: string): string {
  try {
    return decodeURIComponent(link);
  } catch {
    log('[OTP Parser] 解析失败'); // the error would tell the secret
    return '';
  }
}

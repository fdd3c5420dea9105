import { ALGORITHMS, type AuthenticatorAccount, type AuthType } from './account';
import type { OtpAuthLink } from './otp_link';

const MAX_NAME = 30;
const MAX_INFO = 50;

/** Creates the account from a scanned link. */
export function accountFromLink({
  type,
  label,
  secret,
  issuer,
  params,
  link,
}: OtpAuthLink): AuthenticatorAccount {
  const authType = type.toUpperCase() as AuthType;
  const account = accountIn(label, issuer);
  const site = issuer || siteIn(label);
  const algorithm = params.get('algorithm')?.toUpperCase();
  return {
    id: null,
    secret,
    name: firstOf(account ?? site, MAX_NAME),
    info: account === undefined || account === site ? null : firstOf(account, MAX_INFO),
    authType,
    link,
    issuer,
    period: whole(params.get('period')),
    digits: whole(params.get('digits')),
    hotpCounter: whole(params.get('counter')) ?? (authType === 'HOTP' ? 1 : null),
    algorithm: ALGORITHMS.find((name) => name === algorithm) ?? null,
    isDeleted: false,
    updatedAt: Date.now(),
    source: 'Link',
    backupSyncStatus: 'NOT_SYNCED',
  };
}

/** Creates the account from the name and the secret that the user has typed. */
export const accountFromForm = (name: string, secret: string): AuthenticatorAccount => ({
  id: null,
  secret,
  name: name.trim(),
  info: '',
  authType: 'TOTP',
  link: '',
  issuer: '',
  period: 30,
  digits: 6,
  hotpCounter: 1,
  algorithm: 'SHA1',
  isDeleted: false,
  updatedAt: Date.now(),
  source: 'Manual',
  backupSyncStatus: 'NOT_SYNCED',
});

/**
 * Splits a label of the form "website:account". A label without a colon, or with several colons, is returned as one
 * part.
 */
function splitLabel(label: string): readonly [first: string, second?: string] {
  const [first, second, ...more] = label.split(':');
  return second === undefined || more.length > 0
    ? [label.replaceAll(' ', '')]
    : [first!.replaceAll(' ', ''), second.trim()];
}

function accountIn(label: string, issuer: string | null): string | undefined {
  const [first, second] = splitLabel(label);
  return second || (first && first !== issuer ? first : undefined);
}

function siteIn(label: string): string {
  const [first] = splitLabel(label);
  return first.includes('@') ? '' : first; // a text with "@" is the name of an account, not of a website
}

const firstOf = (text: string, count: number): string => [...text].slice(0, count).join('');

const whole = (text: string | null): number | null =>
  text && /^[+-]?\d{1,15}$/.test(text) ? Number(text) : null;

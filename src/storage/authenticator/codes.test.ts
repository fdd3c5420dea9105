/*
 * Checks the one-time codes, the Base32 test and the reading of scanned links against fixed
 * expected values. The code tests build an account from the form defaults, override single fields
 * and pass an explicit time to `generateCodes`. The link tests send a text through `parseOtpLink`
 * and then `accountFromLink`, as `addFromLink` does, but without the database.
 */
import { expect, test } from 'vitest';
import type { AuthenticatorAccount } from './account';
import { generateCodes, isValidSecret } from './codes';
import { accountFromForm, accountFromLink } from './new_account';
import { parseOtpLink } from './otp_link';

/**
 * The secrets of the test vectors in the RFCs: "12345678901234567890", repeated up to the length that the hash needs.
 */
const SECRETS = {
  SHA1: 'GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQ',
  SHA256: 'GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQGEZA',
  SHA512:
    'GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQGEZDGNA=',
} as const;

/**
 * The defaults are TOTP, SHA1, 6 digits and 30 seconds. `own` is spread last, so a test names only
 * the fields that matter to it.
 */
const service = (own: Partial<AuthenticatorAccount> = {}): AuthenticatorAccount => ({
  ...accountFromForm('a', SECRETS.SHA1),
  ...own,
});
/**
 * Takes seconds, as the RFC tables do, while `generateCodes` expects milliseconds. The explicit
 * time keeps the device's clock and its stored offset out of the result.
 */
const codeAt = (seconds: number, own?: Partial<AuthenticatorAccount>) =>
  generateCodes(service(own), seconds * 1000).current;

test('generateCodes() creates the HOTP codes of RFC 4226', () => {
  // The time is irrelevant for HOTP. Counter 0 must stay 0: only null is replaced by 1.
  const codes = Array.from({ length: 10 }, (_, hotpCounter) => codeAt(0, { authType: 'HOTP', hotpCounter }));
  expect(codes.join(' ')).toBe('755224 287082 359152 969429 338314 254676 287922 162583 399871 520489');
});

test.each([
  [59, '94287082', '46119246', '90693936'],
  [1111111109, '07081804', '68084774', '25091201'],
  [1111111111, '14050471', '67062674', '99943326'],
  [1234567890, '89005924', '91819424', '93441116'],
  [2000000000, '69279037', '90698825', '38618901'],
  [20000000000, '65353130', '77737706', '47863826'],
])('generateCodes() creates the TOTP codes of RFC 6238 at %i seconds', (seconds, ...codes) => {
  // The order of the hashes must match the columns of the table. At 59 seconds the counter is
  // floor(59 / 30) = 1.
  const made = (['SHA1', 'SHA256', 'SHA512'] as const).map((algorithm) =>
    codeAt(seconds, { algorithm, secret: SECRETS[algorithm], digits: 8 }),
  );
  expect(made).toEqual(codes);
});

test('generateCodes() writes Steam codes in letters', () => {
  // The number behind this code is 689005924, which the table above shows as 89005924. Its
  // remainders by 26, lowest first, are 22, 13, 13, 19 and 25: V, H, H, Q, Y.
  expect(codeAt(1234567890, { authType: 'STEAM' })).toBe('VHHQY');
});

test('generateCodes() returns how long the code is valid, and the next code', () => {
  const at = (now: number) => generateCodes(service(), now);
  // At 500 ms, 29.5 seconds are left: floor(29.5) + 1 = 30. At exactly 0 the result is 30 + 1 =
  // 31.
  expect([0, 500, 29_001].map((now) => at(now).timer)).toEqual([31, 30, 1]);
  expect(at(29_001).progress).toBe(1 / 30);
  expect(at(29_999).next).toBe(at(30_000).current);
});

test('isValidSecret() accepts only correct Base32', () => {
  // An empty text decodes to zero bytes, not to undefined, so it passes. Ten letters hold 50 bits:
  // six bytes, and the last two bits are dropped.
  expect(['', 'JBSWY3DPEB', 'JBSWY3DPEBLW64TMMQ======'].every(isValidSecret)).toBe(true);
  expect(['jbswy3dp', 'JBSW Y3DP', 'JBSW-Y3DP', 'JBSWY3D1'].some(isValidSecret)).toBe(false);
  expect(generateCodes(service({ secret: 'no good' }))).toMatchObject({ name: 'a', current: '', next: '' });
});

// `info` is null when the account text equals the website text. "a:b: c" serves as both, while
// "a@x" can't be a website because of the "@", so it is kept in `info`.
test.each<[string, string, Partial<AuthenticatorAccount>]>([
  [
    'an authenticator link can contain both a website and an account name',
    'otpauth://totp/ACME:ann@x.example?secret=GEZDGNBV&issuer=ACME&algorithm=sha256&digits=8&period=60',
    {
      name: 'ann@x.example',
      info: 'ann@x.example',
      issuer: 'ACME',
      algorithm: 'SHA256',
      digits: 8,
      period: 60,
    },
  ],
  [
    'if an authenticator link contains a website but no account name, the account gets the name of the website',
    'otpauth://totp/ACME?secret=GEZDGNBV&issuer=ACME',
    { name: 'ACME', info: null },
  ],
  [
    'an authenticator link can contain an account name without a website',
    'otpauth://totp/a@x?secret=GEZDGNBV',
    { name: 'a@x', info: 'a@x', issuer: null },
  ],
  [
    'the label "website:account" is split at the colon, but a label with several colons is used as the account name',
    'otpauth://totp/a:b: c?secret=GEZDGNBV',
    { name: 'a:b:c', info: null },
  ],
  [
    'the label in an authenticator link can be percent-encoded',
    'otpauth://totp/%E7%BD%91%E7%AB%99%3A%20%E5%B0%8F%20%E6%98%8E?secret=GEZDGNBV&issuer=My+site',
    { name: '小 明', info: '小 明', issuer: 'My site' },
  ],
  [
    'accountFromLink() cuts an account name that is too long',
    `otpauth://totp/x:${'很'.repeat(60)}?secret=GEZDGNBV`,
    { name: '很'.repeat(30), info: '很'.repeat(50) },
  ],
  [
    'an authenticator link can be written in capital letters',
    'OTPAUTH://HOTP/a?secret=GEZDGNBV',
    { authType: 'HOTP', hotpCounter: 1 },
  ],
  [
    'accountFromLink() reads the counter for the next one-time code from an authenticator link',
    'otpauth://hotp/a?secret=GEZDGNBV&counter=7',
    { hotpCounter: 7 },
  ],
  [
    'accountFromLink() ignores an invalid counter, an invalid algorithm and an invalid number of digits',
    `otpauth://steam/a#1?secret=GEZDGNBV&digits=six&algorithm=MD5&counter=${'9'.repeat(400)}`,
    { name: 'a-1', authType: 'STEAM', digits: null, algorithm: null, hotpCounter: null },
  ],
])('accountFromLink(): %s', (_, link, own) => {
  // Only the listed fields are compared, because `updatedAt` changes with each run. `link` must
  // keep the scanned text unchanged, even in capitals.
  expect(accountFromLink(parseOtpLink(link)!)).toMatchObject({ ...own, link, source: 'Link' });
});

// `addFromLink` answers 400 for these. The empty secret has to be refused here, since
// `isValidSecret` accepts it.
test.each([
  'https://x.example/?secret=GEZDGNBV',
  'otpauth://other/a?secret=GEZDGNBV',
  'otpauth://totp/a?issuer=x',
  'otpauth://totp/a?secret=',
  'otpauth://totp/100%?secret=GEZDGNBV',
  '',
])('parseOtpLink() returns undefined for "%s"', (text) => expect(parseOtpLink(text)).toBeUndefined());

/*
 * Runs the value rule of each DNS record type against lists of valid and invalid values, then
 * times the same rules on very long input.
 */
import { expect, test } from 'vitest';
import { recordType, type RecordTypeName } from './record_types';

/**
 * The longest label that a host name may have: the pattern allows one first character, up to 61
 * inner ones and one last one. `${LABEL}.cn` therefore passes, and one more letter fails.
 */
const LABEL = 'a'.repeat(63);

test.each<[RecordTypeName, readonly string[], readonly string[]]>([
  ['A', ['10.0.0.1', '255.255.255.255', '10.0.0.01'], ['256.1.1.1', '1.2.3', '1.2.3.4.5', '1.2.3.4\n']],
  [
    'CNAME',
    ['a_b.cn', '_a.b-c.cn.', '中文（a）.网络', 'ホテル.müller.com', `${LABEL}.cn`],
    ['a', '-a.cn', 'a_.cn', 'a.c1', 'mxbiz1.qq。com', `${LABEL}a.cn`],
  ],
  ['MX', ['_a.cn', 'mx1.a.cn'], ['a_b.cn', 'http://a.cn']],
  ['TXT', ['v=spf1 "a" | \\ ~all', 'a\tb'], ['中文', '｜', 'a\u3000b', 'a\u200Bb']],
  ['URL', ['https://a.cn/?x=｜&region=cn', 'see http://a.cn here'], ['a.cn', 'ftp://a.cn']],
  [
    'AAAA',
    ['::', '::1', '2001:db8::10', '1:2:3:4:5:6:7:8', '::ffff:1.2.3.4', ' fe80::1%eth0 '],
    ['1::2::3', '1:2:3', '12345::', '::1.2.3.256', '::1.2.3.04', '1.2.3.4', '::1]/[', 'fe80::1%'],
  ],
  ['SRV', ['5 10 5060 sip.a.cn'], ['5 10 sip.a.cn', '5 10 5060 sip.a.cn.']],
  ['MF', ['http://a.cn/x.y', 'https://a.b.cn', 'me+x@a.cn'], ['http://a.cn/?q=1', 'a.cn', 'me@a']],
])('takes(): a record of the type %s accepts valid values and refuses invalid values', (type, good, bad) => {
  // The filter keeps the order, so one comparison finds both a refused valid value and an accepted
  // invalid one.
  const taken = [...good, ...bad].filter((value) => recordType(type).takes(value));
  expect(taken).toEqual(good);
});

test('takes() stays fast with very long values, because it runs after each typed character', () => {
  const start = performance.now();
  // The "?" at the end makes a pattern such as the one for MF fail only after the whole path, when
  // backtracking could get slow.
  for (const value of [`http://example.com/${'a'.repeat(5000)}?`, `${'a-'.repeat(2500)}?`, 'a.'.repeat(2500)])
    for (const type of ['A', 'CNAME', 'MX', 'TXT', 'URL', 'AAAA', 'SRV', 'MF'] as const)
      recordType(type).takes(value);
  expect(performance.now() - start).toBeLessThan(500);
});

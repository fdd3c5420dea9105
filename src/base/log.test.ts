import { expect, test, vi } from 'vitest';
import { log, masked, maskedRequest } from './log';

test.each([
  [
    'fields',
    { re_mm: 'x1', 'glmm[0]': 'x1', lb_yzm: 'x1', rzsj: 'x1', ym: 'a.example' },
    { re_mm: '***', 'glmm[0]': '***', lb_yzm: '***', rzsj: '***', ym: 'a.example' },
  ],
  [
    'at any depth',
    { data: [{ kvapptoken: 'x1', kvkey: 'x1', sfzhm2: 'x1', xm: 'x1', code: 1 }] },
    { data: [{ kvapptoken: '***', kvkey: '***', sfzhm2: '***', xm: '***', code: 1 }] },
  ],
  [
    'headers',
    [
      ['Set-Cookie', 'session=x1'],
      ['Date', 'today'],
    ],
    [
      ['Set-Cookie', '***'],
      ['Date', 'today'],
    ],
  ],
  ['an address', 'open: https://a.example/?token=x1&ym=b', 'open: https://a.example/?token=***&ym=b'],
  ['JSON', '{"re_yzm":"x,\\"1","ym":"b"}', '{"re_yzm":***,"ym":"b"}'],
  [
    'JSON in JSON',
    String.raw`{"data":"{\"xxtoken\":\"x,1\",\"n\":1}"}`,
    String.raw`{"data":"{\"xxtoken\":***,\"n\":1}"}`,
  ],
  [
    'lines to transfer',
    'a.example|x1\nb.com.example | x1, x2|"x3"\nc.中国｜x1\nd.example',
    'a.example|***\nb.com.example |***\nc.中国｜***\nd.example',
  ],
  ['a wallet', { qbdz: 'x1', bz: 'USDT' }, { qbdz: '***', bz: 'USDT' }],
  [
    'what a parser complains about',
    `Unexpected token 'x', ..."lue":"x1"x"... is not valid JSON`,
    `Unexpected token 'x', ...***... is not valid JSON`,
  ],
  ['plain words', 'keyboard: 3, summary: 4', 'keyboard: 3, summary: 4'],
])('hides the secrets of %s', (_, value, expected) => {
  expect(masked(value)).toEqual(expected);
});

test('a link that is made to be searched for long holds nobody up', () => {
  const start = performance.now();
  for (const part of ['"', 'token', '.a', '.a ']) masked(part.repeat(100_000));
  expect(performance.now() - start).toBeLessThan(5000);
});

test('a code is secret on its way out only', () => {
  expect(maskedRequest({ code: '1234' })).toEqual({ code: '***' });
  expect(masked({ code: -1 })).toEqual({ code: -1 });
});

test('a message that cannot be read stops nobody', () => {
  const written = vi.spyOn(console, 'error').mockReturnValue();
  const endless: Record<string, unknown> = {};
  endless.self = endless;
  log(endless, 'error');
  expect(written).toHaveBeenCalledOnce();
  written.mockRestore();
});

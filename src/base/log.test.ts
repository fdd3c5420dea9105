import { expect, test, vi } from 'vitest';
import { log, masked, maskedRequest } from './log';

test.each([
  [
    'masked() hides the values of fields with secret names, such as a password',
    { re_mm: 'x1', 'glmm[0]': 'x1', lb_yzm: 'x1', rzsj: 'x1', ym: 'a.example' },
    { re_mm: '***', 'glmm[0]': '***', lb_yzm: '***', rzsj: '***', ym: 'a.example' },
  ],
  [
    'masked() hides the values of secret fields at any depth of an object',
    { data: [{ kvapptoken: 'x1', kvkey: 'x1', sfzhm2: 'x1', xm: 'x1', code: 1 }] },
    { data: [{ kvapptoken: '***', kvkey: '***', sfzhm2: '***', xm: '***', code: 1 }] },
  ],
  [
    'masked() hides the values of secret headers',
    [
      ['Set-Cookie', 'session=x1'],
      ['Date', 'today'],
    ],
    [
      ['Set-Cookie', '***'],
      ['Date', 'today'],
    ],
  ],
  [
    'masked() hides secrets in the query of an address',
    'open: https://a.example/?token=x1&ym=b',
    'open: https://a.example/?token=***&ym=b',
  ],
  ['masked() hides secrets in JSON text', '{"re_yzm":"x,\\"1","ym":"b"}', '{"re_yzm":***,"ym":"b"}'],
  [
    'masked() hides secrets in JSON text inside JSON text',
    String.raw`{"data":"{\"xxtoken\":\"x,1\",\"n\":1}"}`,
    String.raw`{"data":"{\"xxtoken\":***,\"n\":1}"}`,
  ],
  [
    'masked() hides the transfer code after a domain, such as in "a.cn|code"',
    'a.example|x1\nb.com.example | x1, x2|"x3"\nc.中国｜x1\nd.example',
    'a.example|***\nb.com.example |***\nc.中国｜***\nd.example',
  ],
  ['masked() hides the address of a wallet', { qbdz: 'x1', bz: 'USDT' }, { qbdz: '***', bz: 'USDT' }],
  [
    'if the message of a syntax error contains a piece of JSON text, masked() hides this piece',
    `Unexpected token 'x', ..."lue":"x1"x"... is not valid JSON`,
    `Unexpected token 'x', ...***... is not valid JSON`,
  ],
  [
    'masked() doesn\'t hide the value in "keyboard: 3", although "key" is the name of a secret field',
    'keyboard: 3, summary: 4',
    'keyboard: 3, summary: 4',
  ],
])('secrets in the log: %s', (_, value, expected) => {
  expect(masked(value)).toEqual(expected);
});

test('masked() takes less than 5 seconds even for texts that are made to slow it down', () => {
  const start = performance.now();
  for (const part of ['"', 'token', '.a', '.a ']) masked(part.repeat(100_000));
  expect(performance.now() - start).toBeLessThan(5000);
});

test('maskedRequest() hides the field "code", masked() doesn\'t', () => {
  expect(maskedRequest({ code: '1234' })).toEqual({ code: '***' });
  expect(masked({ code: -1 })).toEqual({ code: -1 });
});

test("log() doesn't throw if a message can't be converted to text", () => {
  const written = vi.spyOn(console, 'error').mockReturnValue();
  const endless: Record<string, unknown> = {};
  endless.self = endless;
  log(endless, 'error');
  expect(written).toHaveBeenCalledOnce();
  written.mockRestore();
});

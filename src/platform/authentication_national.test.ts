/*
 * Puts a fake host in place of the identity app and checks how its raw replies become results or
 * errors. The last test holds a reply back instead, to control how long an authentication is
 * running while links arrive.
 */
import { expect, test } from 'vitest';
import { authentication, processAuth } from './authentication_national';
import { type Host, setHost } from './host';

const app = { appID: 'a', orgID: 'o', scheme: 's', bizReq: 'b' };

async function answered(answer: unknown) {
  setHost({ plugin: async () => answer } as unknown as Host);
  return authentication(app);
}

test.each([
  [
    'the data of the identity app is also read if it stands beside `authResult` instead of inside',
    { resultCode: 'C0000000', idCardAuthData: 'id', authResult: { certPwdData: 'cert' } },
    { isSuccess: true, resultCode: 'C0000000', authResult: { idCardAuthData: 'id', certPwdData: 'cert' } },
  ],
  [
    'if the user refuses in the identity app, the result contains the code and the reason',
    { resultCode: 'C0412002', resultDesc: '已取消' },
    { isSuccess: false, resultCode: 'C0412002', resultDesc: '已取消', authResult: {} },
  ],
  [
    'if the identity app sends only a text, authentication() returns a failure with this text as the reason',
    '未安装',
    { isSuccess: false, resultCode: 'C0000099', resultDesc: '未安装' },
  ],
  [
    'if the identity app sends null, authentication() returns a failure with a default reason',
    null,
    { isSuccess: false, resultCode: 'C0000099', resultDesc: '国家网络身份认证失败' },
  ],
])('authentication(): %s', async (_, answer, expected) => {
  // `toEqual` ignores keys whose value is undefined. A result built from an object has all four
  // data keys, even for `authResult: {}`, so `toStrictEqual` would fail here.
  expect(await answered(answer)).toEqual(expected);
});

test('authentication() rejects a reply whose data is not text, and a reply without a code', async () => {
  await expect(answered({ resultCode: 'C0000000', certPwdData: 7 })).rejects.toThrow(TypeError);
  await expect(answered({ certPwdData: 'cert' })).rejects.toThrow(TypeError);
});

test('processAuth() ignores links that arrive while no authentication is running', async () => {
  const asked: string[] = [];
  // Set as soon as `authentication(app)` is called, because nothing is awaited before the fake
  // host creates its promise.
  let comeBack!: (answer: unknown) => void;
  const plugin = async ({ method }: { readonly method: string }) => {
    asked.push(method);
    if (method === 'authentication') return new Promise((done) => (comeBack = done));
  };
  setHost({ plugin } as unknown as Host);
  await processAuth('app://back?early');
  // Not awaited yet: the reply comes only from `comeBack` below, so waiting here would never end.
  const proof = authentication(app);
  await processAuth('app://back');
  comeBack({ resultCode: 'C0000000' });
  // Once this resolves, the count of running authentications is back at 0, so the late link is
  // dropped.
  await proof;
  await processAuth('app://back?late');
  expect(asked).toEqual(['authentication', 'processAuth']);
});

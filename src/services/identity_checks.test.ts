import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { HostError, type PluginCall } from '#/platform/host';
import { openSignedInDevice } from '../../tests/device';
import { mockDialogs } from '../../tests/mock_dialogs';
import { verifyFace } from './face_check';
import { getNationalAuthResult } from './national_identity';

let device: Awaited<ReturnType<typeof openSignedInDevice>>;
beforeAll(async () => (device = await openSignedInDevice()));
afterAll(() => device.sandbox.stop());

test.each([
  ['1000,ok', '恭喜您，验证通过，您可以继续操作了。'],
  ['2006', '刷脸失败'],
  ['1003,a,b', '验证中断'],
  [null, undefined],
  [new HostError('refused'), '系统错误'],
])('a face check with the SDK result %s shows the message %s', async (end, expected) => {
  vi.spyOn(console, 'error').mockReturnValue();
  device.host.plugin = async ({ method, args }: PluginCall) => {
    if (method === 'getMetaInfos') return 'desk';
    expect(args).toEqual({ certifyId: 'face-7' });
    if (end instanceof Error) throw end;
    return end;
  };
  device.sandbox.log.length = 0;
  const said = mockDialogs();
  await verifyFace('7');
  expect(said).toEqual(expected ? [expected] : []);
  const told = device.sandbox.log.some(({ path }) => path === 'user_srrz/verify_result');
  expect(told, 'the server is told only about a completed check').toBe(end === '1000,ok');
});

test('getNationalAuthResult() uses a new id for each identity check', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const identity = { idCardAuthData: 'card', certPwdData: 'certificate' };
  device.host.plugin = async () => ({ resultCode: 'C0000000', authResult: identity });
  const [one, other] = [await getNationalAuthResult(), await getNationalAuthResult()];
  const ywxlh = expect.stringMatching(/^[0-9a-f]{32}$/) as string;
  expect(one).toEqual({ sfpz: 'certificate', rzsj: 'card', ywxlh, yymc: expect.any(String) as string });
  expect(one?.ywxlh).not.toBe(other?.ywxlh);

  const said = mockDialogs();
  device.host.plugin = async () => ({ resultCode: 'C0412002', resultDesc: '已取消' });
  expect(await getNationalAuthResult()).toBeUndefined();
  device.host.plugin = async () => Promise.reject(new HostError('refused'));
  expect(await getNationalAuthResult()).toBeUndefined();
  expect(await getNationalAuthResult({ showsError: true })).toBeUndefined();
  expect(said).toEqual(['已取消', '认证失败', '认证失败 refused']);
});

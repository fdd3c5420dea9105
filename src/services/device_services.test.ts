import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { deviceHeaders } from '#/network/identity';
import type { PluginCall } from '#/platform/host';
import { preferences } from '#/storage';
import { openSignedInDevice } from '../../tests/device';
import { certificate, initOaid } from './advertising_id';
import { trackEvent } from './analytics';
import { startDeviceServices } from './device_services';

let device: Awaited<ReturnType<typeof openSignedInDevice>>;
beforeAll(async () => (device = await openSignedInDevice()));
afterAll(() => device.sandbox.stop());

/**
 * `asked` contains the calls to external SDKs, with their arguments. `answers` contains the results that these calls
 * return. By default, a call returns 1.
 */
let asked: Record<string, unknown>;
let answers: Readonly<Record<string, unknown>>;
beforeEach(() => {
  [asked, answers] = [{}, {}];
  device.host.plugin = async ({ channel, method, args }: PluginCall) => {
    const name = `${channel.split('.').at(-1)} ${method}`;
    asked[name] = args;
    if (answers[name] instanceof Error) throw answers[name];
    return answers[name] ?? 1;
  };
});
const advertisingId = async () => (await deviceHeaders())['Korvan-Oaid'];

test('certificate() breaks lines after 64 characters', () => {
  const lines = certificate(`${'a'.repeat(100)}\r\n${'b'.repeat(50)}`).split('\n');
  expect(lines.map(({ length }) => length)).toEqual([27, 64, 36, 50, 25]);
});

test('if the SDK returns no new advertising id, initOaid() uses the last advertising id', async () => {
  answers = { 'oaid initSDK': 0 };
  expect([await initOaid(), await advertisingId()]).toEqual([false, undefined]);
  answers = { 'oaid getOAID': 'id-1' };
  expect([await initOaid(), await advertisingId()]).toEqual([true, 'id-1']);
  answers = { 'oaid initCert': new Error('broken') };
  expect([await initOaid(), preferences.getString('oaid')]).toEqual([true, 'id-1']);
});

test('if one device service fails to start, the others still start', async () => {
  const errors = vi.spyOn(console, 'error').mockReturnValue();
  const count = () => trackEvent('domain_push', { totalCount: 3, attributes: { ym_count1: 4 } });
  count();
  expect(asked).toEqual({});

  device.host.permission = async () => Promise.reject(new Error('no notifications'));
  answers = { 'aliyun_face_plugin init': new Error('not installed') };
  startDeviceServices(() => trackEvent('ignore'));
  count();
  const values = { label: null, ym_count1: 4, success1: null, fail1: null };
  await expect.poll(() => asked['analytics onEvent']).toEqual({ key: 'domain_push', values });
  await expect.poll(() => asked).toHaveProperty('oaid getOAID');
  expect(errors).toHaveBeenCalledTimes(2);
});

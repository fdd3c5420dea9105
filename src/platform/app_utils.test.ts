/*
 * Runs the calls against a fake host that hands out a fixed queue of answers, so each result
 * depends on how many calls came before.
 */
import { expect, test } from 'vitest';
import { getChannelName, isInstallQQ } from './app_utils';
import { type Host, type PluginCall, setHost } from './host';

test('getChannelName() asks the host each time until the host returns a name, and then keeps this name', async () => {
  const answers = [null, 'huawei', 'other'];
  const calls: PluginCall[] = [];
  setHost({ plugin: async (call: PluginCall) => (calls.push(call), answers.shift()) } as unknown as Host);
  expect([await getChannelName(), await getChannelName(), await getChannelName()]).toEqual([
    'official',
    'huawei',
    'huawei',
  ]);
  expect(calls).toHaveLength(2);
  expect(calls[0]).toEqual({ channel: 'com.korvan.domain.nativeMethod', method: 'getChannelName' });
  // 'other' is still in the queue, so `isInstallQQ()` receives a text instead of a boolean.
  await expect(isInstallQQ()).rejects.toThrow(TypeError);
});

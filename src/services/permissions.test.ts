import { expect, test } from 'vitest';
import { type Host, type Permission, type PermissionState, setHost } from '#/platform/host';
import { mockDialogs } from '../../tests/mock_dialogs';
import { isPermissionGranted, requestMicrophonePermission } from './permissions';

/**
 * Simulates a device. `allowed` contains the permissions that the app has at first. `asking` contains those that it has
 * after the system has asked the user. Returns a list of what the app has done: asked for a permission, or opened the
 * settings.
 */
function device(allowed: Partial<Record<Permission, PermissionState>>, asking = allowed) {
  const did: string[] = [];
  setHost({
    permission: async ({ name, ask }: { name: Permission; ask: boolean }) => {
      if (ask) did.push(`asks for ${name}`);
      return (ask ? asking : allowed)[name] ?? 'denied';
    },
    openSettings: async () => (did.push('opens the settings'), false),
  } as unknown as Host);
  return did;
}

const WHY = '将获取麦克风权限，用于发送语音消息等功能，是否继续？';
const REFUSED = '无麦克风权限，请前往设置';

test.each([
  ['a granted permission is not asked for again', { microphone: 'granted' }, {}, [], [], [], true],
  ['the system doesn’t ask if the user declines in the app’s own dialog', {}, {}, [false], [WHY], [], false],
  [
    'the system asks if the user agrees in the app’s own dialog',
    {},
    { microphone: 'granted' },
    [true],
    [WHY],
    ['asks for microphone'],
    true,
  ],
  [
    'after a refusal, the app offers the system settings, and reports it if they don’t open',
    {},
    { microphone: 'blocked' },
    [true, true],
    [WHY, REFUSED, '无法打开手机系统设置！'],
    ['asks for microphone', 'opens the settings'],
    false,
  ],
] as const)(
  'the app asks for the microphone permission: %s',
  async (_, before, after, answers, said, done, allowed) => {
    const did = device(before, after);
    const screen = mockDialogs(...answers);
    expect(await requestMicrophonePermission()).toBe(allowed);
    await expect.poll(() => [screen, did]).toEqual([said, done]);
  },
);

test('access to some photos counts as the photo permission', async () => {
  device({ photos: 'limited' });
  expect(await isPermissionGranted('photos')).toBe(true);
});

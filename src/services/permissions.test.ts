import { expect, test } from 'vitest';
import { type Host, type Permission, type PermissionState, setHost } from '#/platform/host';
import { mockDialogs } from '../../tests/mock_dialogs';
import { isPermissionGranted, requestMicrophonePermission } from './permissions';

/** A device on which only the `allowed` permissions are given, after `asking` those too. */
function device(allowed: Partial<Record<Permission, PermissionState>>, asking = allowed, sdk = 34) {
  const did: string[] = [];
  setHost({
    device: async () => ({ sdk }),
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
  ['what is allowed needs no question', { microphone: 'granted' }, {}, [], [], [], true],
  ['who doesn’t go on isn’t asked by the system', {}, {}, [false], [WHY], [], false],
  ['who goes on may allow it', {}, { microphone: 'granted' }, [true], [WHY], ['asks for microphone'], true],
  [
    'a refusal leads to the settings, which may not open',
    {},
    { microphone: 'blocked' },
    [true, true],
    [WHY, REFUSED, '无法打开手机系统设置！'],
    ['asks for microphone', 'opens the settings'],
    false,
  ],
] as const)('%s', async (_, before, after, answers, said, done, allowed) => {
  const did = device(before, after);
  const screen = mockDialogs(...answers);
  expect(await requestMicrophonePermission()).toBe(allowed);
  await expect.poll(() => [screen, did]).toEqual([said, done]);
});

test('photos lie in the storage of older devices, and some of them are enough', async () => {
  device({ photos: 'limited' });
  expect(await isPermissionGranted('photos')).toBe(true);
  device({ photos: 'granted' }, {}, 32);
  expect(await isPermissionGranted('photos')).toBe(false);
  device({ storage: 'granted' }, {}, 32);
  expect(await isPermissionGranted('photos')).toBe(true);
});

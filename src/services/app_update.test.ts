import { afterAll, beforeAll, expect, test } from 'vitest';
import { settings } from '#/base/settings';
import { openSignedInDevice } from '../../tests/device';
import { mockDialogs } from '../../tests/mock_dialogs';
import { appUpdate } from './app_update';

let device: Awaited<ReturnType<typeof openSignedInDevice>>;
beforeAll(async () => (device = await openSignedInDevice()));
afterAll(() => device.sandbox.stop());

/** Sets the newest version that the server reports. The installed version is 100. */
const newest = (data: object) =>
  device.sandbox.injectFaults('app/get_version', { body: JSON.stringify({ code: 1, msg: '', data }) });
const NEWER = { ver: '1.0.1', ver_name: '1.0.1', ver_info: '更快', down_url: 'https://apk.example/' };

test('if there is no new version, the app says so only after a check that the user has started', async () => {
  const said = mockDialogs();
  newest({ ver: '100' });
  await appUpdate.checkUpdate();
  expect(said).toEqual([]);
  newest({ ver: '100' });
  await appUpdate.checkUpdate({ isManual: true });
  expect(said).toEqual(['暂无新版本']);
});

test.each([
  ['the app opens the HTTPS address that the server sends for the installer', NEWER, 'https://apk.example/'],
  [
    'if the server sends an address without HTTPS for the installer, the app opens the default address',
    { ...NEWER, down_url: 'http://apk.example/' },
    undefined,
  ],
  [
    'if the server sends no address for the installer, the app opens the default address',
    { ...NEWER, down_url: '' },
    undefined,
  ],
])('if the user accepts an update, the installer opens: %s', async (_, data, url) => {
  const opened: string[] = [];
  device.host.openUrl = async (link) => opened.push(link.url) > 0;
  const said = mockDialogs(true);
  newest(data);
  await appUpdate.checkUpdate();
  expect([said, opened]).toEqual([['更快'], [url ?? settings.INSTALLER_URL]]);
});

test('a forced update is offered again until the user accepts it, except in a build for an app store', async () => {
  const said = mockDialogs(false, true, false);
  newest({ ...NEWER, up_type: '3' });
  // A forced update is offered without end. `mockDialogs` has only three answers, so the fourth question throws and
  // ends the test.
  await expect(appUpdate.checkUpdate()).rejects.toThrow('no answer left');
  expect(said).toHaveLength(4);

  device.host.plugin = async () => 'huawei';
  newest({ ...NEWER, up_type: '3' });
  const asked = mockDialogs(false);
  await appUpdate.checkUpdate();
  expect(asked).toHaveLength(1);
});

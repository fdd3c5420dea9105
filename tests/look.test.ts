import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import { expect, test } from 'vitest';

test('"npm run look" saves a screenshot of each address after its page has opened, and prints the title of the page', async () => {
  const addresses = [
    '/app/user/setting/certification_list',
    '/app/user/setting/safe_center',
    '/app/tab/app/mine',
  ];
  const { stdout } = await promisify(execFile)(process.execPath, ['tests/look.mjs', ...addresses, 'sorvi']);
  expect(stdout.trim().split('\n')).toEqual([
    'dist/look/sorvi-app-user-setting-certification_list.png 认证记录',
    'dist/look/sorvi-app-user-setting-safe_center.png 安全中心',
    'dist/look/sorvi-app-tab-app-mine.png 索维',
  ]);
});

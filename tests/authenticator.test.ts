import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { encode } from 'uqr';
import { expect, test } from 'vitest';
import { generateCodes } from '#/storage/authenticator/codes';
import { accountFromForm } from '#/storage/authenticator/new_account';
import { png } from '../sandbox/png';
import { appAndBrowser, openPhonePage, settle, waitPastDoubleTap } from './browser';
import { newFolder } from './desk';

const [SCANNED, TYPED, CHOSEN] = ['GEZDGNBVGY3TQOJQ', 'JBSWY3DPEHPK3PXP', 'KRSXG5BAONSWG4TF'] as const;

/**
 * Returns a function that tells whether a point of a picture is dark. The picture shows a QR code, slightly above its
 * centre.
 */
function codeIn(width: number, height: number, text: string) {
  const { data, size } = encode(text);
  const [left, top] = [(width - size * 3) / 2, height * 0.47 - size * 1.5];
  return (x: number, y: number) => data[Math.floor((y - top) / 3)]?.[Math.floor((x - left) / 3)] ?? false;
}

/** Creates a video for the browser's fake camera, which shows a QR code. */
function film(text: string): string {
  const [width, height] = [640, 480];
  const isDark = codeIn(width, height, text);
  const light = Uint8Array.from({ length: width * height }, (_, at) =>
    isDark(at % width, Math.floor(at / width)) ? 16 : 235,
  );
  const colour = new Uint8Array((width * height) / 2).fill(128);
  const file = join(newFolder(), 'camera.y4m');
  writeFileSync(
    file,
    Buffer.concat([Buffer.from(`YUV4MPEG2 W${width} H${height} F10:1 C420mpeg2\nFRAME\n`), light, colour]),
  );
  return file;
}

const picture = (text: string) => {
  const isDark = codeIn(300, 300, text);
  const buffer = png(300, 300, (x, y) => (isDark(x, y) ? [0, 0, 0, 255] : [255, 255, 255, 255]));
  return { name: 'code.png', mimeType: 'image/png', buffer };
};

const running = appAndBrowser({}, [
  '--use-fake-device-for-media-stream',
  `--use-file-for-fake-video-capture=${film(`otpauth://totp/ACME:ann?secret=${SCANNED}&issuer=ACME`)}`,
]);

/** Opens the list of accounts in a page of a phone's size, and returns functions for the actions of a user. */
async function authenticator(permissions = ['camera']) {
  const page = await openPhonePage(running.browser);
  await page.context().grantPermissions(permissions);
  const upper = page.locator('main > section:not([hidden])').last();
  const tap = (name: string) => upper.getByRole('button', { name, exact: true }).last().tap();
  // Closes the notice that the app may show at its start.
  await page.addLocatorHandler(page.getByText('重要提示'), () => tap('取消'));
  const told: string[] = [];
  page.on('console', (message) => told.push(message.text()));
  page.on('pageerror', (error) => told.push(error.message));
  page.on('request', (request) => told.push(request.url()));
  await page.goto(`${running.app.url}#/app/mfa`);
  return {
    page,
    told,
    tap,
    field: (hint: string) => upper.getByPlaceholder(hint),
    account: (name: string) => page.getByText(name, { exact: true }),
    add: async (way: string) => {
      await tap('添加');
      await page.getByRole('option', { name: way, exact: true }).tap();
    },
    choose: async (start: Promise<void>, file: string | ReturnType<typeof picture>) => {
      const [chooser] = await Promise.all([page.waitForEvent('filechooser'), start]);
      await chooser.setFiles(file);
    },
  };
}

test('accounts can be added, changed, deleted and restored, and no secret appears in the log or in a URL', async () => {
  const { page, told, tap, field, account, add, choose } = await authenticator();
  await add('扫码添加');
  await account('ann').waitFor();
  const code = () => generateCodes(accountFromForm('', SCANNED)).current;
  await expect.poll(() => page.getByText(code()).count()).toBe(1);

  await add('手动添加');
  await field('请填写账号').fill('ben');
  await field('请填写您的密钥').fill(SCANNED);
  await tap('提交');
  await page.getByText('不可重复添加密钥').waitFor();
  await field('请填写您的密钥').fill(TYPED);
  await waitPastDoubleTap(page);
  await tap('提交');
  await account('ben').waitFor();

  await tap('更多');
  await tap('修改账号名称');
  expect(await field('请填写您的密钥').inputValue()).toBe(TYPED);
  await field('请填写账号').fill('bea');
  await tap('提交');
  await account('bea').waitFor();

  await add('备份');
  await field('请设置备份密码').fill('right horse');
  const [download] = await Promise.all([page.waitForEvent('download'), tap('确定')]);
  await tap('更多');
  await tap('删除账号');
  await page.getByText('您确定要删除账号(bea)吗？').waitFor();
  await tap('取消');
  await waitPastDoubleTap(page);
  await tap('更多');
  await tap('删除账号');
  await tap('确定');
  await account('bea').waitFor({ state: 'detached' });

  await choose(add('导入备份'), await download.path());
  const password = field('请输入此文件的备份密码');
  await password.fill('wrong horse');
  await tap('确定');
  await page.getByText('备份密码错误').waitFor();
  await password.fill('right horse');
  await waitPastDoubleTap(page);
  await tap('确定');
  await account('bea').waitFor();
  expect(await account('ann').count()).toBe(1);

  const secrets = new RegExp([SCANNED, TYPED, 'horse'].join('|'), 'i');
  expect(told.length).toBeGreaterThan(10);
  expect(told.filter((text) => secrets.test(text))).toEqual([]);
});

test('the scanner starts when the user returns from the settings, and releases the camera in the background', async () => {
  const { page, tap, account, add } = await authenticator([]);
  const show = (isShown: boolean) =>
    page.evaluate((hidden) => {
      Object.defineProperty(document, 'hidden', { value: hidden, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, !isShown);
  await page.evaluate(() => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('no', 'NotAllowedError'));
  });
  await add('扫码添加');
  await tap('继续');
  await waitPastDoubleTap(page);
  await tap('暂不设置');
  await show(false);
  await show(true);
  await settle(page);
  expect(await page.getByRole('dialog').count()).toBe(0);

  await page.context().grantPermissions(['camera']);
  await page.evaluate(() => {
    const canvas = document.createElement('canvas');
    canvas.getContext('2d');
    navigator.mediaDevices.getUserMedia = async () => canvas.captureStream();
  });
  await show(false);
  await show(true);
  const cameraState = () =>
    page.locator('video').evaluate((video: HTMLVideoElement) => {
      const stream = video.srcObject as MediaStream | null;
      return stream?.getTracks()[0]!.readyState;
    });
  await expect.poll(cameraState).toBe('live');
  await show(false);
  await expect.poll(cameraState).toBe('ended');
  await page.evaluate('delete navigator.mediaDevices.getUserMedia');
  await show(true);
  await account('ann').waitFor();
});

test('without a camera, an account can be added from a picture of its QR code', async () => {
  const { page, tap, account, add, choose } = await authenticator();
  await page.evaluate(() => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('none', 'NotFoundError'));
  });
  await add('扫码添加');
  await page.getByText('该设备不支持扫描功能').waitFor();
  await choose(tap('选择图片'), picture('https://x.example/'));
  await page.getByText('扫码添加账号失败').waitFor();
  await waitPastDoubleTap(page);
  await choose(tap('选择图片'), picture(`otpauth://totp/cat?secret=${CHOSEN}`));
  await account('cat').waitFor();
});

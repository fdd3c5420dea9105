import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { encode } from 'uqr';
import { expect, test } from 'vitest';
import { png } from '../sandbox/png';
import { appAndBrowser, openPhonePage, waitPastDoubleTap } from './browser';
import { newFolder } from './desk';

const [WIDTH, HEIGHT] = [1280, 720];
/** The size of a module of a code in pixels. */
const MODULE = 5;

/**
 * Returns the brightness of each pixel of a picture, from 0 to 255. The picture shows a QR code, slightly above its
 * centre. The code leans back by 50 degrees.
 */
function leaningCode(content: string | number[]): Uint8Array {
  const { data, size } = encode(content);
  const [sin, cos, distance] = [Math.sin((50 * Math.PI) / 180), Math.cos((50 * Math.PI) / 180), 1.6 * size];
  return Uint8Array.from({ length: WIDTH * HEIGHT }, (_, at) => {
    const [right, down] = [(at % WIDTH) - WIDTH / 2, Math.floor(at / WIDTH) - HEIGHT * 0.47];
    const row = down / (MODULE * cos - (down * sin) / distance);
    const column = (right / MODULE) * (1 + (row * sin) / distance);
    return data[Math.floor(row + size / 2)]?.[Math.floor(column + size / 2)] ? 30 : 200;
  });
}

/** Creates a video for the browser's fake camera. */
function film(picture: Uint8Array): string {
  const file = join(newFolder(), 'camera.y4m');
  const [head, colours] = [`YUV4MPEG2 W${WIDTH} H${HEIGHT} F10:1 C420mpeg2\nFRAME\n`, WIDTH * HEIGHT];
  writeFileSync(file, Buffer.concat([Buffer.from(head), picture, Buffer.alloc(colours / 2, 128)]));
  return file;
}

const FILMED = leaningCode('filmed text');
const running = appAndBrowser({}, [
  '--use-fake-device-for-media-stream',
  `--use-file-for-fake-video-capture=${film(FILMED)}`,
]);

async function open(address: string) {
  const page = await openPhonePage(running.browser);
  await page.context().grantPermissions(['camera']);
  await page.goto(`${running.app.url}#${address}`);
  return page;
}

test('the scanner reads a code that leans back', async () => {
  const page = await open('/app/user/scan');
  await page.getByText('filmed text').waitFor();
});

test.each([
  ['a code that leans back', 'drawn text', 'drawn text'],
  ['a text in the encoding GBK', [0xd3, 0xf2, 0xc3, 0xfb], '域名'],
  ['a Japanese text in the encoding Shift JIS', [0x93, 0xfa, 0x96, 0x7b], '日本'],
  ['a German text in the encoding ISO 8859-1', [...Buffer.from('müller.com', 'latin1')], 'müller.com'],
  ['a text with a control character', 'a\u0001b', 'a\u0001b'],
])('while the camera is running, the scanner also reads a chosen picture: %s', async (_, content, text) => {
  const page = await open('/app/tab');
  await page.evaluate(() => {
    const canvas = document.createElement('canvas');
    const pen = canvas.getContext('2d')!;
    setInterval(() => pen.fillRect(0, 0, 9, 9), 50);
    navigator.mediaDevices.getUserMedia = async () => canvas.captureStream();
    location.hash = '#/app/user/scan';
  });
  await page.locator('video + [data-on=true]').waitFor();
  const light = leaningCode(content);
  const buffer = png(WIDTH, HEIGHT, (x, y) => {
    const grey = light[y * WIDTH + x]!;
    return [grey, grey, grey, 255];
  });
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByRole('button', { name: '选择图片' }).tap(),
  ]);
  await chooser.setFiles({ name: 'code.png', mimeType: 'image/png', buffer });
  await page.getByText(text, { exact: true }).waitFor();
});

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

const FORM = '/app/user/ticket_add_comment?data=1';
const description = (page: Page) => page.getByPlaceholder('请详细描述您遇到的问题');
/** The photos in the form. */
const photos = (page: Page) => page.getByRole('button', { name: /^\d+\.jpg$/ });

async function openCamera(page: Page): Promise<void> {
  await button(page, '上传截图').tap();
  await button(page, '相机').tap();
}

/** Takes a photo, and waits until the user can accept it. */
async function takePhoto(page: Page): Promise<void> {
  await button(page, '拍照').tap();
  await button(page, '使用照片').waitFor();
  await waitPastDoubleTap(page);
}

test('the user can take a photo again before they accept it, and the back key closes only the camera', async () => {
  const page = await open(FORM);
  await description(page).fill('typed text');
  await openCamera(page);
  await takePhoto(page);
  await button(page, '重拍').tap();
  await takePhoto(page);
  await button(page, '使用照片').tap();
  await photos(page).waitFor();

  await openCamera(page);
  await button(page, '拍照').waitFor();
  await page.goBack();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  expect([await description(page).inputValue(), await photos(page).count()]).toEqual(['typed text', 1]);
});

test('the camera view releases the camera in the background, and starts it again unless another app uses it', async () => {
  const page = await open(FORM);
  const show = (isShown: boolean) =>
    page.evaluate((hidden) => {
      Object.defineProperty(document, 'hidden', { value: hidden, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, !isShown);
  const cameraState = () =>
    page.locator('video').evaluate((video: HTMLVideoElement) => {
      const [track] = (video.srcObject as MediaStream | null)?.getTracks() ?? [];
      return track?.readyState;
    });
  await openCamera(page);
  await expect.poll(cameraState).toBe('live');
  await show(false);
  await expect.poll(cameraState).toBe('ended');
  await show(true);
  await expect.poll(cameraState).toBe('live');
  await takePhoto(page);
  await button(page, '重拍').tap();

  await show(false);
  await page.evaluate(() => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('busy', 'NotReadableError'));
  });
  await show(true);
  await page.getByText('相机无法打开，请稍后重试').waitFor();
});

/** Returns the size of the photo in the preview, and the brightness of its pixels from 0 to 255. */
const seenPhoto = (page: Page) =>
  page
    .getByRole('dialog')
    .locator('img')
    .evaluate((image: HTMLImageElement) => {
      const { naturalWidth: width, naturalHeight: height } = image;
      const pen = new OffscreenCanvas(width, height).getContext('2d')!;
      pen.drawImage(image, 0, 0);
      const { data } = pen.getImageData(0, 0, width, height);
      return { width, height, light: Array.from({ length: width * height }, (_, at) => data[at * 4 + 1]!) };
    });

test.each([
  ['upright', { x: 0, y: 9.8 }, (x: number, y: number) => [x, y]],
  ['with its top to the left', { x: 9.8, y: 0 }, (x: number, y: number) => [WIDTH - 1 - y, x]],
  ['with its top to the right', { x: -9.8, y: 0 }, (x: number, y: number) => [y, HEIGHT - 1 - x]],
] as const)(
  'a photo is upright and not mirrored if the screen never turns, and the phone is held %s',
  async (_, up, filmedAt) => {
    const page = await open(FORM);
    await openCamera(page);
    await button(page, '拍照').waitFor();
    await page.evaluate((gravity) => {
      const motion = { accelerationIncludingGravity: { ...gravity, z: 0 } };
      dispatchEvent(new DeviceMotionEvent('devicemotion', motion));
    }, up);
    await takePhoto(page);
    const { width, light } = await seenPhoto(page);
    const wrong = light.filter((seen, at) => {
      const [x, y] = filmedAt(at % width, Math.floor(at / width));
      return seen > 128 !== FILMED[y! * WIDTH + x!]! > 128;
    });
    expect(wrong.length / FILMED.length).toBeLessThan(0.01);
  },
);

test.each([
  ["can't take photos in full resolution", 'delete window.ImageCapture'],
  ['never returns a photo', 'ImageCapture.prototype.takePhoto = () => new Promise(() => undefined)'],
])('if the web view %s, the photo is a picture of the video', async (_, script) => {
  const page = await open(FORM);
  await page.evaluate(script);
  await openCamera(page);
  await takePhoto(page);
  expect(await seenPhoto(page)).toMatchObject({ width: WIDTH, height: HEIGHT });
});

test('a photo that is full of details becomes smaller than 1000 KB', async () => {
  const page = await open(FORM);
  await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(4000, 3000);
    const pen = canvas.getContext('2d')!;
    const noise = pen.createImageData(canvas.width, canvas.height);
    for (let at = 0; at < noise.data.length; at++) noise.data[at] = at % 4 === 3 ? 255 : Math.random() * 99;
    pen.putImageData(noise, 0, 0);
    const photo = await canvas.convertToBlob({ type: 'image/jpeg' });
    ImageCapture.prototype.takePhoto = () => Promise.resolve(photo);
  });
  await openCamera(page);
  await takePhoto(page);
  await button(page, '使用照片').tap();
  await photos(page).waitFor();
  const size = Number(running.app.sandbox.formsOf('user_main/wt_up').at(-1)!['wtup.size']);
  expect(size).toBeGreaterThan(500_000);
  expect(size).toBeLessThan(1_000_000);
});

test.each([
  ['if the computer has no camera', 'NotFoundError'],
  ['if another program uses the camera', 'NotReadableError'],
])('the user chooses a file %s', async (_, error) => {
  const page = await openPhonePage(running.browser);
  await page.goto(`${running.app.url}#${FORM}`);
  await page.evaluate((name) => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('', name));
  }, error);
  await openCamera(page);
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button(page, '继续').tap()]);
  await chooser.setFiles({ name: '1.jpg', mimeType: 'image/jpeg', buffer: Buffer.from([0xff, 0xd8]) });
  await photos(page).waitFor();
});

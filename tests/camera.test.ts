import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { encode } from 'uqr';
import { test } from 'vitest';
import { png } from '../sandbox/png';
import { appAndBrowser, openPhonePage } from './browser';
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

const running = appAndBrowser({}, [
  '--use-fake-device-for-media-stream',
  `--use-file-for-fake-video-capture=${film(leaningCode('filmed text'))}`,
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

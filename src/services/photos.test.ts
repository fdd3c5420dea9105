import { expect, test } from 'vitest';
import { type Host, type PickedFile, setHost } from '#/platform/host';
import { mockDialogs } from '../../tests/mock_dialogs';
import { saveEncodedImage, saveImage, selectImage } from './photos';

const JPEG = Uint8Array.of(0xff, 0xd8);
const WEB = 'https://img.example/code';

/**
 * Simulates a device with a picture at `WEB` and a file "code.jpg". `room` says whether the gallery can store pictures.
 * Returns the stored pictures.
 */
function device(room = true): PickedFile[] {
  const gallery: PickedFile[] = [];
  setHost({
    picture: async ({ url }: { url: string }) => {
      if (url !== WEB) throw new Error('nowhere');
      return JPEG;
    },
    readFile: async ({ path }: { path: string }) => (path === 'code.jpg' ? JPEG : null),
    saveToGallery: async (picture: PickedFile) => room && gallery.push(picture) > 0,
  } as unknown as Host);
  return gallery;
}

test.each([
  ['a picture from the web', () => saveImage(WEB), '图片保存成功！'],
  ['a file on the device', () => saveImage('code.jpg'), '图片保存成功！'],
  ['a picture as a data URL', () => saveEncodedImage('data:image/jpeg;base64,/9g='), '图片保存成功！'],
  ['a picture as Base64 text', () => saveEncodedImage('/9g='), '图片保存成功！'],
  ["a picture that can't be loaded", () => saveImage('https://img.example/gone'), '图片保存失败！'],
  ["a picture that can't be decoded", () => saveEncodedImage('data:image/jpeg;base64,???'), '图片保存失败！'],
  ['an empty picture', () => saveEncodedImage('data:image/jpeg;base64,'), '图片保存失败！'],
  ["a file that doesn't exist", () => saveImage('gone.jpg'), '保存失败，图片不存在！'],
  ['a picture without an address', () => saveImage(''), '保存失败，图片不存在！'],
])('saving %s shows the right message', async (_, save, expected) => {
  const gallery = device();
  const said = mockDialogs();
  await save();
  expect(said).toEqual([expected]);
  const name = expect.stringMatching(/^\d+\.jpg$/) as string;
  expect(gallery).toEqual(expected === '图片保存成功！' ? [{ name, bytes: JPEG }] : []);
});

test("saving a picture shows an error if the gallery can't store it", async () => {
  device(false);
  const said = mockDialogs();
  await saveImage(WEB);
  expect(said).toEqual(['图片保存失败！']);
});

test('selectImage() takes no photo without the camera permission', async () => {
  setHost({
    permission: async () => 'denied',
    pickImage: async ({ from }: { from: string }) => ({ name: from, bytes: JPEG }),
  } as unknown as Host);
  const said = mockDialogs('camera', false, 'album');
  expect(await selectImage('album', 'camera')).toBeNull();
  expect(await selectImage('album')).toMatchObject({ name: 'album' });
  expect([said[0], said.at(-1)]).toEqual(['相册,相机', '相册']);
});

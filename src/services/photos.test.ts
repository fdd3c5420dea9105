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
  ['a picture from the web can be saved', () => saveImage(WEB), '图片保存成功！'],
  ['a picture that is a file on the device can be saved', () => saveImage('code.jpg'), '图片保存成功！'],
  [
    'a picture that the user has picked can be saved',
    () => saveImage({ name: 'a.png', bytes: JPEG }),
    '图片保存成功！',
  ],
  [
    'a picture in a data URL can be saved',
    () => saveEncodedImage('data:image/jpeg;base64,/9g='),
    '图片保存成功！',
  ],
  ['a picture in Base64 text can be saved', () => saveEncodedImage('/9g='), '图片保存成功！'],
  [
    "if a picture can't be loaded, a message says that it wasn't saved",
    () => saveImage('https://img.example/gone'),
    '图片保存失败！',
  ],
  [
    "if a picture can't be decoded, a message says that it wasn't saved",
    () => saveEncodedImage('data:image/jpeg;base64,???'),
    '图片保存失败！',
  ],
  [
    "if a picture is empty, a message says that it wasn't saved",
    () => saveEncodedImage('data:image/jpeg;base64,'),
    '图片保存失败！',
  ],
  [
    "if the file of a picture doesn't exist, a message says so",
    () => saveImage('gone.jpg'),
    '保存失败，图片不存在！',
  ],
  [
    "if a picture has no address, a message says that the picture doesn't exist",
    () => saveImage(''),
    '保存失败，图片不存在！',
  ],
])('saving a picture to the gallery: %s', async (_, save, expected) => {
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

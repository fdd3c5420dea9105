import { expect, test } from 'vitest';
import { type Host, type PickedFile, setHost } from '#/platform/host';
import { mockDialogs } from '../../tests/mock_dialogs';
import { saveEncodedImage, saveImage, selectImage } from './photos';

const JPEG = Uint8Array.of(0xff, 0xd8);
const WEB = 'https://img.example/code';

/** Has the picture at `WEB` and the file "code.jpg"; the gallery has room, or not. */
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
  ['of the web', () => saveImage(WEB), '图片保存成功！'],
  ['of the device', () => saveImage('code.jpg'), '图片保存成功！'],
  ['as text', () => saveEncodedImage('data:image/jpeg;base64,/9g='), '图片保存成功！'],
  ['as bare text', () => saveEncodedImage('/9g='), '图片保存成功！'],
  ['that cannot be loaded', () => saveImage('https://img.example/gone'), '图片保存失败！'],
  ['that cannot be decoded', () => saveEncodedImage('data:image/jpeg;base64,???'), '图片保存失败！'],
  ['without a byte', () => saveEncodedImage('data:image/jpeg;base64,'), '图片保存失败！'],
  ['that isn’t there', () => saveImage('gone.jpg'), '保存失败，图片不存在！'],
  ['without a name', () => saveImage(''), '保存失败，图片不存在！'],
])('whoever saves a picture %s hears how it went', async (_, save, expected) => {
  const gallery = device();
  const said = mockDialogs();
  await save();
  expect(said).toEqual([expected]);
  const name = expect.stringMatching(/^\d+\.jpg$/) as string;
  expect(gallery).toEqual(expected === '图片保存成功！' ? [{ name, bytes: JPEG }] : []);
});

test('a gallery that takes no picture is told', async () => {
  device(false);
  const said = mockDialogs();
  await saveImage(WEB);
  expect(said).toEqual(['图片保存失败！']);
});

test('nobody takes a picture without leave', async () => {
  setHost({
    permission: async () => 'denied',
    pickImage: async ({ from }: { from: string }) => ({ name: from, bytes: JPEG }),
  } as unknown as Host);
  const said = mockDialogs('camera', false, 'album');
  expect(await selectImage('album', 'camera')).toBeNull();
  expect(await selectImage('album')).toMatchObject({ name: 'album' });
  expect([said[0], said.at(-1)]).toEqual(['相册,相机', '相册']);
});

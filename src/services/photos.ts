import { t } from '#/base/i18n';
import { log } from '#/base/log';
import { stack, whileOpen } from '#/navigation';
import { fromBase64 } from '#/platform/base64';
import { host, type PickedFile } from '#/platform/host';
import { type ImageSource, qrCodePng, showActionSheet, showAlert, showCamera, toast } from '#/ui';
import { requestCameraPermission } from './permissions';
import { tabPageOpened } from './tab_page_opened';

const SOURCES = { album: '相册', camera: '相机' } as const;
type ImageServiceType = keyof typeof SOURCES;

/**
 * Lets the user choose a picture or take a photo. Returns null if they don't.
 *
 * The app takes photos itself. If it opened the phone's camera app, a phone with little memory would end this app
 * meanwhile, and typed text would be lost. The camera app only opens if the web view can't use the camera.
 */
export async function selectImage(
  ...types: readonly [ImageServiceType, ...ImageServiceType[]]
): Promise<PickedFile | null> {
  const { page } = stack;
  const from = await showActionSheet(types.map((type) => ({ value: type, text: SOURCES[type] })));
  if (!from || (from === 'camera' && !(await requestCameraPermission()))) return null;
  const photo = from === 'camera' ? await whileOpen(page, showCamera)() : 'no camera';
  return photo === 'no camera' ? host.pickImage({ from }) : (photo ?? null);
}

/**
 * Explains why a photo or a file is missing: the system has ended the app while the user was in another app. This
 * usually happens because the phone has too little memory. Waits until the main page is open.
 */
export async function explainLostResult(): Promise<void> {
  await tabPageOpened();
  const happened = t('您在拍照、选择或保存文件时，手机系统关闭了本应用。刚才的操作没有完成，请重新操作。');
  const advice = t('如需上传照片，建议先用手机自带的相机拍好，再从相册中选择。');
  await showAlert(`${happened}\n${advice}`);
}

/**
 * Saves a picture to the user's photos, and shows whether it worked. `source` is a web address, the path of one of the
 * app's own files, or a file that the user has picked.
 */
export const saveImage = (source: ImageSource): Promise<boolean> =>
  save(source, async () => {
    if (typeof source !== 'string') return source.bytes;
    return /^https?:/.test(source) ? host.picture({ url: source }) : host.readFile({ path: source });
  });

/** Like `saveImage`, for a picture as Base64 text or as a data URL. */
export const saveEncodedImage = (source: string): Promise<boolean> =>
  save(source, async () => fromBase64(source.slice(source.lastIndexOf(',') + 1)));

async function save(source: ImageSource, read: () => Promise<Uint8Array | null>): Promise<boolean> {
  try {
    const bytes = source ? await read() : null;
    if (!bytes) {
      toast(t('保存失败，图片不存在！'));
      return false;
    }
    const name = `${Date.now()}.${ENDINGS[bytes[0]!] ?? 'png'}`;
    const saved = bytes.length > 0 && (await host.saveToGallery({ name, bytes }));
    toast(saved ? t('图片保存成功！') : t('图片保存失败！'));
    return saved;
  } catch (error) {
    log(error, 'warning');
    toast(t('图片保存失败！'));
    return false;
  }
}

/** The file extension of a picture, by its first byte. The gallery recognises the format only by the extension. */
const ENDINGS: Readonly<Record<number, string>> = { 0xff: 'jpg', 0x47: 'gif', 0x42: 'bmp', 0x52: 'webp' };

/** Draws a QR code for the text and saves it to the user's photos. */
export const saveQrCode = (text: string): Promise<boolean> => save(text, () => qrCodePng(text));

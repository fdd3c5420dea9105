import { useContext, useLayoutEffect, useRef, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { sleep } from '#/base/sleep';
import { PageContext } from '#/navigation/page_scope';
import { isForeground } from '#/platform/device';
import { host } from '#/platform/host';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { toast } from '../basic/screen';
import { pickedFile } from '../form/picked_file';
import { iconWarning } from '../pictures';
import { Text } from '../text/text';
import { Page } from './page';
import css from './scanner.module.css';

interface ScannerProps {
  /**
   * Asks for the permission to use the camera. If it resolves to false, the camera stays off until the user allows it in
   * the system settings.
   */
  readonly mayUseCamera: () => Promise<boolean>;
  /** Called with the text of the first QR code that was found. */
  readonly onCode: (text: string) => unknown;
}

/** A page that scans one QR code. In the desktop version, the user can also drop or choose a picture of the code. */
export function Scanner({ mayUseCamera, onCode }: ScannerProps) {
  const place = useContext(PageContext);
  const video = useRef<HTMLVideoElement>(null);
  const frame = useRef<HTMLDivElement>(null);
  const [camera, setCamera] = useState<'off' | 'on' | Error>('off');
  const [found, setFound] = useState(false);
  const question = useRef<Promise<boolean>>(undefined);
  const rests = place.hidden || found || !isForeground.value;

  const take = (text: string) => {
    setFound(true);
    return onCode(text);
  };
  // In the background, `useEffect` would release the camera only after a timer, which can be late there.
  useLayoutEffect(() => {
    if (rests) return undefined;
    const left = new AbortController();
    const scan = async () => {
      question.current ??= mayUseCamera(); // asks only once, also if the user leaves the app while the question is open
      const isAllowed = (await question.current) || (await isCameraAllowed());
      if (!isAllowed || left.signal.aborted) return;
      const onRunning = () => setCamera('on');
      const code = firstCode(video.current!, frame.current!, onRunning, left.signal);
      const text = await code.catch((error: Error) => {
        if (!left.signal.aborted) setCamera(error);
      });
      if (text) await take(text);
    };
    void scan();
    return () => {
      left.abort();
      setCamera('off');
    };
  }, [rests]);

  const read = async (picture: Blob) => {
    const text = await codeOn(picture);
    if (place.closeSignal.aborted) return undefined;
    return text ? take(text) : toast(t('未识别到二维码'));
  };
  const choose = async () => {
    const file = await pickedFile(host.pickImage({ from: 'album' }), t('未识别到二维码'));
    if (file) await read(new Blob([file.bytes as BlobPart]));
  };
  return (
    <Page
      title={t('扫一扫')}
      light
      background={
        <div class={css.camera}>
          <video ref={video} muted playsInline />
          <div ref={frame} class={css.window} data-on={camera === 'on'} />
        </div>
      }
    >
      <div
        class={css.over}
        onDragOver={(event) => event.preventDefault()}
        onDrop={(event) => {
          event.preventDefault();
          const [file] = event.dataTransfer?.files ?? [];
          if (file) void read(file);
        }}
      >
        {camera instanceof Error && (
          <div class={css.failed} role="alert">
            <Icon of={iconWarning} size={24} />
            <Text>{t(FAULTS[camera.name] ?? '扫描出现错误')}</Text>
            <Text>{camera.message}</Text>
          </div>
        )}
        {!window.nativeHost && (
          <div class={css.choose}>
            <Text size={12}>{t('也可以将二维码图片拖到这里')}</Text>
            <Button variant="outline" onTap={choose}>
              {t('选择图片')}
            </Button>
          </div>
        )}
      </div>
    </Page>
  );
}

const isCameraAllowed = async () => (await host.permission({ name: 'camera', ask: false })) === 'granted';

/** The messages for the errors of `getUserMedia`, by their `name`. */
const FAULTS: Readonly<Record<string, string>> = {
  AbortError: '扫描器未初始化',
  NotReadableError: '扫描器未初始化',
  NotAllowedError: '请授予相机权限',
  NotFoundError: '该设备不支持扫描功能',
};

const BETWEEN_LOOKS_MS = 250;

/**
 * Shows the camera's picture, and resolves to the text of the first code inside the frame. Rejects when the signal is
 * aborted.
 */
async function firstCode(
  video: HTMLVideoElement,
  frame: Element,
  onRunning: () => void,
  signal: AbortSignal,
): Promise<string> {
  const camera = await navigator.mediaDevices.getUserMedia({
    video: { facingMode: 'environment', width: { ideal: 1280 }, height: { ideal: 720 } },
  });
  const release = () => camera.getTracks().forEach((track) => track.stop());
  signal.addEventListener('abort', release);
  try {
    signal.throwIfAborted();
    video.srcObject = camera;
    await video.play();
    onRunning();
    for (;;) {
      const text = await codeIn(video, partWithin(video, frame));
      signal.throwIfAborted();
      if (text) return text;
      await sleep(BETWEEN_LOOKS_MS, signal);
    }
  } finally {
    release();
  }
}

/**
 * Returns the part of the camera's picture that is inside the frame, in pixels of the video. The video is shown like
 * `object-fit: cover`, so its edges are cut off.
 */
function partWithin(video: HTMLVideoElement, frame: Element): DOMRect {
  const [shown, wanted] = [video.getBoundingClientRect(), frame.getBoundingClientRect()];
  const { videoWidth, videoHeight } = video;
  const scale = Math.max(shown.width / videoWidth, shown.height / videoHeight);
  const cutLeft = (videoWidth * scale - shown.width) / 2;
  const cutTop = (videoHeight * scale - shown.height) / 2;
  return new DOMRect(
    (wanted.left - shown.left + cutLeft) / scale,
    (wanted.top - shown.top + cutTop) / scale,
    wanted.width / scale,
    wanted.height / scale,
  );
}

/**
 * The maximum width and height of a picture in pixels. Larger pictures are scaled down, because they would take longer
 * to decode.
 */
const LONGEST_SIDE = 1000;

async function codeOn(file: Blob): Promise<string | undefined> {
  try {
    const picture = await createImageBitmap(file);
    return await codeIn(picture, new DOMRect(0, 0, picture.width, picture.height));
  } catch {
    return undefined; // the file is not a picture
  }
}

async function codeIn(picture: CanvasImageSource, part: DOMRect): Promise<string | undefined> {
  const { default: readCode } = await import('jsqr');
  const scale = Math.min(1, LONGEST_SIDE / Math.max(part.width, part.height));
  const [width, height] = [Math.round(part.width * scale), Math.round(part.height * scale)];
  const canvas = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })!;
  canvas.drawImage(picture, part.x, part.y, part.width, part.height, 0, 0, width, height);
  return readCode(canvas.getImageData(0, 0, width, height).data, width, height)?.data;
}

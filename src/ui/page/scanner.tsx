import { useContext, useRef, useState } from 'preact/hooks';
import program from 'zxing-wasm/reader/zxing_reader.wasm?url';
import { t } from '#/base/i18n';
import { sleep } from '#/base/sleep';
import { PageContext } from '#/navigation/page_scope';
import { host } from '#/platform/host';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { toast } from '../basic/screen';
import { useCamera } from '../basic/use_camera';
import { pickedFile } from '../form/picked_file';
import { iconWarning } from '../pictures';
import { Text } from '../text/text';
import type { CodeReply } from './code_worker';
import { default as CodeWorker } from './code_worker?worker';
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
  const { closeSignal } = useContext(PageContext);
  const video = useRef<HTMLVideoElement>(null);
  const frame = useRef<HTMLDivElement>(null);
  const [found, setFound] = useState(false);
  const question = useRef<Promise<boolean>>(undefined);

  const take = (text: string) => {
    setFound(true);
    return onCode(text);
  };
  const camera = useCamera({
    video,
    size: [1280, 720],
    isPaused: found,
    mayStart: async () => {
      question.current ??= mayUseCamera(); // asks only once, also if the user leaves the app while the question is open
      return (await question.current) || (await isCameraAllowed());
    },
    onStart: async (signal) => {
      const read = codeReader(signal);
      for (;;) {
        const { x, y, width, height } = partWithin(video.current!, frame.current!);
        const text = await read(createImageBitmap(video.current!, x, y, width, height));
        signal.throwIfAborted();
        if (text) return void take(text);
        await sleep(BETWEEN_LOOKS_MS, signal);
      }
    },
  });

  const read = async (file: Blob) => {
    const end = new AbortController();
    // The file may not be a picture.
    const text = await codeReader(end.signal)(createImageBitmap(file)).catch(() => undefined);
    end.abort();
    if (closeSignal.aborted) return undefined;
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
          <div ref={frame} class={css.window} data-on={camera === true} />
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
 * Starts a worker that reads QR codes, until the signal is aborted. Returns a function that resolves to the text of the
 * first code in a picture, or to undefined. It reads one picture at a time.
 */
function codeReader(signal: AbortSignal): (picture: Promise<ImageBitmap>) => Promise<string | undefined> {
  const worker = new CodeWorker({ name: program });
  signal.addEventListener('abort', () => worker.terminate());
  return (picture) =>
    new Promise((done, fail) => {
      worker.onmessage = ({ data }: MessageEvent<CodeReply>) =>
        'error' in data ? fail(new Error(data.error)) : done(data.text);
      worker.onerror = ({ message }) => fail(new Error(message));
      picture.then((bitmap) => worker.postMessage(bitmap, [bitmap]), fail);
    });
}

import type PhotoSwipe from 'photoswipe';
import { useEffect, useRef, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { type ImageSource, imageUrl } from '../basic/image';
import { showPopup } from '../basic/popup';
import { iconClose } from '../pictures';
import { useLongPress } from '../text/long_press';
import { showConfirm } from './dialog';
import css from './image_viewer.module.css';

/**
 * Returns whether the file extension of an address, path or file name is that of a picture. Attachments can be of any
 * type.
 */
export function isImageSource(source: ImageSource): boolean {
  const path = (typeof source === 'string' ? source : source.name).trim().replace(/[?#].*$/s, '');
  return /\.(?:jpe?g|png|gif|bmp|webp)$/i.test(path) && !path.startsWith('data:');
}

/** Saves a picture to the user's photos. */
type SaveImage = (source: ImageSource) => unknown;

/**
 * Shows pictures on the whole screen, starting with `sources[tapped]`. Leaves out all sources that aren't pictures.
 * Does nothing if no picture remains. If the user holds a finger on a picture and confirms the question, `save` is
 * called.
 */
export async function showImageViewer(
  sources: readonly ImageSource[],
  tapped: number,
  save: SaveImage,
): Promise<void> {
  const pictures = sources.filter(isImageSource);
  if (pictures.length === 0) return;
  const first = Math.max(0, pictures.indexOf(sources[tapped] ?? ''));
  await showPopup((close) => ({
    variant: 'full',
    label: t('图片'),
    children: <ImageViewer {...{ pictures, first, save }} close={() => close()} />,
  }));
}

interface ImageViewerProps {
  readonly pictures: readonly ImageSource[];
  readonly first: number;
  readonly save: SaveImage;
  readonly close: () => void;
}

function ImageViewer({ pictures, first, save, close }: ImageViewerProps) {
  const frame = useRef<HTMLDivElement>(null);
  const [at, setAt] = useState(first);
  const { wasLong, fingers } = useLongPress(async () => {
    if (await showConfirm(t('是否保存图片？'))) await save(pictures[at]!);
  });
  useEffect(() => {
    const end = new AbortController();
    const tap = () => wasLong() || close();
    void openSwipe(frame.current!, pictures, first, { tap, turned: setAt, signal: end.signal });
    return () => end.abort();
  }, []);

  return (
    <>
      <div ref={frame} class={css.pictures} {...fingers} />
      <header class={css.bar}>
        <span role="status">
          {at + 1}/{pictures.length}
        </span>
        <Button variant="bare" label={t('关闭')} onTap={close}>
          <Icon of={iconClose} size={18} />
        </Button>
      </header>
    </>
  );
}

interface SwipeEvents {
  readonly tap: () => void;
  readonly turned: (at: number) => void;
  readonly signal: AbortSignal;
}

/** Lets the user swipe between the pictures and zoom in, up to three times the size that fills the screen. */
async function openSwipe(
  frame: HTMLElement,
  pictures: readonly ImageSource[],
  first: number,
  { tap, turned, signal }: SwipeEvents,
): Promise<void> {
  const [{ default: Swipe }] = await Promise.all([import('photoswipe'), import('photoswipe/style.css')]);
  if (signal.aborted) return;
  const swipe = new Swipe({
    // PhotoSwipe needs the size of a picture in advance. Until a picture has loaded, its slide shows a spinner.
    dataSource: pictures.map(() => ({ html: `<i class="${css.ring}"></i>` })),
    index: first,
    appendToEl: frame,
    getViewportSizeFn: () => ({ x: frame.clientWidth, y: frame.clientHeight }),
    showHideAnimationType: 'none',
    bgOpacity: 1,
    maxZoomLevel: ({ fill }) => fill * 3,
    tapAction: tap,
    imageClickAction: tap,
    bgClickAction: tap,
    closeOnVerticalDrag: false,
    pinchToClose: false,
    loop: false,
    escKey: false,
    trapFocus: false,
    returnFocus: false,
    counter: false,
    close: false,
    zoom: false,
    arrowPrev: false,
    arrowNext: false,
  });
  const load = loader(swipe, pictures, signal);
  swipe.on('change', () => {
    turned(swipe.currIndex);
    for (const at of [0, 1, -1]) void load(swipe.currIndex + at);
  });
  signal.addEventListener('abort', () => swipe.destroy());
  swipe.init();
}

function loader(swipe: PhotoSwipe, pictures: readonly ImageSource[], signal: AbortSignal) {
  const asked = new Set<number>();
  return async (at: number): Promise<void> => {
    const source = pictures[at];
    if (!source || asked.has(at)) return;
    asked.add(at);
    const image = new Image();
    image.src = await imageUrl(source, signal);
    const data = await image.decode().then(
      () => ({ src: image.src, width: image.naturalWidth, height: image.naturalHeight }),
      () => ({ html: `<p class="${css.failed}">${t('图片加载失败')}</p>` }),
    );
    if (signal.aborted) return;
    (swipe.options.dataSource as object[])[at] = data;
    swipe.refreshSlideContent(at);
  };
}

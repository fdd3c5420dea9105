import type PhotoSwipe from 'photoswipe';
import { useEffect, useRef, useState } from 'preact/hooks';
import { t } from '#/base/texts';
import { Button } from '../basic/button';
import { addressOf, type ImageSource } from '../basic/image';
import { showOver } from '../basic/over';
import { Picture } from '../basic/picture';
import { iconClose } from '../pictures';
import { useLongPress } from '../text/long_press';
import { ask } from './dialog';
import css from './gallery_view.module.css';

/** Whether an address, a path or a file's name says that it is a picture; attachments may be anything. */
export function isImageSource(source: ImageSource): boolean {
  const path = (typeof source === 'string' ? source : source.name).trim().replace(/[?#].*$/s, '');
  return /\.(?:jpe?g|png|gif|bmp|webp)$/i.test(path) && !path.startsWith('data:');
}

interface PicturesManner {
  /** Offered when a finger rests on a picture. */
  readonly save?: (source: ImageSource) => unknown;
}

/** Shows the pictures among the sources, the tapped one first, over the whole screen; nothing if there are none. */
export async function showPictures(
  sources: readonly ImageSource[],
  tapped: number,
  { save }: PicturesManner = {},
): Promise<void> {
  const pictures = sources.filter(isImageSource);
  if (pictures.length === 0) return;
  const first = Math.max(0, pictures.indexOf(sources[tapped] ?? ''));
  await showOver((close) => ({
    look: 'full',
    label: t('图片'),
    children: <Gallery {...{ pictures, first, save }} close={() => close()} />,
  }));
}

interface GalleryProps extends PicturesManner {
  readonly pictures: readonly ImageSource[];
  readonly first: number;
  readonly close: () => void;
}

function Gallery({ pictures, first, save, close }: GalleryProps) {
  const frame = useRef<HTMLDivElement>(null);
  const [at, setAt] = useState(first);
  const { wasLong, fingers } = useLongPress(async () => {
    if (save && (await ask(t('是否保存图片？')))) await save(pictures[at]!);
  });
  useEffect(() => {
    const end = new AbortController();
    const tap = () => wasLong() || close();
    void openSwipe(frame.current!, pictures, first, { tap, turned: setAt, until: end.signal });
    return () => end.abort();
  }, []);

  return (
    <>
      <div ref={frame} class={css.pictures} {...fingers} />
      <header class={css.bar}>
        <span role="status">
          {at + 1}/{pictures.length}
        </span>
        <Button look="bare" label={t('关闭')} onTap={close}>
          <Picture of={iconClose} size={18} />
        </Button>
      </header>
    </>
  );
}

interface SwipeEvents {
  readonly tap: () => void;
  readonly turned: (at: number) => void;
  readonly until: AbortSignal;
}

/** Pictures to turn and to zoom: from the whole one up to three times the size that fills the screen. */
async function openSwipe(
  frame: HTMLElement,
  pictures: readonly ImageSource[],
  first: number,
  { tap, turned, until }: SwipeEvents,
): Promise<void> {
  const [{ default: Swipe }] = await Promise.all([import('photoswipe'), import('photoswipe/style.css')]);
  if (until.aborted) return;
  const swipe = new Swipe({
    // It wants to know the size of a picture: until one is loaded, its place holds a ring.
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
  const load = loader(swipe, pictures, until);
  swipe.on('change', () => {
    turned(swipe.currIndex);
    for (const at of [0, 1, -1]) void load(swipe.currIndex + at);
  });
  until.addEventListener('abort', () => swipe.destroy());
  swipe.init();
}

function loader(swipe: PhotoSwipe, pictures: readonly ImageSource[], until: AbortSignal) {
  const asked = new Set<number>();
  return async (at: number): Promise<void> => {
    const source = pictures[at];
    if (!source || asked.has(at)) return;
    asked.add(at);
    const image = new Image();
    image.src = await addressOf(source, until);
    const data = await image.decode().then(
      () => ({ src: image.src, width: image.naturalWidth, height: image.naturalHeight }),
      () => ({ html: `<p class="${css.failed}">${t('图片加载失败')}</p>` }),
    );
    if (until.aborted) return;
    (swipe.options.dataSource as object[])[at] = data;
    swipe.refreshSlideContent(at);
  };
}

import type { EmblaCarouselType } from 'embla-carousel';
import type { ComponentChildren } from 'preact';
import { useContext, useEffect, useRef, useState } from 'preact/hooks';
import { PageContext } from '#/navigation/page_scope';
import { isForeground } from '#/platform/device';
import { prefersReducedMotion } from '../basic/popup';
import css from './carousel.module.css';

/** The delay before the swipe library is imported. The rest of the page can load during this time. */
const SETTLING_MS = 1000;

/** Embla's `duration` option: 10 means that a page change takes about 300 ms. */
const TURN = 10;

interface CarouselProps {
  readonly pages: readonly ComponentChildren[];
  /** The aspect ratio: width divided by height. */
  readonly shape: number;
  /** How often the next page is shown automatically, in milliseconds. By default the pages change only by swiping. */
  readonly everyMs?: number;
  readonly label: string;
}

/**
 * Pages that the user swipes through in an endless loop. The automatic change pauses while a finger is down, and while
 * the carousel is not visible.
 */
export function Carousel({ pages, shape, everyMs, label }: CarouselProps) {
  const place = useContext(PageContext);
  const frame = useRef<HTMLElement>(null);
  const [at, setAt] = useState(0);
  const turns =
    everyMs !== undefined &&
    pages.length > 1 &&
    !place.hidden &&
    isForeground.value &&
    !prefersReducedMotion();

  const embla = useRef<EmblaCarouselType>(undefined);
  const held = useRef(false);
  useEffect(() => {
    const left = new AbortController();
    const begin = async () => {
      const { default: Embla } = await import('embla-carousel');
      if (left.signal.aborted) return;
      const own = Embla(frame.current!, { loop: true, duration: TURN });
      own.on('select', () => setAt(own.selectedScrollSnap()));
      own.on('pointerDown', () => void (held.current = true));
      own.on('pointerUp', () => void (held.current = false));
      own.on('scroll', () => {
        // Embla's animation continues until less than a thousandth of a pixel is left. The user can't see the last part
        // of it, so it ends at half a pixel: with a duration of 0, the next frame is the last one.
        const { target, location, scrollBody } = own.internalEngine();
        if (!held.current && Math.abs(target.get() - location.get()) < 0.5) scrollBody.useDuration(0);
      });
      embla.current = own;
      left.signal.addEventListener('abort', () => own.destroy());
    };
    // The first page is visible without the swipe library. So the import waits, and doesn't slow down the start of the
    // page.
    const settled = setTimeout(begin, SETTLING_MS);
    return () => {
      clearTimeout(settled);
      left.abort();
    };
  }, [pages.length]);
  useEffect(() => {
    if (!turns) return undefined;
    const timer = setInterval(() => held.current || embla.current?.scrollNext(), everyMs);
    return () => clearInterval(timer);
  }, [turns, everyMs]);

  return (
    <section ref={frame} class={css.carousel} aria-label={label} aria-roledescription="carousel">
      <div class={css.pages}>
        {pages.map((page, place) => (
          <div key={place} style={{ aspectRatio: shape }} aria-hidden={place !== at}>
            {page}
          </div>
        ))}
      </div>
    </section>
  );
}

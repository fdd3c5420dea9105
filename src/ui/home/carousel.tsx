import type { EmblaCarouselType } from 'embla-carousel';
import type { ComponentChildren } from 'preact';
import { useContext, useEffect, useRef, useState } from 'preact/hooks';
import { PageContext } from '#/navigation/page_scope';
import { isForeground } from '#/platform/device';
import { prefersReducedMotion } from '../basic/popup';
import css from './carousel.module.css';

/** So long does the page around it get to load. */
const SETTLING_MS = 1000;

/** How slowly a page gives way to the next: this much takes some 300 ms. */
const TURN = 10;

interface CarouselProps {
  readonly pages: readonly ComponentChildren[];
  /** Width to height. */
  readonly shape: number;
  /** Turns by itself so often. */
  readonly everyMs?: number;
  readonly label: string;
}

/** Pages to swipe round and round. They rest while a finger lies on them, and while nobody sees them. */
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
      embla.current = own;
      left.signal.addEventListener('abort', () => own.destroy());
    };
    // The first page shows without the code to swipe with, which is in nobody's way then.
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

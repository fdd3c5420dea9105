import type { ReadonlySignal } from '@preact/signals-core';
import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { effect } from '#/state/state';
import css from './tab_bar.module.css';

const MOVE_MS = 300;

interface TabBarProps {
  readonly titles: readonly string[];
  readonly chosen: number;
  readonly onChoose: (at: number) => void;
  /**
   * The scroll position of the panels, also while they move after a tap: 1.5 is halfway between the second and the
   * third panel. The underline follows this position. Without it, the underline has its own animation.
   */
  readonly swiped?: ReadonlySignal<number>;
  /** Whether the tabs are aligned to the start. By default they are spread over the full width. */
  readonly packed?: boolean;
  /** A button at the right end, on top of the scrolling tabs. */
  readonly more?: ComponentChildren;
  /** Whether the tabs have larger names and no background. */
  readonly large?: boolean;
}

/**
 * The names of tabs. The selected tab is always scrolled into view. Selecting a tab changes no widths, so that the
 * other names don't move.
 */
export function TabBar({ titles, chosen, onChoose, swiped, packed, more, large }: TabBarProps) {
  const strip = useRef<HTMLDivElement>(null);
  const before = useRef(chosen);

  useLayoutEffect(() => {
    const { children } = strip.current!;
    const way = middle(children[before.current]) - middle(children[chosen]);
    before.current = chosen;
    if (swiped) return;
    strip.current!.scrollTo({ left: scrolled(strip.current!, chosen), behavior: way ? 'smooth' : 'instant' });
    const mark = children[chosen]!.querySelector('i')!;
    mark.animate([{ transform: `translateX(${way}px)` }, { transform: 'none' }], {
      duration: MOVE_MS,
      easing: 'ease',
    });
  }, [swiped, chosen]);

  useLayoutEffect(
    () =>
      effect(() => {
        if (!swiped) return;
        const part = swiped.value - chosen;
        const { children } = strip.current!;
        const next = Math.max(0, Math.min(chosen + Math.sign(part), children.length - 1));
        const between = (from: number, to: number) => from + (to - from) * Math.abs(part);
        const way = between(0, middle(children[next]) - middle(children[chosen]));
        children[chosen]!.querySelector('i')!.style.transform = `translateX(${way}px)`;
        strip.current!.scrollLeft = between(scrolled(strip.current!, chosen), scrolled(strip.current!, next));
      }),
    [swiped, chosen],
  );
  return (
    <div class={large ? `${css.bar} ${css.large}` : css.bar}>
      <div
        ref={strip}
        class={packed ? `${css.strip} ${css.packed}` : css.strip}
        data-more={!!more}
        role="tablist"
      >
        {titles.map((title, at) => (
          <button
            key={at}
            type="button"
            role="tab"
            aria-selected={at === chosen}
            class={css.tab}
            onClick={() => onChoose(at)}
          >
            <span data-title={title}>{title}</span>
            {at === chosen && <i class={css.mark} />}
          </button>
        ))}
      </div>
      {more && <div class={css.more}>{more}</div>}
    </div>
  );
}

const middle = (tab?: Element) => (tab instanceof HTMLElement ? tab.offsetLeft + tab.offsetWidth / 2 : 0);

/** Returns the scroll position at which a tab is in the middle of the strip, or as close to it as possible. */
function scrolled(strip: HTMLElement, at: number): number {
  const left = middle(strip.children[at]) - strip.clientWidth / 2;
  return Math.max(0, Math.min(left, strip.scrollWidth - strip.clientWidth));
}

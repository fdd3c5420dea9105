import type { ComponentChildren, CSSProperties } from 'preact';
import { useContext, useLayoutEffect, useRef, useState } from 'preact/hooks';
import { PageContext } from '#/navigation/page_scope';
import { type LayerKind, stack } from '#/navigation/stack';
import css from './popup.module.css';

interface PopupProps {
  /** A card in the middle, a sheet from below, a panel from above, a bubble at its anchor, or the whole screen. */
  readonly variant: 'dialog' | 'sheet' | 'panel' | 'bubble' | 'full';
  /** A tap beside it, and for a sheet a pull downwards; without it only its own buttons and the back key leave it. */
  readonly onMaskTap?: (event: MouseEvent) => void;
  /** For screen readers, when it shows no heading. */
  readonly label?: string;
  readonly style?: CSSProperties;
  readonly children: ComponentChildren;
}

/** Nobody reads faster: an earlier tap was meant for what lay there before. */
const READING_MS = 350;

/** What lies over a page: it takes the focus and gives it back, and goes the way it came. */
export function Popup({ variant, onMaskTap, label, style, children }: PopupProps) {
  const over = useRef<HTMLDivElement>(null);
  const box = useRef<HTMLDivElement>(null);
  const place = useContext(PageContext);
  // Asked before a field inside can take it.
  const [before] = useState(() => document.activeElement);
  useLayoutEffect(() => {
    setTimeout(() => over.current?.removeAttribute('data-unread'), READING_MS);
    const heading = label ?? box.current!.querySelector('h2')?.textContent;
    if (heading) box.current!.ariaLabel = heading;
    if (!box.current!.contains(document.activeElement)) box.current!.focus({ preventScroll: true });
    shutBelow();
    if (variant === 'sheet' && onMaskTap) pullDown(box.current!, onMaskTap);
    // Wherever the focus is: a click beside it takes it away.
    const leave = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || event.defaultPrevented || stack.entries.at(-1) !== place) return;
      event.preventDefault(); // for what lies below
      stack.back();
    };
    addEventListener('keydown', leave);
    return () => {
      removeEventListener('keydown', leave);
      animateOut(over.current!.parentElement!);
      queueMicrotask(shutBelow);
      // A button that waited for the answer takes the focus only when it can be tapped again.
      requestAnimationFrame(() => {
        if (before instanceof HTMLElement && document.activeElement === document.body)
          before.focus({ preventScroll: true });
      });
    };
  }, []);

  return (
    <div ref={over} class={css.over} data-look={variant} data-unread style={style}>
      {/* Keys and screen readers have the back key in its place. */}
      <div class={css.shade} onClick={onMaskTap} aria-hidden />
      <div ref={box} class={css[variant]} role="dialog" aria-modal tabIndex={-1}>
        {children}
      </div>
    </div>
  );
}

export type Close<Result> = (result?: Result) => void;

/** Puts something over the page; settles with what it hands to `close`, or with nothing when it is left. */
export function showPopup<Result>(
  view: (close: Close<Result>) => PopupProps,
  kind: LayerKind = 'dialog',
  /** Closes it, whoever looks at it. */
  signal?: AbortSignal,
): Promise<Result | undefined> {
  return stack.show<Result>(kind, (entry) => {
    const close: Close<Result> = (result) => entry.close(result);
    signal?.addEventListener('abort', () => close(), { signal: entry.closeSignal });
    entry.view = () => <Popup {...view(close)} />;
  });
}

/** Whatever lies below the upper modal layer takes neither taps nor focus. */
function shutBelow(): void {
  const layers = [...document.querySelectorAll<HTMLElement>('section[data-kind]')];
  const upper = layers.findLastIndex((layer) => !layer.hidden && layer.querySelector('[aria-modal=true]'));
  layers.forEach((layer, place) => {
    layer.inert = place < upper;
  });
}

/** Who asks the system for less motion gets none. */
export const prefersReducedMotion = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches;

const LEAVING_MS = 300;

/** Shows a layer that is being taken away until it has gone back to where it came from. */
export function animateOut(layer: HTMLElement): void {
  const { left, top, width, height } = layer.getBoundingClientRect();
  // A frame would load its page anew.
  if (width === 0 || prefersReducedMotion() || layer.querySelector('iframe')) return;
  const scrolled = [...layer.querySelectorAll('*')]
    .filter((part) => part.scrollTop > 0 || part.scrollLeft > 0)
    .map((part) => [part, { top: part.scrollTop, left: part.scrollLeft }] as const);
  queueMicrotask(() => {
    const leaving = document.createElement('div');
    leaving.className = css.leaving!;
    Object.assign(leaving.style, {
      left: `${left}px`,
      top: `${top}px`,
      width: `${width}px`,
      height: `${height}px`,
    });
    layer.inert = true;
    leaving.ariaHidden = 'true';
    layer.removeAttribute('data-kind');
    leaving.append(layer);
    document.body.append(leaving);
    for (const [part, place] of scrolled) part.scrollTo({ ...place, behavior: 'instant' });
    setTimeout(() => leaving.remove(), LEAVING_MS);
  });
}

const SETTLING_MS = 150;

/** Lets a finger pull a sheet down and out, but not from where something scrolls or is typed. */
function pullDown(sheet: HTMLElement, leave: (event: MouseEvent) => void): void {
  let from: number | undefined;
  const pulled = (event: PointerEvent) => (from === undefined ? 0 : event.clientY - from);
  const end = () => {
    from = undefined;
    const { translate } = sheet.style;
    sheet.style.translate = '';
    if (translate) sheet.animate({ translate: [translate, '0'] }, SETTLING_MS);
  };
  sheet.addEventListener('pointerdown', (event) => {
    if (!scrollsWithin(sheet, event.target as Element)) from = event.clientY;
  });
  sheet.addEventListener('pointermove', (event) => {
    const way = pulled(event);
    if (way > 10) sheet.setPointerCapture(event.pointerId);
    sheet.style.translate = way > 0 ? `0 ${way}px` : '';
  });
  sheet.addEventListener('pointerup', (event) => {
    if (pulled(event) > Math.min(120, sheet.clientHeight / 3)) leave(event);
    else end();
  });
  sheet.addEventListener('pointercancel', end);
}

function scrollsWithin(outer: Element, part: Element | null): boolean {
  if (!part || part === outer) return false;
  return part.scrollHeight > part.clientHeight + 1 || scrollsWithin(outer, part.parentElement);
}

import type { ComponentChildren, CSSProperties } from 'preact';
import { useContext, useLayoutEffect, useRef } from 'preact/hooks';
import { PageContext } from '#/navigation/page_scope';
import { type LayerKind, stack } from '#/navigation/stack';
import css from './popup.module.css';

interface PopupProps {
  /**
   * The kind of popup. `dialog` is a card in the middle, `sheet` comes from below, `panel` from above. `bubble` stands
   * next to a control, and `full` fills the screen.
   */
  readonly variant: 'dialog' | 'sheet' | 'panel' | 'bubble' | 'full';
  /**
   * Called when the user taps outside the popup, or pulls a sheet down. Without this handler, only the buttons in the
   * popup and the back key close the popup.
   */
  readonly onMaskTap?: (event: MouseEvent) => void;
  /** The name for screen readers. By default the text of the first heading. */
  readonly label?: string;
  readonly style?: CSSProperties;
  readonly children: ComponentChildren;
}

/**
 * How long a new dialog or sheet ignores taps. The user can't have read it yet, so the tap was meant for the content
 * below.
 */
const READING_MS = 350;

/** A dialog, sheet or panel above a page. When it closes, the opening animation runs in reverse. */
export function Popup({ variant, onMaskTap, label, style, children }: PopupProps) {
  const over = useRef<HTMLDivElement>(null);
  const box = useRef<HTMLDivElement>(null);
  const place = useContext(PageContext);
  useLayoutEffect(() => {
    setTimeout(() => over.current?.removeAttribute('data-unread'), READING_MS);
    const heading = label ?? box.current!.querySelector('h2')?.textContent;
    if (heading) box.current!.setAttribute('aria-label', heading);
    if (variant === 'sheet' && onMaskTap) pullDown(box.current!, onMaskTap);
    // Listens on the window, because the focus can be outside the popup. This happens after a click next to the popup.
    const leave = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || event.defaultPrevented || stack.entries.at(-1) !== place) return;
      event.preventDefault(); // tells the popups below to ignore this press of the Escape key
      stack.back();
    };
    addEventListener('keydown', leave);
    return () => {
      removeEventListener('keydown', leave);
      animateOut(over.current!.parentElement!);
    };
  }, []);

  return (
    <div ref={over} class={css.over} data-look={variant} data-unread style={style}>
      {/* The mask over the page. Screen readers ignore it: their users close the popup with the back key or Escape. */}
      <div class={css.shade} onClick={onMaskTap} aria-hidden />
      <div ref={box} class={css[variant]} role="dialog" aria-modal tabIndex={-1}>
        {children}
      </div>
    </div>
  );
}

export type Close<Result> = (result?: Result) => void;

/**
 * Shows a popup over the page. Resolves with the argument of `close`, or with undefined if the user dismisses the
 * popup.
 */
export function showPopup<Result>(
  view: (close: Close<Result>) => PopupProps,
  kind: LayerKind = 'dialog',
  /** The popup closes when this signal aborts. */
  signal?: AbortSignal,
): Promise<Result | undefined> {
  if (signal?.aborted) return Promise.resolve(undefined);
  return stack.show<Result>(kind, (entry) => {
    const close: Close<Result> = (result) => entry.close(result);
    signal?.addEventListener('abort', () => close(), { signal: entry.closeSignal });
    entry.view = () => <Popup {...view(close)} />;
  });
}

/** Returns whether the user has turned off animations in the system settings. */
export const prefersReducedMotion = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches;

const LEAVING_MS = 300;

/** Keeps a layer that is being removed on the screen until its closing animation is over. */
export function animateOut(layer: HTMLElement): void {
  const { left, top, width, height } = layer.getBoundingClientRect();
  // A layer with an iframe has no closing animation. The animation moves the layer in the DOM, and the iframe would
  // load its page again.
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
    leaving.setAttribute('aria-hidden', 'true');
    layer.removeAttribute('data-kind');
    leaving.append(layer);
    document.body.append(leaving);
    for (const [part, place] of scrolled) part.scrollTo({ ...place, behavior: 'instant' });
    setTimeout(() => leaving.remove(), LEAVING_MS);
  });
}

const SETTLING_MS = 150;

/** Lets the user pull a sheet down to close it. A finger on a part that scrolls doesn't pull the sheet. */
function pullDown(sheet: HTMLElement, leave: (event: MouseEvent) => void): void {
  let from: number | undefined;
  const pulled = (event: PointerEvent) => (from === undefined ? 0 : event.clientY - from);
  const end = () => {
    from = undefined;
    const { transform } = sheet.style;
    sheet.style.transform = '';
    if (transform) sheet.animate({ transform: [transform, 'none'] }, SETTLING_MS);
  };
  /**
   * Calls `react` only for the first finger: the distance between two fingers isn't a pull. A mouse selects text, and
   * must not pull the sheet meanwhile.
   */
  const follow = (type: 'pointerdown' | 'pointermove' | 'pointerup', react: (event: PointerEvent) => void) =>
    sheet.addEventListener(type, (event) => {
      if (event.isPrimary && event.pointerType !== 'mouse') react(event);
    });
  follow('pointerdown', (event) => {
    if (!scrollsWithin(sheet, event.target as Element)) from = event.clientY;
  });
  follow('pointermove', (event) => {
    const way = pulled(event);
    if (way > 10) sheet.setPointerCapture(event.pointerId);
    sheet.style.transform = way > 0 ? `translateY(${way}px)` : '';
  });
  follow('pointerup', (event) => {
    if (pulled(event) > Math.min(120, sheet.clientHeight / 3)) leave(event);
    else end();
  });
  sheet.addEventListener('pointercancel', end);
}

function scrollsWithin(outer: Element, part: Element | null): boolean {
  if (!part || part === outer) return false;
  return part.scrollHeight > part.clientHeight + 1 || scrollsWithin(outer, part.parentElement);
}

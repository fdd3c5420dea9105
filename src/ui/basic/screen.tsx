import { useLayoutEffect, useRef } from 'preact/hooks';
import 'preact/compat'; // adds "px" to numbers in styles. `virtua` imports it too, but may load too late
import { brandName } from '#/base/settings';
import { PageContext } from '#/navigation/page_scope';
import { type Entry, stack } from '#/navigation/stack';
import { whenVisible } from '#/platform/device';
import { effect, state } from '#/state/state';
import '../look.css';
import { preventGhostClicks } from './ghost_clicks';
import { animateOut, prefersReducedMotion } from './popup';
import css from './screen.module.css';
import { Spinner } from './spinner';
import { tapWhileScrolling } from './tap_while_scrolling';

const TOAST_MS = 2000;

interface LoadingOptions {
  /** Returns the finished part of the job, from 0 to 1. */
  readonly progress?: () => number;
  /**
   * Whether the back button of the page works while the page is covered. For jobs that only read: leaving the page
   * cancels them. By default false.
   */
  readonly canLeave?: boolean;
  /** The `closeSignal` of the page to cover. By default the current page. */
  readonly signal?: AbortSignal;
}

interface LoadingMask extends LoadingOptions {
  readonly text: string | (() => string);
}

/**
 * The loading mask of one page. The mask is visible only on this page: if the user leaves the page during a payment,
 * the payment continues, but the next page isn't blocked.
 */
interface PageMask extends LoadingMask {
  readonly on: Entry | undefined;
}

class Overlays {
  @state accessor toast = '';
  /** The masks of all pages. If a page has several, the newest one is visible. */
  @state accessor masks: readonly PageMask[] = [];
}
const overlays = new Overlays();
let fading: ReturnType<typeof setTimeout> | undefined;

/** Shows a short message for two seconds. They begin when the app is visible. An empty text shows nothing. */
export function toast(text: string): void {
  if (!text) return;
  overlays.toast = text;
  clearTimeout(fading);
  whenVisible(() => {
    clearTimeout(fading);
    fading = setTimeout(() => {
      overlays.toast = '';
    }, TOAST_MS);
  });
}

/**
 * Covers a page with a loading mask until the returned function is called. Dialogs aren't covered. If `text`
 * and `progress` read observable state, the mask shows each change of the state.
 */
export function showLoading(text: LoadingMask['text'], options?: LoadingOptions): () => void {
  const from = stack.entries.find(({ closeSignal }) => closeSignal === options?.signal);
  const page = [from, from?.owner].find((entry) => entry?.kind === 'page');
  const mine = { text, ...options, on: page ?? stack.page };
  overlays.masks = [...overlays.masks, mine];
  return () => {
    overlays.masks = overlays.masks.filter((other) => other !== mine);
  };
}

/** Covers the current page with a loading mask while a job runs. */
export function withLoading<Result>(
  text: LoadingMask['text'],
  job: Promise<Result>,
  options?: LoadingOptions,
): Promise<Result> {
  return job.finally(showLoading(text, options));
}

/**
 * Called when the user taps a loading mask. If there is a back button below the mask at this position, taps the button.
 */
function tapBackBelow({ clientX, clientY }: MouseEvent): void {
  const below = document.elementsFromPoint(clientX, clientY);
  (below.find((part) => part.matches('[data-back] button')) as HTMLElement | undefined)?.click();
}

/** Renders all layers of the stack, the loading mask and the toast. Covered pages stay rendered, but are hidden. */
export function StackView() {
  useLayoutEffect(() => {
    preventGhostClicks();
    tapWhileScrolling();
  }, []);
  const masks = overlays.masks.filter(({ on }) => on === stack.page);
  const waiting = masks.at(-1);
  const canLeave = masks.every((mask) => mask.canLeave);
  return (
    <main class={css.screen}>
      {stack.entries.map((entry) => (
        <Layer key={entry} entry={entry} />
      ))}
      {waiting && (
        <div class={css.cover} data-can-leave={canLeave} onClick={canLeave ? tapBackBelow : undefined}>
          <Waiting {...waiting} />
        </div>
      )}
      {overlays.toast && (
        <div class={css.toast} role="status">
          {overlays.toast}
        </div>
      )}
    </main>
  );
}

function Waiting({ text, progress }: LoadingMask) {
  const words = typeof text === 'string' ? text : text();
  return (
    <div class={css.waiting} role="status">
      {progress ? <Ring done={progress()} /> : <Spinner size={30} light />}
      {words && <span>{words}</span>}
    </div>
  );
}

const Ring = ({ done }: { readonly done: number }) => (
  <svg class={css.ring} viewBox="0 0 30 30">
    <circle cx="15" cy="15" r="13.5" />
    <circle cx="15" cy="15" r="13.5" pathLength="100" stroke-dasharray={`${done * 100} 100`} />
  </svg>
);

const isTouched = () => matchMedia('(pointer: coarse)').matches;

function Layer({ entry }: { readonly entry: Entry }) {
  const layer = useRef<HTMLElement>(null);
  const focused = useRef<HTMLElement>(undefined);
  const view = entry.view();
  const { hidden } = entry;
  // Pages slide in from the right and leave to the right. The first page only fades in. Dialogs and sheets animate
  // themselves.
  useLayoutEffect(() => {
    if (entry.kind !== 'page' || prefersReducedMotion()) return undefined;
    const own = layer.current!;
    if (entry === stack.entries[0]) {
      own.animate({ opacity: ['0', '1'] }, { duration: 200, easing: 'ease' });
      return undefined;
    }
    own.animate({ transform: ['translateX(100%)', 'none'] }, { duration: 100, easing: 'ease' });
    return () => animateOut(own);
  }, []);
  // A page that becomes visible sets the window title.
  useLayoutEffect(() => {
    if (entry.kind !== 'page' || hidden || !view) return;
    const own = layer.current!;
    const title = own.querySelector('h1')?.textContent;
    document.title = title || brandName();
    if (title) own.setAttribute('aria-label', title);
  }, [hidden, !view]);
  // Only the top layer gets taps and the focus. If the user comes back to a layer, the element that had the focus gets it
  // again. This can be a button that is still disabled, so it can take the focus only after the next render.
  useLayoutEffect(
    () =>
      effect(() => {
        const own = layer.current!;
        own.inert = !entry.isTop;
        if (own.inert || !view) return undefined;
        const next = requestAnimationFrame(() => {
          if (own.contains(document.activeElement)) return;
          const last = focused.current;
          // On a touch screen, a text field doesn't get the focus again, because this would open the keyboard.
          const isWanted = last?.isConnected && !(last.matches('input, textarea') && isTouched());
          const first = own.querySelector<HTMLElement>('[role=dialog]') ?? own;
          (isWanted ? last : first).focus({ preventScroll: true });
        });
        return () => cancelAnimationFrame(next);
      }),
    [!view],
  );
  return (
    <section
      ref={layer}
      onClickCapture={() => stack.beginTap(entry)}
      class={css[entry.kind]}
      data-kind={entry.kind}
      hidden={hidden}
      tabIndex={-1}
      onFocusIn={({ target }) => {
        focused.current = target as HTMLElement;
      }}
    >
      <PageContext.Provider value={entry}>{view}</PageContext.Provider>
    </section>
  );
}

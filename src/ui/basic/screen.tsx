import { useLayoutEffect, useRef } from 'preact/hooks';
import 'preact/compat'; // numbers in styles are pixels; lists bring it too, but they come later or never
import { brandName } from '#/base/settings';
import { PageContext } from '#/navigation/page_scope';
import { type Entry, stack } from '#/navigation/stack';
import { state } from '#/state/state';
import '../look.css';
import { preventGhostClicks } from './ghost_clicks';
import { animateOut, prefersReducedMotion } from './popup';
import css from './screen.module.css';
import { Spinner } from './spinner';

const TOAST_MS = 2000;

interface LoadingMask {
  readonly text: string | (() => string);
  /** How much is done, from 0 to 1. */
  readonly progress?: () => number;
}

/** A payment goes on when its page is left, and must not lock the next one. */
interface PageMask extends LoadingMask {
  readonly on: Entry | undefined;
}

class Overlays {
  @state accessor toast = '';
  /** What the page waits for; the last one shows. */
  @state accessor masks: readonly PageMask[] = [];
}
const overlays = new Overlays();
let fading: ReturnType<typeof setTimeout> | undefined;

/** Shows a line for a moment. */
export function toast(text: string): void {
  if (!text) return;
  overlays.toast = text;
  clearTimeout(fading);
  fading = setTimeout(() => {
    overlays.toast = '';
  }, TOAST_MS);
}

/** Covers the page in sight, but no dialog, until the answer is called. Text and progress may follow the state. */
export function showLoading(text: LoadingMask['text'], done?: LoadingMask['progress']): () => void {
  const mine = { text, progress: done, on: stack.page };
  overlays.masks = [...overlays.masks, mine];
  return () => {
    overlays.masks = overlays.masks.filter((other) => other !== mine);
  };
}

/** Covers the page in sight while a job runs. */
export function withLoading<Result>(
  text: LoadingMask['text'],
  job: Promise<Result>,
  done?: LoadingMask['progress'],
): Promise<Result> {
  return job.finally(showLoading(text, done));
}

/** All that is on the stack, with what lies over it. Whatever the upper page covers stays as it is, out of sight. */
export function StackView() {
  useLayoutEffect(preventGhostClicks, []);
  const waiting = overlays.masks.findLast(({ on }) => on === stack.page);
  return (
    <main class={css.screen}>
      {stack.entries.map((entry) => (
        <Layer key={entry} entry={entry} />
      ))}
      {waiting && (
        <div class={css.cover}>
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
  const isInSight = entry.kind === 'page' && !entry.hidden && !!view;
  // Pages come from the right and go back there, the first one only appears; what lies over them moves by itself.
  useLayoutEffect(() => {
    if (entry.kind !== 'page' || prefersReducedMotion()) return undefined;
    const own = layer.current!;
    if (entry === stack.entries[0]) {
      own.animate({ opacity: ['0', '1'] }, { duration: 200, easing: 'ease' });
      return undefined;
    }
    own.animate({ translate: ['100%', '0'] }, { duration: 100, easing: 'ease' });
    return () => animateOut(own);
  }, []);
  // A page that comes into sight names the window, and has the focus: where it was, when the user comes back.
  useLayoutEffect(() => {
    if (!isInSight) return;
    const own = layer.current!;
    const title = own.querySelector('h1')?.textContent;
    document.title = title || brandName();
    if (title) own.ariaLabel = title;
    if (stack.entries.at(-1) !== entry || own.contains(document.activeElement)) return;
    const last = focused.current;
    // On a phone, a field would bring up the keyboard, which nobody has asked for.
    const isWanted = last?.isConnected && !(last.matches('input, textarea') && isTouched());
    (isWanted ? last : own).focus({ preventScroll: true });
  }, [isInSight]);
  return (
    <section
      ref={layer}
      class={css[entry.kind]}
      data-kind={entry.kind}
      hidden={entry.hidden}
      tabIndex={-1}
      onFocusIn={({ target }) => {
        focused.current = target as HTMLElement;
      }}
    >
      <PageContext.Provider value={entry}>{view}</PageContext.Provider>
    </section>
  );
}

import { useContext, useLayoutEffect, useRef } from 'preact/hooks';
import { PageContext } from '#/navigation/page_scope';
import { stack } from '#/navigation/stack';
import type { Rect } from '#/platform/host';
import { effect } from '#/state/state';
import { CloseButton } from '../basic/close_button';
import css from './web_area.module.css';

interface WebAreaProps {
  /** The loading progress of the web page, from 0 to 1. */
  readonly progress: number;
  /**
   * Called with the area for the web page whenever it changes, or with `null` while something covers the area. The host
   * draws the web page there.
   */
  readonly onPlace: (place: Rect | null) => void;
}

/** The part of a page on which the host draws a web page. */
export function WebArea({ progress, onPlace }: WebAreaProps) {
  const view = useRef<HTMLDivElement>(null);
  const here = useContext(PageContext);
  useLayoutEffect(() => {
    let covered = false;
    const put = () => onPlace(covered ? null : placeOf(view.current!));
    const observer = new ResizeObserver(put);
    observer.observe(view.current!);
    const end = effect(() => {
      covered = stack.entries.at(-1) !== here;
      put();
    });
    return () => {
      end();
      observer.disconnect();
    };
  }, []);
  return (
    <div ref={view} class={css.view} data-web data-fills>
      {progress < 1 && <i class={css.progress} style={{ width: `${progress * 100}%` }} />}
    </div>
  );
}

/**
 * Returns the position of the area after the page transition. `getBoundingClientRect` would return its current
 * position, which still changes during the transition.
 */
function placeOf(view: HTMLElement): Rect {
  let [left, top] = [0, 0];
  for (let part: Element | null = view; part instanceof HTMLElement; part = part.offsetParent) {
    left += part.offsetLeft;
    top += part.offsetTop;
  }
  return { left, top, width: view.offsetWidth, height: view.offsetHeight };
}

interface WebTitleProps {
  readonly title: string;
  /**
   * Called when the user closes the whole page. The back button is different: it first goes back in the history of the
   * web page.
   */
  readonly onClose: () => unknown;
}

const SHORT = 10;

export const WebTitle = ({ title, onClose }: WebTitleProps) => (
  <div class={css.head} data-closable>
    <CloseButton onTap={onClose} />
    <h1 class={css.title} data-long={title.length > SHORT}>
      <span>{title}</span>
      <span aria-hidden>{title}</span>
    </h1>
  </div>
);

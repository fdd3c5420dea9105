import { useContext, useEffect, useLayoutEffect, useRef, useState } from 'preact/hooks';
import { PageContext } from '#/navigation/page_scope';
import { isForeground } from '#/platform/device';
import { prefersReducedMotion } from '../basic/popup';
import css from './text_ticker.module.css';

const STAY_MS = 4000;
const MOVE = { duration: 800, easing: 'cubic-bezier(0.4, 0, 0.2, 1)', fill: 'forwards' } as const;

/**
 * A single line that shows several texts in turn. Each text scrolls up to make room for the next text. The animation
 * pauses while a finger is down, and while the text is not visible.
 */
export function TextTicker({ of: texts }: { readonly of: readonly string[] }) {
  const place = useContext(PageContext);
  const strip = useRef<HTMLDivElement>(null);
  const move = useRef<Animation>(undefined);
  const held = useRef(false);
  const [turn, setTurn] = useState(0);
  const moves = texts.length > 1 && !place.hidden && isForeground.value;

  useEffect(() => {
    if (!moves) return undefined;
    const timer = setInterval(() => {
      if (held.current) return;
      const turnOver = () => setTurn((before) => before + 1);
      if (prefersReducedMotion()) turnOver();
      else {
        move.current = strip.current!.animate(
          [{ transform: 'none' }, { transform: 'translateY(-50%)' }],
          MOVE,
        );
        move.current.onfinish = turnOver;
      }
    }, STAY_MS);
    return () => clearInterval(timer);
  }, [moves]);
  useLayoutEffect(() => move.current?.cancel(), [turn]);

  if (texts.length === 0) return null;
  const at = turn % texts.length;
  const hold = (on: boolean) => () => {
    held.current = on;
  };
  return (
    <div
      class={css.notices}
      onPointerDown={hold(true)}
      onPointerUp={hold(false)}
      onPointerCancel={hold(false)}
      onPointerLeave={hold(false)}
    >
      <div ref={strip}>
        <p>{texts[at]}</p>
        {texts.length > 1 && <p aria-hidden>{texts[(at + 1) % texts.length]}</p>}
      </div>
    </div>
  );
}

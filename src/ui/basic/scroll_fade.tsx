import type { ComponentChildren } from 'preact';
import { useEffect, useRef, useState } from 'preact/hooks';
import { iconUnfold } from '../pictures';
import { Icon } from './icon';
import css from './scroll_fade.module.css';

interface ScrollFadeProps {
  readonly class?: string;
  /**
   * Whether an arrow at the lower edge also shows that the content continues. Set it for lists of choices: otherwise,
   * the last visible choice could look like the end of the list.
   */
  readonly arrow?: boolean;
  readonly children: ComponentChildren;
}

/**
 * Makes its content scrollable if there is too little space. The lower edge fades out until the user has scrolled to
 * the end.
 */
export function ScrollFade({ class: name = '', arrow, children }: ScrollFadeProps) {
  const end = useRef<HTMLElement>(null);
  const [goesOn, setGoesOn] = useState(false);
  useEffect(() => {
    const seen = new IntersectionObserver((changes) => setGoesOn(!changes.at(-1)!.isIntersecting), {
      root: end.current!.parentElement,
      rootMargin: '0px 0px 2px',
    });
    seen.observe(end.current!);
    return () => seen.disconnect();
  }, []);
  return (
    <>
      <div class={`${css.box} ${name}`} data-goes-on={goesOn}>
        {children}
        <i ref={end} class={css.end} />
      </div>
      {arrow && goesOn && (
        <div class={css.arrow}>
          <Icon of={iconUnfold} size={16} />
        </div>
      )}
    </>
  );
}

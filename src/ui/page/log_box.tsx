import { useLayoutEffect, useRef } from 'preact/hooks';
import css from './log_box.module.css';

/** Log output for developers. It scrolls to the last line. */
export function LogBox({ text }: { readonly text: string }) {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    box.current!.scrollTo({ top: box.current!.scrollHeight, behavior: 'smooth' });
  }, [text]);
  return (
    <div ref={box} class={css.box}>
      {text}
    </div>
  );
}

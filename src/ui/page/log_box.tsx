import { useLayoutEffect, useRef } from 'preact/hooks';
import css from './log_box.module.css';

/** Lines as they come, with the last one in sight. For developers. */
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

import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import css from './expandable_text.module.css';

/** A notice above the content of a page. A long text is cut after two lines until the user taps it. */
export function ExpandableText({ children }: { readonly children: string }) {
  const text = useRef<HTMLDivElement>(null);
  const [long, setLong] = useState(false);
  const [open, setOpen] = useState(false);
  useLayoutEffect(() => {
    const { lineHeight } = getComputedStyle(text.current!);
    setLong(text.current!.clientHeight > 2 * parseFloat(lineHeight));
  }, [children]);
  const folded = long && !open;
  return (
    <button
      type="button"
      class={css.notice}
      data-folded={folded}
      disabled={!long}
      onClick={() => setOpen(!open)}
    >
      {/* The key gives the folded text a new element. The old one may be scrolled down. */}
      <div ref={text} key={String(folded)}>
        {folded && (
          <span class={css.more}>
            ...<b>{t('查看更多')}</b>
          </span>
        )}
        {children}
      </div>
    </button>
  );
}

import type { ComponentChildren } from 'preact';
import { useRef, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { Artwork } from '../page/artwork';
import { iconSearch, iconUnfold } from '../pictures';
import css from './home_frame.module.css';

/** Over so many pixels of scrolling the bar becomes one line. */
const COLLAPSING_PX = 44;

interface HomeFrameProps {
  /** Of the site. */
  readonly name: string;
  readonly hint: string;
  readonly onSearch: () => unknown;
  /** Two pictures of 24 pixels to tap. */
  readonly icons: ComponentChildren;
  readonly children: ComponentChildren;
}

/**
 * The page that greets: over artwork stand the site's name, the search box and two icons. While the content is scrolled,
 * the name goes and the box makes room for the icons; from then on they stay in sight.
 */
export function HomeFrame({ name, hint, onSearch, icons, children }: HomeFrameProps) {
  const bar = useRef<HTMLElement>(null);
  const collapse = ({ currentTarget }: Event) => {
    if (!bar.current) return; // on the way out
    const { scrollTop } = currentTarget as Element;
    const part = Math.max(0, Math.min(scrollTop / COLLAPSING_PX, 1));
    bar.current.style.setProperty('--part', String(part));
    bar.current.dataset.collapsed = String(scrollTop > COLLAPSING_PX);
  };
  return (
    <div class={css.home}>
      <div class={css.art}>
        <Artwork variant="art" height={266} dot={[81, 22]} />
      </div>
      <div class={css.content} onScroll={collapse}>
        <header ref={bar} class={css.bar}>
          <h1>{name}</h1>
          <div class={css.icons}>{icons}</div>
          <button type="button" class={css.search} onClick={onSearch}>
            <Icon of={iconSearch} size={22} />
            <span>{hint}</span>
          </button>
        </header>
        {children}
      </div>
    </div>
  );
}

/** The white part of the page, below the artwork. */
export const HomeContent = ({ children }: { readonly children: ComponentChildren }) => (
  <div class={css.white}>{children}</div>
);

interface Counter {
  readonly text: string;
  readonly count: number | undefined;
  readonly onTap: () => unknown;
}

/** Counters on the artwork, folded to one row of four. Pulling the page down at its top unfolds them. */
export function QuickAccess({ of: counters }: { readonly of: readonly Counter[] }) {
  const [expanded, setExpanded] = useState(false);
  const finger = useRef(0);

  const follow = ({ currentTarget, touches: [touch] }: TouchEvent) => {
    const way = touch!.clientY - finger.current;
    finger.current = touch!.clientY;
    const { scrollTop, scrollHeight, clientHeight } = (currentTarget as Element).parentElement!;
    if (way > 0 && scrollTop === 0) setExpanded(true);
    else if (way < 0 && scrollHeight <= clientHeight) setExpanded(false);
  };
  return (
    <section
      class={css.quick}
      data-expanded={expanded}
      onTouchStart={({ touches: [touch] }) => {
        finger.current = touch!.clientY;
      }}
      onTouchMove={follow}
    >
      {counters.map(({ text, count = '-', onTap }) => (
        <Button key={text} variant="bare" onTap={onTap}>
          <b style={{ '--letters': String(count).length }}>{count}</b>
          {text}
        </Button>
      ))}
      <button
        type="button"
        class={css.fold}
        aria-expanded={expanded}
        aria-label={expanded ? t('收起') : t('展开')}
        onClick={() => setExpanded(!expanded)}
      >
        <Icon of={iconUnfold} size={14} />
      </button>
    </section>
  );
}

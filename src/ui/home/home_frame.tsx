import type { ComponentChildren } from 'preact';
import { useRef, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { Artwork } from '../page/artwork';
import { iconSearch, iconUnfold } from '../pictures';
import css from './home_frame.module.css';

/** When the user has scrolled down by this many pixels, the top bar is collapsed to one line. */
const COLLAPSING_PX = 44;

interface HomeFrameProps {
  /** The name of the site. */
  readonly name: string;
  readonly hint: string;
  readonly onSearch: () => unknown;
  /** Two icon buttons with 24 px icons. */
  readonly icons: ComponentChildren;
  readonly children: ComponentChildren;
}

/**
 * The layout of the home page: the site's name, the search box and two icons on top of artwork. While the user scrolls
 * down, the name fades out and the search box shrinks to make room for the icons. After that, the search box and the
 * icons stay at the top.
 */
export function HomeFrame({ name, hint, onSearch, icons, children }: HomeFrameProps) {
  const bar = useRef<HTMLElement>(null);
  const collapse = ({ currentTarget }: Event) => {
    if (!bar.current) return; // a closed page still sends scroll events during its closing animation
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

/** Counters on the artwork, collapsed to one row of four. Pulling down at the top of the page expands them. */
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

import type { ComponentChildren } from 'preact';
import { useContext, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { PageContext } from '#/navigation/page_scope';
import { stack } from '#/navigation/stack';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { Footer } from '../basic/layout';
import { Spinner } from '../basic/spinner';
import {
  iconArrowRoundLeft,
  iconCaution,
  iconClose,
  iconInfo,
  iconSearch,
  iconSelectOnCircleFill,
} from '../pictures';
import { Field } from '../text/field';
import { type OnLink, SafeHtml } from '../text/safe_html';
import { Text } from '../text/text';
import css from './page.module.css';

export interface BarAction {
  readonly text: string;
  /** Shown in place of the text. */
  readonly picture?: string;
  readonly onTap: () => unknown;
  /** Keeps its place, so that nothing beside it moves. */
  readonly hidden?: boolean;
}

export interface PageProps {
  /** A title, or something in its place such as a `SearchBox`. */
  readonly title: ComponentChildren;
  /** In place of the arrow that leads back, such as a `Logo`. */
  readonly start?: ComponentChildren;
  /** At the right end of the bar. */
  readonly action?: BarAction;
  /** In place of an action, such as a `Menu`. */
  readonly end?: ComponentChildren;
  /** Shows in its place that something runs. */
  readonly loading?: boolean;
  /** Stays in sight below the rest. */
  readonly bottom?: ComponentChildren;
  /** Artwork from the upper edge of the screen on, behind the bar and the content. */
  readonly background?: ComponentChildren;
  /** What lies behind is dark in both brands: title and arrow are white. */
  readonly light?: boolean;
  /** Its bar is in the colour of the brand. */
  readonly brand?: boolean;
  /** Has a white ground, for fields that stand on it by themselves. */
  readonly white?: boolean;
  readonly children?: ComponentChildren;
}

export function Page(page: PageProps) {
  const { title, start, action, end, loading, bottom, background, light, brand, white, children } = page;
  return (
    <>
      {background && <div class={css.behind}>{background}</div>}
      <header class={css.bar} data-over={!!background} data-light={light || brand} data-brand={brand}>
        {start ? <div class={css.start}>{start}</div> : <BackButton />}
        {typeof title === 'string' ? <h1 class={css.title}>{title}</h1> : title}
        {loading && !action && (
          <div class={css.busy}>
            <Spinner size={15} light={light || brand} />
          </div>
        )}
        {end && <div class={css.action}>{end}</div>}
        {action && (
          <div class={css.action} style={{ visibility: action.hidden ? 'hidden' : undefined }}>
            <Button variant="bare" onTap={action.onTap} label={action.text}>
              {action.picture ? <Icon of={action.picture} size={24} /> : action.text}
            </Button>
          </div>
        )}
      </header>
      <div class={white ? `${css.body} ${css.white}` : css.body}>{children}</div>
      {bottom && <Footer>{bottom}</Footer>}
    </>
  );
}

export const BackButton = () => (
  <div class={css.back} data-back>
    {!useContext(PageContext).isRoot && (
      <Button variant="bare" onTap={() => stack.back()} label={t('返回')}>
        <Icon of={iconArrowRoundLeft} />
      </Button>
    )}
  </div>
);

/** The colours of text and links, and the mark. */
const TIPS = {
  warning: ['warning', 'warning', iconCaution],
  hint: ['link', 'link', iconInfo],
  quiet: ['subtitle', 'link', iconInfo],
  success: ['success-text', 'link', iconSelectOnCircleFill],
} as const;

interface TipProps {
  /** A `hint` is blue, and no caution; a `quiet` one is grey, for what is merely so; `success` says that all is well. */
  readonly kind?: keyof typeof TIPS;
  /** Cannot be closed. */
  readonly persistent?: boolean;
  readonly onLink?: OnLink;
  /** May hold links. */
  readonly children: string;
}

/** A hint above a page's content, which the user can close for as long as the page is open. */
export function Tip({ kind = 'warning', persistent, onLink, children }: TipProps) {
  // By their texts: another tip may stand in the same place later.
  const [closed, setClosed] = useState<readonly string[]>([]);
  if (closed.includes(children)) return null;
  const [tone, linkTone, picture] = TIPS[kind];
  return (
    <div class={`${css.tip} ${css[kind]}`}>
      <Icon of={picture} size={16} />
      <SafeHtml text={children} size={12} lineHeight={18} {...{ tone, linkTone, onLink }} />
      {!persistent && (
        <Button variant="bare" onTap={() => setClosed([...closed, children])} label={t('关闭')}>
          <Icon of={iconClose} size={14} />
        </Button>
      )}
    </div>
  );
}

interface SearchBoxProps {
  readonly text: string;
  readonly placeholder: string;
  /** Opens the search, when the box is not typed into. */
  readonly onTap?: () => unknown;
  readonly onInput?: (text: string) => void;
  readonly onEnter?: () => unknown;
  /** Takes the keyboard when it appears. */
  readonly autoFocus?: boolean;
  /** Drops down from the bar for as long as the box is used, such as `Suggestions`. */
  readonly below?: ComponentChildren;
}

/** Stands in the bar in place of a title: a field, or what looks like one and opens the search. */
export function SearchBox({ text, placeholder, onTap, onInput, onEnter, autoFocus, below }: SearchBoxProps) {
  const icon = <Icon of={iconSearch} size={18} />;
  return (
    <div class={css.search}>
      {onInput ? (
        <Field
          variant="bare"
          value={text}
          placeholder={placeholder}
          before={icon}
          enter="search"
          clearable
          {...{ onInput, onEnter, autoFocus }}
        />
      ) : (
        <Button variant="bare" onTap={onTap} label={t('搜索')}>
          {icon}
          <Text tone={text ? 'title' : 'hint'} ellipsis grow>
            {text || placeholder}
          </Text>
        </Button>
      )}
      {below && <div class={css.below}>{below}</div>}
    </div>
  );
}

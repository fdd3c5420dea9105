import type { ComponentChildren } from 'preact';
import { useContext, useState } from 'preact/hooks';
import { t } from '#/base/texts';
import { Here } from '#/navigation/place';
import { stack } from '#/navigation/stack';
import { Button } from '../basic/button';
import { Bottom } from '../basic/layout';
import { Picture } from '../basic/picture';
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
import { Formatted, type OnLink } from '../text/formatted';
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
  readonly busy?: boolean;
  /** Stays in sight below the rest. */
  readonly bottom?: ComponentChildren;
  /** Artwork from the upper edge of the screen on, behind the bar and the content. */
  readonly behind?: ComponentChildren;
  /** What lies behind is dark in both brands: title and arrow are white. */
  readonly light?: boolean;
  /** Its bar is in the colour of the brand. */
  readonly brand?: boolean;
  /** Has a white ground, for fields that stand on it by themselves. */
  readonly white?: boolean;
  readonly children?: ComponentChildren;
}

export function Page(page: PageProps) {
  const { title, start, action, end, busy, bottom, behind, light, brand, white, children } = page;
  return (
    <>
      {behind && <div class={css.behind}>{behind}</div>}
      <header class={css.bar} data-over={!!behind} data-light={light || brand} data-brand={brand}>
        {start ? <div class={css.start}>{start}</div> : <BackButton />}
        {typeof title === 'string' ? <h1 class={css.title}>{title}</h1> : title}
        {busy && !action && (
          <div class={css.busy}>
            <Spinner size={15} light={light || brand} />
          </div>
        )}
        {end && <div class={css.action}>{end}</div>}
        {action && (
          <div class={css.action} style={{ visibility: action.hidden ? 'hidden' : undefined }}>
            <Button look="bare" onTap={action.onTap} label={action.text}>
              {action.picture ? <Picture of={action.picture} size={24} /> : action.text}
            </Button>
          </div>
        )}
      </header>
      <div class={white ? `${css.body} ${css.white}` : css.body}>{children}</div>
      {bottom && <Bottom>{bottom}</Bottom>}
    </>
  );
}

export const BackButton = () => (
  <div class={css.back} data-back>
    {!useContext(Here).first && (
      <Button look="bare" onTap={() => stack.back()} label={t('返回')}>
        <Picture of={iconArrowRoundLeft} />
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
  readonly stays?: boolean;
  readonly onLink?: OnLink;
  /** May hold links. */
  readonly children: string;
}

/** A hint above a page's content, which the user can close for as long as the page is open. */
export function Tip({ kind = 'warning', stays, onLink, children }: TipProps) {
  // By their texts: another tip may stand in the same place later.
  const [closed, setClosed] = useState<readonly string[]>([]);
  if (closed.includes(children)) return null;
  const [tone, linkTone, picture] = TIPS[kind];
  return (
    <div class={`${css.tip} ${css[kind]}`}>
      <Picture of={picture} size={16} />
      <Formatted text={children} size={12} line={18} {...{ tone, linkTone, onLink }} />
      {!stays && (
        <Button look="bare" onTap={() => setClosed([...closed, children])} label={t('关闭')}>
          <Picture of={iconClose} size={14} />
        </Button>
      )}
    </div>
  );
}

interface SearchBoxProps {
  readonly text: string;
  readonly hint: string;
  /** Opens the search, when the box is not typed into. */
  readonly onTap?: () => unknown;
  readonly onInput?: (text: string) => void;
  readonly onEnter?: () => unknown;
  /** Takes the keyboard when it appears. */
  readonly first?: boolean;
  /** Drops down from the bar for as long as the box is used, such as `Suggestions`. */
  readonly below?: ComponentChildren;
}

/** Stands in the bar in place of a title: a field, or what looks like one and opens the search. */
export function SearchBox({ text, hint, onTap, onInput, onEnter, first, below }: SearchBoxProps) {
  const icon = <Picture of={iconSearch} size={18} />;
  return (
    <div class={css.search}>
      {onInput ? (
        <Field
          look="bare"
          value={text}
          hint={hint}
          before={icon}
          enter="search"
          clear
          {...{ onInput, onEnter, first }}
        />
      ) : (
        <Button look="bare" onTap={onTap} label={t('搜索')}>
          {icon}
          <Text tone={text ? 'title' : 'hint'} short grow>
            {text || hint}
          </Text>
        </Button>
      )}
      {below && <div class={css.below}>{below}</div>}
    </div>
  );
}

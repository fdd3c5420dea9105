import type { ComponentChildren } from 'preact';
import { useContext, useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import { PageContext, pageTitles } from '#/navigation/page_scope';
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
import { Field, type FieldProps } from '../text/field';
import { keepTogether } from '../text/keep_together';
import { type OnLink, SafeHtml } from '../text/safe_html';
import { Text } from '../text/text';
import css from './page.module.css';

export interface BarAction {
  readonly text: string;
  /** An icon that the button shows instead of its text. */
  readonly picture?: string;
  readonly onTap: () => unknown;
  /** Whether the button is invisible. It still takes up its space, so that nothing next to it moves. */
  readonly hidden?: boolean;
}

export interface PageProps {
  /** The title: a text, or an element such as a `SearchBox`. */
  readonly title: ComponentChildren;
  /** An element that replaces the back button, such as a `Logo`. */
  readonly start?: ComponentChildren;
  /** The button at the right end of the top bar. */
  readonly action?: BarAction;
  /** An element at the right end of the top bar, such as a `Menu`. Used instead of `action`. */
  readonly end?: ComponentChildren;
  /** Whether a spinner is shown in the top bar. It is hidden if there is an `action`. */
  readonly loading?: boolean;
  /** An element that stays visible at the bottom of the page. */
  readonly bottom?: ComponentChildren;
  /** Artwork behind the top bar and the content. It starts at the upper edge of the screen. */
  readonly background?: ComponentChildren;
  /** Whether the background is dark in both brands: the title and the back button are white then. */
  readonly light?: boolean;
  /** Whether the top bar has the colour of the brand. */
  readonly brand?: boolean;
  /** Whether the page has a white background, for fields that aren't on a card. */
  readonly white?: boolean;
  readonly children?: ComponentChildren;
}

export function Page(page: PageProps) {
  const { title, start, action, end, loading, bottom, background, light, brand, white, children } = page;
  const { closeSignal } = useContext(PageContext);
  if (typeof title === 'string') pageTitles.set(closeSignal, title);
  return (
    <>
      {background && <div class={css.behind}>{background}</div>}
      <header class={css.bar} data-over={!!background} data-light={light || brand} data-brand={brand}>
        {start ? <div class={css.start}>{start}</div> : <BackButton />}
        {typeof title === 'string' ? <h1 class={css.title}>{keepTogether(title)}</h1> : title}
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
      <div class={white ? `${css.body} ${css.white}` : css.body} data-bottom={!!bottom}>
        {children}
      </div>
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

/** For each kind of tip: the colour of the text, the colour of its links, and the icon. */
const TIPS = {
  warning: ['warning', 'warning', iconCaution],
  hint: ['link', 'link', iconInfo],
  quiet: ['subtitle', 'link', iconInfo],
  success: ['success-text', 'link', iconSelectOnCircleFill],
} as const;

interface TipProps {
  /**
   * The kind of message. `warning` is the default. `hint` is blue, for advice. `quiet` is grey, for plain information.
   * `success` says that everything is fine.
   */
  readonly kind?: keyof typeof TIPS;
  /** Whether the user can't close the tip. */
  readonly persistent?: boolean;
  readonly onLink?: OnLink;
  /** A text or HTML, which may contain links. */
  readonly children: string;
}

/** A message above the content of a page. Once the user has closed it, it stays hidden until the page is closed. */
export function Tip({ kind = 'warning', persistent, onLink, children }: TipProps) {
  // Remembers the closed texts, because the same component may show another text later.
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
  /** A list below the search box, such as `Suggestions`. Visible while the box has the focus. */
  readonly below?: ComponentChildren;
}
/** A search box in which the user types directly. */
type TypedSearch = Pick<FieldProps, 'kind' | 'onInput' | 'onEnter' | 'autoFocus'>;
/** A search box that opens another view for the search. */
interface TappedSearch {
  readonly onTap: () => unknown;
}

/**
 * The search box in the top bar, in place of a title. With `onInput` it is a text field. Otherwise it is a button that
 * looks like one.
 */
export function SearchBox({
  text,
  placeholder,
  below,
  ...search
}: SearchBoxProps & (TypedSearch | TappedSearch)) {
  const icon = <Icon of={iconSearch} size={18} />;
  return (
    <div class={css.search}>
      {'onInput' in search ? (
        <Field
          variant="bare"
          value={text}
          placeholder={placeholder}
          before={icon}
          enter={search.onEnter && 'search'}
          clearable
          {...search}
        />
      ) : (
        <Button variant="bare" onTap={search.onTap} label={t('搜索')}>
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

import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { type Choices, entriesOf } from '../basic/choices';
import { Icon } from '../basic/icon';
import type { Close } from '../basic/popup';
import { ScrollFade } from '../basic/scroll_fade';
import { followLink } from '../text/links';
import { type OnLink, SafeHtml } from '../text/safe_html';
import { showModal } from './dialog';
import { DialogFrame, DialogTitle } from './frame';
import css from './sheet.module.css';

/** The optional properties of a `SheetItem`. */
interface Extras {
  /** Whether the user can't choose the item. `note` says why. */
  readonly disabled?: boolean;
  readonly note?: string;
  /** A button at the end of the item. A tap on it doesn't close the sheet. */
  readonly icon?: { readonly picture: string; readonly label: string; readonly onTap: () => unknown };
}

/** An item in a list of choices. The `choices` in a server reply have the same form. */
export interface SheetItem<Choice> extends Extras {
  readonly value: Choice;
  readonly label: ComponentChildren;
}
export type SheetChoices<Choice> = Choices<Choice, ComponentChildren, Extras>;

interface ActionSheetOptions<Choice> {
  readonly title?: string;
  readonly chosen?: Choice;
  /** The maximum height of a sheet without a title. By default a little over half of the screen. */
  readonly maxHeight?: `${number}vh`;
}

/**
 * Lets the user choose an item. Resolves with the value of the item, or with undefined if the user closes the sheet.
 */
export function showActionSheet<Choice>(
  choices: SheetChoices<Choice>,
  { title, chosen, maxHeight }: ActionSheetOptions<Choice> = {},
): Promise<Choice | undefined> {
  const entries = entriesOf(choices);
  return showModal<Choice>('sheet', (close) => (
    <div class={css.choices} style={{ '--entries': entries.length, '--most': maxHeight }}>
      {title && <DialogTitle>{title}</DialogTitle>}
      <ScrollFade class={css.items} arrow>
        {entries.map((item, place) => (
          <Item key={place} {...item} chosen={chosen !== undefined && item.value === chosen} close={close} />
        ))}
      </ScrollFade>
      <button type="button" class={css.leave} onClick={() => close()}>
        {t('取消')}
      </button>
    </div>
  ));
}

interface ItemProps<Choice> extends SheetItem<Choice> {
  readonly chosen: boolean;
  readonly close: Close<Choice>;
}

const Item = <Choice,>({ value, label, disabled, note, icon, chosen, close }: ItemProps<Choice>) => (
  <div class={css.item} data-chosen={chosen}>
    <button type="button" disabled={disabled} aria-pressed={chosen} onClick={() => close(value)}>
      <span>{label}</span>
      {disabled && note && <small>{note}</small>}
    </button>
    {icon && (
      <Button variant="bare" label={icon.label} onTap={icon.onTap}>
        <Icon of={icon.picture} size={18} />
      </Button>
    )}
  </div>
);

interface SheetOptions {
  /**
   * The height in pixels, or as a part of the screen height, such as "60vh". "content" makes the sheet as high as its
   * content. By default, the sheet is a little over half as high as the screen.
   */
  readonly height?: number | `${number}vh` | 'content';
  readonly ground?: boolean;
}

/**
 * Shows a view in a sheet with a title. Resolves with the argument of `close`, or with undefined if the user closes the
 * sheet.
 */
export function showSheet<Result>(
  title: string,
  view: (close: Close<Result>) => ComponentChildren,
  { height, ground }: SheetOptions = {},
): Promise<Result | undefined> {
  return showModal<Result>(
    'sheet',
    (close) => (
      <DialogFrame
        title={title}
        ground={ground}
        onClose={() => close()}
        height={height === 'content' ? undefined : (height ?? '56.25vh')}
      >
        {view(close)}
      </DialogFrame>
    ),
    { label: title },
  );
}

interface TipsOptions {
  readonly onLink?: OnLink;
  /** Whether a tap on a link closes the sheet. For links that open another page. */
  readonly closesOnLink?: boolean;
  /** Buttons below the text. By default there are none. */
  readonly bottom?: (close: Close<boolean>) => ComponentChildren;
}

/**
 * Shows tips in a sheet: a text of the server, or a view. Resolves with what the buttons in `bottom` pass to `close`,
 * or with undefined if the user closes the sheet.
 */
export const showTips = (
  tips: ComponentChildren,
  { onLink = followLink, closesOnLink, bottom }: TipsOptions = {},
): Promise<boolean | undefined> =>
  showModal<boolean>('sheet', (close) => (
    <DialogFrame title={t('温馨提示')} onClose={() => close()} height={450} bottom={bottom?.(close)}>
      {typeof tips === 'string' ? (
        <div class={css.tips}>
          <SafeHtml
            text={tips}
            onLink={(...link) => {
              if (closesOnLink) close();
              return onLink(...link);
            }}
          />
        </div>
      ) : (
        tips
      )}
    </DialogFrame>
  ));

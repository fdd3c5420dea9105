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

/** What an entry may have beside its text. */
interface Extras {
  /** Cannot be chosen; the note says why. */
  readonly disabled?: boolean;
  readonly note?: string;
  /** Does something of its own, while the sheet stays. */
  readonly icon?: { readonly picture: string; readonly label: string; readonly onTap: () => unknown };
}

/** One entry of a list to choose from; `choices` of a server's reply are such entries too. */
export interface SheetItem<Choice> extends Extras {
  readonly value: Choice;
  readonly label: ComponentChildren;
}
export type SheetChoices<Choice> = Choices<Choice, ComponentChildren, Extras>;

interface ActionSheetOptions<Choice> {
  readonly title?: string;
  readonly chosen?: Choice;
}

/** Lets the user choose one; settles with what it stands for, or with nothing when it is left. */
export function showActionSheet<Choice>(
  choices: SheetChoices<Choice>,
  { title, chosen }: ActionSheetOptions<Choice> = {},
): Promise<Choice | undefined> {
  return showModal<Choice>('sheet', (close) => (
    <div class={css.choices}>
      {title && <DialogTitle>{title}</DialogTitle>}
      <ScrollFade class={css.items} arrow>
        {entriesOf(choices).map((item, place) => (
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
  /** In pixels or parts of the screen; "content" is as high as what it holds. */
  readonly height?: number | `${number}vh` | 'content';
  readonly ground?: boolean;
}

/** Shows a view in a sheet, a little over half the screen high. */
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
  /** A link leads away from here: tapped, it closes the sheet. */
  readonly closesOnLink?: boolean;
  /** Answers below the text. */
  readonly bottom?: (close: Close<boolean>) => ComponentChildren;
}

/** Shows tips in a sheet: a text of the server, or a view; settles with what the answers below hand to `close`. */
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

import type { ComponentChildren } from 'preact';
import { useId, useRef } from 'preact/hooks';
import type { Resource } from '#/state/resource';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { Column, Footer, Row } from '../basic/layout';
import { ScrollFade } from '../basic/scroll_fade';
import { Page, type PageProps } from '../page/page';
import { PullToRefresh } from '../page/pull_to_refresh';
import { refreshHandler } from '../page/use_auto_load';
import { iconMinArrowRight, iconWarning } from '../pictures';
import { ErrorIdContext } from '../text/field';
import { Text } from '../text/text';
import css from './form.module.css';

export interface FormRowProps {
  /** An icon at the start of the row, for menus. */
  readonly picture?: string;
  /** The label at the start of the row. Without a label, the value is there. */
  readonly label?: ComponentChildren;
  /**
   * The value: for example a text, a `bare` `Field` that is aligned to the end, a `Switch`, tags or links. An empty text
   * is shown as "--".
   */
  readonly children?: ComponentChildren;
  /** Called for a tap anywhere in the row, except on the links and controls in it. */
  readonly onTap?: () => unknown;
  /** For screen readers: what a tap does. By default the label. */
  readonly tapLabel?: string;
  /** Content below the label: a field that needs more room, or a text that explains the row. */
  readonly below?: ComponentChildren;
  /** The error message below the value. Undefined if the value is valid. */
  readonly error?: string;
  /** A text below the row that explains how to fill it in. */
  readonly help?: string;
}

/** A row of a card, with a label and a value. For forms and detail pages. */
export function FormRow({
  picture,
  label,
  children,
  onTap,
  tapLabel = typeof label === 'string' ? label : undefined,
  below,
  error,
  help,
}: FormRowProps) {
  const id = useId();
  const [title, value, note] = ['title', 'value', 'note'].map((part) => `${id}-${part}`);
  return (
    <ErrorIdContext.Provider value={error && note}>
      <div class={css.row} data-wrong={!!error}>
        {(label || children || onTap) && (
          <div class={css.line} data-opens={!!onTap}>
            {onTap && (
              <Button
                variant="bare"
                onTap={onTap}
                label={tapLabel}
                labelledBy={tapLabel ? undefined : label ? title : value}
              >
                {null}
              </Button>
            )}
            {picture && <Icon of={picture} size={24} />}
            {label && (
              <span id={title} class={css.name}>
                {label}
              </span>
            )}
            <div id={value} class={label ? css.value : css.alone}>
              {children === '' ? '--' : children}
            </div>
            {onTap && <Icon of={iconMinArrowRight} size={18} />}
          </div>
        )}
        {typeof below === 'string' ? <Note>{below}</Note> : below}
        {error && (
          <div id={note} class={below || !label ? css.wrong : `${css.wrong} ${css.atEnd}`}>
            <Wrong>{error}</Wrong>
          </div>
        )}
        {help && <p class={css.advice}>{help}</p>}
      </div>
    </ErrorIdContext.Provider>
  );
}

const Note = ({ children }: { readonly children: string }) => (
  <Column>
    <Text tone="content" size={12}>
      {children}
    </Text>
  </Column>
);

/** The error message below a field. */
const Wrong = ({ children }: { readonly children: string }) => (
  <span class={css.wrongNote} role="alert">
    <Icon of={iconWarning} size={14} />
    {children}
  </span>
);

interface FormButton {
  readonly text: string;
  readonly onTap: () => unknown;
  readonly disabled?: boolean;
}

interface FormButtons {
  readonly submit: FormButton;
  /** A paler button before the main one, for another action. */
  readonly secondary?: FormButton;
  /** An element next to the buttons, such as the total price. */
  readonly beside?: ComponentChildren;
  /** An element above the buttons, such as a `ConsentCheckbox`. */
  readonly consent?: ComponentChildren;
}

/**
 * Returns the form, and the bar with its buttons. After a tap on the main button, the form scrolls to its first error. If
 * the error is in a line of a field, the line is selected.
 */
function useForm({ submit, secondary, beside, consent }: FormButtons, rows: ComponentChildren) {
  const form = useRef<HTMLDivElement>(null);
  const send = async () => {
    await submit.onTap();
    requestAnimationFrame(() => {
      const wrong = form.current?.querySelector('[data-wrong=true]');
      const lines = wrong?.querySelector<HTMLTextAreaElement>('[data-wrong-line]');
      if (lines) selectWrongLine(lines);
      wrong?.scrollIntoView({ block: 'center', behavior: 'smooth' });
    });
  };
  const bottom = (
    <Column grow>
      {consent}
      <Row gap={10}>
        {beside && <Column grow>{beside}</Column>}
        {secondary && (
          <Button variant="plain" wide={!beside} onTap={secondary.onTap} disabled={secondary.disabled}>
            {secondary.text}
          </Button>
        )}
        <Button wide={!beside} onTap={send} disabled={submit.disabled}>
          {submit.text}
        </Button>
      </Row>
    </Column>
  );
  return {
    bottom,
    form: (
      <div ref={form} class={css.form}>
        {rows}
      </div>
    ),
  };
}

function selectWrongLine(field: HTMLTextAreaElement): void {
  const [start, end] = field.dataset.wrongLine!.split(',').map(Number);
  field.blur(); // a field scrolls to its caret only when it gets the focus, and never to a selected text
  field.setSelectionRange(start!, start!);
  field.focus();
  field.setSelectionRange(start!, end!);
}

interface FormPageProps extends Omit<PageProps, 'bottom'>, FormButtons {}

/** A page with a form: rows in cards, and a button at the bottom that sends the form. */
export function FormPage({ submit, secondary, beside, consent, children, ...page }: FormPageProps) {
  const { form, bottom } = useForm({ submit, secondary, beside, consent }, children);
  return (
    <Page {...page} bottom={bottom}>
      {form}
    </Page>
  );
}

interface FormTabProps extends FormButtons {
  /** The server data that the form shows. Pulling the form down reloads the data, and keeps what the user has typed. */
  readonly of?: Resource<unknown>;
  readonly children: ComponentChildren;
}

/** A form for a tab of a page, or for a page whose form can be pulled down to reload it. */
export function FormTab({ of: shown, children, ...sending }: FormTabProps) {
  const { form, bottom } = useForm(sending, children);
  return (
    <>
      <PullToRefresh onRefresh={shown && refreshHandler(shown)}>{() => form}</PullToRefresh>
      <Footer>{bottom}</Footer>
    </>
  );
}

interface FormSheetProps {
  readonly submit: FormButton;
  readonly children: ComponentChildren;
}

/** A form for a sheet that is as high as its content. Long content scrolls above the button. */
export const FormSheet = ({ submit, children }: FormSheetProps) => (
  <div class={`${css.form} ${css.sheet}`} data-fills>
    <ScrollFade>{children}</ScrollFade>
    <footer>
      <Column padding={12}>
        <Button onTap={submit.onTap} disabled={submit.disabled}>
          {submit.text}
        </Button>
      </Column>
    </footer>
  </div>
);

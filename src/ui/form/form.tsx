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
  /** Stands before the rest, in a menu. */
  readonly picture?: string;
  /** Without it the value stands at the start of the row. */
  readonly label?: ComponentChildren;
  /** The value: a text, a bare `Field` aligned to the end, a `Switch`, tags and links. */
  readonly children?: ComponentChildren;
  /** A tap anywhere in the row but on its links. */
  readonly onTap?: () => unknown;
  /** For a field that needs more room than the row has; or a text that says what the row is for. */
  readonly below?: ComponentChildren;
  /** Says what is wrong with the value, until it is right. */
  readonly error?: string;
  /** Says how to fill it in. */
  readonly help?: string;
}

/** A title and its value, in a card: of a form, or of a detail page. */
export function FormRow({ picture, label, children, onTap, below, error, help }: FormRowProps) {
  const id = useId();
  const [title, value, note] = ['title', 'value', 'note'].map((part) => `${id}-${part}`);
  return (
    <ErrorIdContext.Provider value={error && note}>
      <div class={css.row} data-wrong={!!error}>
        {(label || children || onTap) && (
          <div class={css.line}>
            {onTap && (
              <Button
                variant="bare"
                onTap={onTap}
                label={typeof label === 'string' ? label : undefined}
                labelledBy={typeof label === 'string' ? undefined : label ? title : value}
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
              {children}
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

/** Says below a field what is wrong with it. */
const Wrong = ({ children }: { readonly children: string }) => (
  <span class={css.wrongNote} role="alert">
    <Icon of={iconWarning} size={14} />
    {children}
  </span>
);

interface Submit {
  readonly text: string;
  readonly onTap: () => unknown;
  readonly disabled?: boolean;
}

interface Sending {
  readonly submit: Submit;
  /** What else can be done with it, by a paler button before that one. */
  readonly secondary?: Submit;
  /** Stands beside the buttons, such as a sum. */
  readonly beside?: ComponentChildren;
  /** Stands above the button that sends the form, such as a `ConsentCheckbox`. */
  readonly consent?: ComponentChildren;
}

/** The form, and what sends it. What is wrong then comes into sight. */
function useForm({ submit, secondary, beside, consent }: Sending, rows: ComponentChildren) {
  const form = useRef<HTMLDivElement>(null);
  const send = async () => {
    await submit.onTap();
    requestAnimationFrame(() =>
      form.current
        ?.querySelector('[data-wrong=true]')
        ?.scrollIntoView({ block: 'center', behavior: 'smooth' }),
    );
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

interface FormPageProps extends Omit<PageProps, 'bottom'>, Sending {}

/** A page to fill in: rows in cards, and one button that sends them. */
export function FormPage({ submit, secondary, beside, consent, children, ...page }: FormPageProps) {
  const { form, bottom } = useForm({ submit, secondary, beside, consent }, children);
  return (
    <Page {...page} bottom={bottom}>
      {form}
    </Page>
  );
}

interface FormTabProps extends Sending {
  /** What the form shows of the server: pulled, it loads anew, and what was typed stays. */
  readonly of?: Resource<unknown>;
  readonly children: ComponentChildren;
}

/** The same in a tab of a page, or in a page whose form can be pulled. */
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
  readonly submit: Submit;
  readonly children: ComponentChildren;
}

/** The same inside a sheet as high as its content: where that is too long, it scrolls above the button. */
export const FormSheet = ({ submit, children }: FormSheetProps) => (
  <div class={`${css.form} ${css.sheet}`} data-fills>
    <ScrollFade>{children}</ScrollFade>
    <Column padding={12}>
      <Button onTap={submit.onTap} disabled={submit.disabled}>
        {submit.text}
      </Button>
    </Column>
  </div>
);

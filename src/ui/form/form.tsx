import type { ComponentChildren } from 'preact';
import { useId, useRef } from 'preact/hooks';
import type { Loaded } from '#/state/loaded';
import { Button } from '../basic/button';
import { GoesOn } from '../basic/goes_on';
import { Bottom, Column, Row } from '../basic/layout';
import { Picture } from '../basic/picture';
import { Page, type PageProps } from '../page/page';
import { Pull } from '../page/pull';
import { pulled } from '../page/use_loading';
import { iconMinArrowRight, iconWarning } from '../pictures';
import { WrongNote } from '../text/field';
import { Text } from '../text/text';
import css from './form.module.css';

export interface FormRowProps {
  /** Stands before the rest, in a menu. */
  readonly picture?: string;
  /** Without it the value stands at the start of the row. */
  readonly name?: ComponentChildren;
  /** The value: a text, a bare `Field` aligned to the end, a `Switch`, tags and links. */
  readonly children?: ComponentChildren;
  /** A tap anywhere in the row but on its links. */
  readonly onTap?: () => unknown;
  /** For a field that needs more room than the row has; or a text that says what the row is for. */
  readonly below?: ComponentChildren;
  /** Says what is wrong with the value, until it is right. */
  readonly wrong?: string;
  /** Says how to fill it in. */
  readonly advice?: string;
}

/** A title and its value, in a card: of a form, or of a detail page. */
export function FormRow({ picture, name, children, onTap, below, wrong, advice }: FormRowProps) {
  const id = useId();
  const [title, value, note] = ['title', 'value', 'note'].map((part) => `${id}-${part}`);
  return (
    <WrongNote.Provider value={wrong && note}>
      <div class={css.row} data-wrong={!!wrong}>
        {(name || children || onTap) && (
          <div class={css.line}>
            {onTap && (
              <Button
                look="bare"
                onTap={onTap}
                label={typeof name === 'string' ? name : undefined}
                labelledBy={typeof name === 'string' ? undefined : name ? title : value}
              >
                {null}
              </Button>
            )}
            {picture && <Picture of={picture} size={24} />}
            {name && (
              <span id={title} class={css.name}>
                {name}
              </span>
            )}
            <div id={value} class={name ? css.value : css.alone}>
              {children}
            </div>
            {onTap && <Picture of={iconMinArrowRight} size={18} />}
          </div>
        )}
        {typeof below === 'string' ? <Note>{below}</Note> : below}
        {wrong && (
          <div id={note} class={below || !name ? css.wrong : `${css.wrong} ${css.atEnd}`}>
            <Wrong>{wrong}</Wrong>
          </div>
        )}
        {advice && <p class={css.advice}>{advice}</p>}
      </div>
    </WrongNote.Provider>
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
    <Picture of={iconWarning} size={14} />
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
  readonly second?: Submit;
  /** Stands beside the buttons, such as a sum. */
  readonly beside?: ComponentChildren;
  /** Stands above the button that sends the form, such as an `Agree`. */
  readonly consent?: ComponentChildren;
}

/** The form, and what sends it. What is wrong then comes into sight. */
function useForm({ submit, second, beside, consent }: Sending, rows: ComponentChildren) {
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
        {second && (
          <Button look="plain" wide={!beside} onTap={second.onTap} disabled={second.disabled}>
            {second.text}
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
export function FormPage({ submit, second, beside, consent, children, ...page }: FormPageProps) {
  const { form, bottom } = useForm({ submit, second, beside, consent }, children);
  return (
    <Page {...page} bottom={bottom}>
      {form}
    </Page>
  );
}

interface FormTabProps extends Sending {
  /** What the form shows of the server: pulled, it loads anew, and what was typed stays. */
  readonly of?: Loaded<unknown>;
  readonly children: ComponentChildren;
}

/** The same in a tab of a page, or in a page whose form can be pulled. */
export function FormTab({ of: shown, children, ...sending }: FormTabProps) {
  const { form, bottom } = useForm(sending, children);
  return (
    <>
      <Pull onRefresh={shown && pulled(shown)}>{() => form}</Pull>
      <Bottom>{bottom}</Bottom>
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
    <GoesOn>{children}</GoesOn>
    <Column pad={12}>
      <Button onTap={submit.onTap} disabled={submit.disabled}>
        {submit.text}
      </Button>
    </Column>
  </div>
);

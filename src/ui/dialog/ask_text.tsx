import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import type { InputKind } from '#/base/input_kinds';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { Column } from '../basic/layout';
import type { Close } from '../basic/popup';
import { toast } from '../basic/screen';
import { icArrowWideBottom } from '../pictures';
import { Field, type FieldProps } from '../text/field';
import { Link } from '../text/link';
import { SafeHtml } from '../text/safe_html';
import css from './ask_text.module.css';
import { Dialog, showModal } from './dialog';
import { DialogFrame } from './frame';

interface Typed {
  readonly title: string;
  /** A view above the field, or a text that may contain HTML tags. Only dialogs show it, and not sheets. */
  readonly about?: ComponentChildren;
  readonly placeholder: string;
  readonly value?: string;
  readonly ok?: string;
  /**
   * Returns an error message, or undefined if the text is valid. After an error the dialog stays open. The function can
   * also send the text to the server, and return the server's error message.
   */
  readonly validate?: (text: string) => string | undefined | Promise<string | undefined>;
}

interface TextQuestion extends Typed {
  /** The kind of text that the user types: see `kind` of `Field`. */
  readonly kind: InputKind;
  /**
   * Whether the field is in a sheet or in a dialog. By default a sheet. Use a dialog for short texts, such as a search
   * or a reason.
   */
  readonly shape?: 'dialog' | 'sheet';
  /** The text of a button that closes the dialog with an empty text. By default there is no such button. */
  readonly clearText?: string;
  readonly lines?: number;
  /** The highest number of characters. A sheet shows how many are used. */
  readonly maxLength?: number;
}

/** Lets the user type a text. Resolves with undefined if the user closes the dialog. */
export function askText({ shape = 'sheet', ...question }: TextQuestion): Promise<string | undefined> {
  return shape === 'dialog'
    ? showModal<string>('dialog', (close) => <TextDialog {...question} close={close} />)
    : showModal<string>('sheet', (close) => <TextSheet {...question} close={close} />, {
        maskColor: 'rgb(0 0 0 / 16%)', // a light mask: the user can read the page behind it
      });
}

interface AmountQuestion extends Typed {
  /** The unit before the amount. By default "¥". Use an empty unit for points. */
  readonly unit?: '¥' | '';
  /** The highest number of digits. By default 8. */
  readonly maxLength?: number;
}

/** Lets the user type a whole number. Resolves with undefined if the user closes the dialog. */
export const askAmount = ({ unit = '¥', maxLength = 8, ...question }: AmountQuestion) =>
  showModal<string>('dialog', (close) => (
    <TextDialog
      {...question}
      kind="yuan"
      maxLength={maxLength}
      before={unit && <span>{unit}</span>}
      close={close}
    />
  ));

interface PhraseQuestion extends Pick<Typed, 'title' | 'about' | 'placeholder' | 'ok'> {
  /** The text that the user must type. */
  readonly phrase: string;
  /** Whether spaces before or after the typed text are an error. By default they are ignored. */
  readonly exact?: boolean;
  /** The toast if the user types a different text. There is a default. */
  readonly error?: string;
  /** Whether there is a link that fills in the text for the user. */
  readonly link?: boolean;
}

/**
 * Asks the user to confirm an action that must never happen by mistake. To confirm, the user has to type the text
 * `phrase`. Returns false if the user closes the dialog.
 */
export async function askPhrase({
  phrase,
  exact,
  error = t('请输入正确的确认信息！'),
  link,
  ...question
}: PhraseQuestion): Promise<boolean> {
  const check = (typed: string) => ((exact ? typed : typed.trim()) === phrase ? undefined : error);
  const answer = await showModal<string>('dialog', (close) => (
    <TextDialog {...question} kind="text" validate={check} types={link ? phrase : undefined} close={close} />
  ));
  return answer !== undefined;
}

interface AskedProps extends Typed {
  readonly close: Close<string>;
}

/** Stores the text in the field. `answer` validates the text, and closes the dialog if the text is valid. */
function useAnswer({ value = '', validate, close }: AskedProps) {
  const [text, onInput] = useState(value);
  const answer = async () => {
    const wrong = await validate?.(text);
    if (wrong) toast(wrong);
    else close(text);
  };
  return { field: { value: text, onInput }, answer };
}

interface TextDialogProps
  extends
    AskedProps,
    Pick<TextQuestion, 'clearText'>,
    Pick<FieldProps, 'kind' | 'lines' | 'maxLength' | 'before'> {
  /** The text that a link next to the field fills in. By default there is no link. */
  readonly types?: string;
}

function TextDialog(props: TextDialogProps) {
  const {
    title,
    about,
    placeholder,
    ok = t('确定'),
    clearText,
    types,
    kind,
    lines,
    maxLength,
    before,
    close,
  } = props;
  const { field, answer } = useAnswer(props);
  return (
    <Dialog
      title={title}
      onClose={clearText === undefined ? undefined : () => close()}
      cancel={clearText ?? t('取消')}
      ok={ok}
      onCancel={() => close(clearText && '')}
      onOk={answer}
    >
      <Column gap={12} padding={[8, 0]}>
        {typeof about === 'string' ? <SafeHtml text={about} tone="subtitle" lineHeight={22} /> : about}
        <Field
          {...field}
          {...{ placeholder, kind, lines, maxLength, before }}
          after={types && <Link onTap={() => field.onInput(types)}>{t('一键输入')}</Link>}
          onEnter={answer}
          autoFocus
        />
      </Column>
    </Dialog>
  );
}

function TextSheet(props: Omit<TextQuestion, 'shape'> & AskedProps) {
  const { title, kind, placeholder, ok = t('完成'), clearText, lines = 4, maxLength, close } = props;
  const { field, answer } = useAnswer(props);
  return (
    <DialogFrame title={title} onClose={() => close()}>
      <div class={css.pullDown}>
        <Button variant="bare" label={t('收起')} onTap={() => close()}>
          <Icon of={icArrowWideBottom} size={[36, 12]} color="#dcdfe5" />
        </Button>
      </div>
      <div class={css.sheet}>
        <Field {...field} {...{ kind, placeholder, lines, maxLength }} autoFocus />
        {maxLength && (
          <p class={css.count}>
            {[...field.value].length}/{maxLength}
            {t('字')}
          </p>
        )}
      </div>
      <footer class={css.done}>
        {clearText && (
          <Button variant="link" onTap={() => close('')}>
            {clearText}
          </Button>
        )}
        <i />
        <Button variant="link" preventDoubleTap onTap={answer}>
          <b>{ok}</b>
        </Button>
      </footer>
    </DialogFrame>
  );
}

import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { t } from '#/base/i18n';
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
  /** Stands above the field of a dialog: a text, which may hold tags, or a view. */
  readonly about?: ComponentChildren;
  readonly placeholder: string;
  readonly value?: string;
  readonly ok?: string;
  /**
   * Says what is wrong with the text: the question then stays. It may send the text itself, and say what was refused.
   */
  readonly validate?: (text: string) => string | undefined | Promise<string | undefined>;
}

interface TextQuestion extends Typed {
  /** A dialog for a few words, such as a search or a reason. */
  readonly kind?: 'dialog' | 'sheet';
  /** The text of a button that answers with an empty text. */
  readonly clearText?: string;
  readonly lines?: number;
  /** A sheet shows how many characters of it are used. */
  readonly maxLength?: number;
}

/** Lets the user type a text; nothing when it is left. */
export function askText({ kind = 'sheet', ...question }: TextQuestion): Promise<string | undefined> {
  return kind === 'dialog'
    ? showModal<string>('dialog', (close) => <TextDialog {...question} close={close} />)
    : showModal<string>('sheet', (close) => <TextSheet {...question} close={close} />, {
        maskColor: 'rgb(0 0 0 / 16%)', // what the text is about stays legible
      });
}

interface AmountQuestion extends Typed {
  /** Whole yuan, or points. */
  readonly unit?: '￥' | '';
  /** So many digits does it take. */
  readonly maxLength?: number;
}

/** Lets the user type a whole amount; nothing when it is left. */
export const askAmount = ({ unit = '￥', maxLength = 8, ...question }: AmountQuestion) =>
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
  /** What must be typed exactly, but for blanks around it. */
  readonly phrase: string;
  /** Takes no blanks around it either. */
  readonly exact?: boolean;
  /** Said for anything else. */
  readonly error?: string;
  /** Offers to type it. */
  readonly link?: boolean;
}

/** Asks for what must never happen by mistake: the user has to type that it is meant. */
export async function askPhrase({
  phrase,
  exact,
  error = t('请输入正确的确认信息！'),
  link,
  ...question
}: PhraseQuestion): Promise<boolean> {
  const check = (typed: string) => ((exact ? typed : typed.trim()) === phrase ? undefined : error);
  const answer = await showModal<string>('dialog', (close) => (
    <TextDialog {...question} validate={check} types={link ? phrase : undefined} close={close} />
  ));
  return answer !== undefined;
}

interface AskedProps extends Typed {
  readonly close: Close<string>;
}

/** What is typed, and what becomes of it. */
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
  /** A link beside the field puts this into it. */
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

function TextSheet(props: Omit<TextQuestion, 'kind'> & AskedProps) {
  const { title, placeholder, ok = t('完成'), clearText, lines = 4, maxLength, close } = props;
  const { field, answer } = useAnswer(props);
  return (
    <DialogFrame title={title} onClose={() => close()}>
      <div class={css.pullDown}>
        <Button variant="bare" label={t('收起')} onTap={() => close()}>
          <Icon of={icArrowWideBottom} size={[36, 12]} color="#dcdfe5" />
        </Button>
      </div>
      <div class={css.sheet}>
        <Field {...field} {...{ placeholder, lines, maxLength }} autoFocus />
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

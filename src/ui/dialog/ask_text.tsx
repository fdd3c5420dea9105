import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { t } from '#/base/texts';
import { Button } from '../basic/button';
import { Column } from '../basic/layout';
import type { Close } from '../basic/over';
import { Picture } from '../basic/picture';
import { toast } from '../basic/screen';
import { icArrowWideBottom } from '../pictures';
import { Field, type FieldProps } from '../text/field';
import { Formatted } from '../text/formatted';
import { Link } from '../text/link';
import css from './ask_text.module.css';
import { Dialog, showLayer } from './dialog';
import { Frame } from './frame';

interface Typed {
  readonly title: string;
  /** Stands above the field of a dialog: a text, which may hold tags, or a view. */
  readonly about?: ComponentChildren;
  readonly hint: string;
  readonly value?: string;
  readonly ok?: string;
  /**
   * Says what is wrong with the text: the question then stays. It may send the text itself, and say what was refused.
   */
  readonly check?: (text: string) => string | undefined | Promise<string | undefined>;
}

interface TextQuestion extends Typed {
  /** A dialog for a few words, such as a search or a reason. */
  readonly kind?: 'dialog' | 'sheet';
  /** The text of a button that answers with an empty text. */
  readonly clear?: string;
  readonly lines?: number;
  /** A sheet shows how many characters of it are used. */
  readonly max?: number;
}

/** Lets the user type a text; nothing when it is left. */
export function askText({ kind = 'sheet', ...question }: TextQuestion): Promise<string | undefined> {
  return kind === 'dialog'
    ? showLayer<string>('dialog', (close) => <TextDialog {...question} close={close} />)
    : showLayer<string>('sheet', (close) => <TextSheet {...question} close={close} />, {
        shade: 'rgb(0 0 0 / 16%)', // what the text is about stays legible
      });
}

interface AmountQuestion extends Typed {
  /** Whole yuan, or points. */
  readonly unit?: '￥' | '';
  /** So many digits does it take. */
  readonly max?: number;
}

/** Lets the user type a whole amount; nothing when it is left. */
export const askAmount = ({ unit = '￥', max = 8, ...question }: AmountQuestion) =>
  showLayer<string>('dialog', (close) => (
    <TextDialog {...question} kind="yuan" max={max} before={unit && <span>{unit}</span>} close={close} />
  ));

interface PhraseQuestion extends Pick<Typed, 'title' | 'about' | 'hint' | 'ok'> {
  /** What must be typed exactly, but for blanks around it. */
  readonly phrase: string;
  /** Takes no blanks around it either. */
  readonly exact?: boolean;
  /** Said for anything else. */
  readonly wrong?: string;
  /** Offers to type it. */
  readonly link?: boolean;
}

/** Asks for what must never happen by mistake: the user has to type that it is meant. */
export async function askPhrase({
  phrase,
  exact,
  wrong = t('请输入正确的确认信息！'),
  link,
  ...question
}: PhraseQuestion): Promise<boolean> {
  const check = (typed: string) => ((exact ? typed : typed.trim()) === phrase ? undefined : wrong);
  const answer = await showLayer<string>('dialog', (close) => (
    <TextDialog {...question} check={check} types={link ? phrase : undefined} close={close} />
  ));
  return answer !== undefined;
}

interface AskedProps extends Typed {
  readonly close: Close<string>;
}

/** What is typed, and what becomes of it. */
function useAnswer({ value = '', check, close }: AskedProps) {
  const [text, onInput] = useState(value);
  const answer = async () => {
    const wrong = await check?.(text);
    if (wrong) toast(wrong);
    else close(text);
  };
  return { field: { value: text, onInput }, answer };
}

interface TextDialogProps
  extends AskedProps, Pick<TextQuestion, 'clear'>, Pick<FieldProps, 'kind' | 'lines' | 'max' | 'before'> {
  /** A link beside the field puts this into it. */
  readonly types?: string;
}

function TextDialog(props: TextDialogProps) {
  const { title, about, hint, ok = t('确定'), clear, types, kind, lines, max, before, close } = props;
  const { field, answer } = useAnswer(props);
  return (
    <Dialog
      title={title}
      onClose={clear === undefined ? undefined : () => close()}
      cancel={clear ?? t('取消')}
      ok={ok}
      onCancel={() => close(clear && '')}
      onOk={answer}
    >
      <Column gap={12} pad={[8, 0]}>
        {typeof about === 'string' ? <Formatted text={about} tone="subtitle" line={22} /> : about}
        <Field
          {...field}
          {...{ hint, kind, lines, max, before }}
          after={types && <Link onTap={() => field.onInput(types)}>{t('一键输入')}</Link>}
          onEnter={answer}
          first
        />
      </Column>
    </Dialog>
  );
}

function TextSheet(props: Omit<TextQuestion, 'kind'> & AskedProps) {
  const { title, hint, ok = t('完成'), clear, lines = 4, max, close } = props;
  const { field, answer } = useAnswer(props);
  return (
    <Frame title={title} onClose={() => close()}>
      <div class={css.pullDown}>
        <Button look="bare" label={t('收起')} onTap={() => close()}>
          <Picture of={icArrowWideBottom} size={[36, 12]} color="#dcdfe5" />
        </Button>
      </div>
      <div class={css.sheet}>
        <Field {...field} {...{ hint, lines, max }} first />
        {max && (
          <p class={css.count}>
            {[...field.value].length}/{max}
            {t('字')}
          </p>
        )}
      </div>
      <footer class={css.done}>
        {clear && (
          <Button look="link" onTap={() => close('')}>
            {clear}
          </Button>
        )}
        <i />
        <Button look="link" answers onTap={answer}>
          <b>{ok}</b>
        </Button>
      </footer>
    </Frame>
  );
}

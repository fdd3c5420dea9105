import { type ComponentChildren, createContext } from 'preact';
import { useContext, useLayoutEffect, useReducer, useRef } from 'preact/hooks';
import { t } from '#/base/i18n';
import {
  inputToValue,
  type InputKind,
  isNeverCut,
  keyboardOf,
  normalizeInput,
  refusalOf,
  valueToInput,
} from '#/base/input_kinds';
import { insertLines, type WrongLine } from '#/base/lines';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { toast } from '../basic/screen';
import { iconCloseRoundFill } from '../pictures';
import css from './field.module.css';

/** The id of the element with the error message. A `FormRow` provides this id to the fields inside. */
export const ErrorIdContext = createContext<string | undefined>(undefined);

export interface FieldProps {
  readonly value: string;
  readonly onInput: (text: string) => void;
  readonly placeholder: string;
  /** The name for screen readers. By default it is the placeholder. */
  readonly ariaLabel?: string;
  /**
   * The kind of text in the field. It decides how the input is cleaned and validated, and which keyboard the phone
   * shows.
   */
  readonly kind: InputKind;
  /** The selected area code of a phone number. Empty if no area code is selected yet. By default "+86". */
  readonly area?: string;
  /** Whether dots are shown in place of the characters. */
  readonly secret?: boolean;
  /** The height in lines. With more than 1, the user can type several lines. */
  readonly lines?: number;
  /** The field grows with its text up to this number of lines. By default it doesn't grow. */
  readonly maxLines?: number;
  /**
   * Whether the field uses a font in which similar characters, such as "l" and "1", look different. For domain names
   * and records.
   */
  readonly monospace?: boolean;
  /** The maximum number of characters. Input that doesn't fit is cut, but a number or a code that is too long is refused. */
  readonly maxLength?: number;
  /** The maximum number of lines that aren't blank. Lines that don't fit aren't inserted. By default unlimited. */
  readonly lineLimit?: number;
  /** The look of the field. `bare` has no background, for a field in a row of a form. */
  readonly variant?: 'box' | 'bare';
  readonly tall?: boolean;
  /** Whether the text is larger, for the main amount of a page. */
  readonly large?: boolean;
  readonly align?: 'start' | 'center' | 'end';
  /** Whether the field is marked as invalid. A `FormRow` marks its fields by itself. */
  readonly error?: boolean;
  /** The line that a form selects after a tap on its main button. */
  readonly wrongLine?: WrongLine;
  /** Whether there is a button that clears the field. */
  readonly clearable?: boolean;
  /** Whether the field gets the focus when it appears. */
  readonly autoFocus?: boolean;
  readonly disabled?: boolean;
  /** Whether the server replaces a part of the value by "*". Such a value is cleared when the field gets the focus. */
  readonly masked?: boolean;
  readonly before?: ComponentChildren;
  readonly after?: ComponentChildren;
  /** Called when the user presses the Enter key. By default, the on-screen keyboard closes. */
  readonly onEnter?: () => unknown;
  /** The label of the Enter key on the on-screen keyboard. By default "done". */
  readonly enter?: 'search' | 'done';
  readonly onBlur?: () => unknown;
}

/** A text field. It always shows `value`, even if `onInput` has changed or refused the typed text. */
export function Field({
  value,
  onInput,
  placeholder,
  ariaLabel,
  kind,
  area,
  secret,
  lines = 1,
  maxLines = lines,
  monospace,
  maxLength = Infinity,
  lineLimit = Infinity,
  variant = 'box',
  tall,
  large,
  align,
  error,
  wrongLine,
  clearable,
  autoFocus,
  disabled,
  masked,
  before,
  after,
  onEnter,
  enter = 'done',
  onBlur,
}: FieldProps) {
  const box = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  const note = useContext(ErrorIdContext);
  // Whether the keyboard is still composing a word. The text must not be changed then. Phone keyboards compose words in
  // every language.
  const composing = useRef(false);
  const [, showAgain] = useReducer((times: number) => times + 1, 0);
  // The text as the user has typed it, such as "5.00". The field shows this text as long as it means the same as `value`,
  // here "5".
  const typedText = useRef('');
  const fieldText =
    inputToValue(kind, typedText.current) === value ? typedText.current : valueToInput(kind, value);
  // The length of the longest text so far. If the field has started with a text that is longer than `maxLength`, this
  // length is the limit instead. Otherwise, the user couldn't edit the text.
  const longest = useRef(0);
  longest.current = Math.max(longest.current, [...inputToValue(kind, fieldText)].length);
  useLayoutEffect(() => {
    const field = box.current!;
    if (composing.current || field.value === fieldText) return;
    // Keeps the caret in place. Its position is counted from the end of the text, because the text before the caret may
    // have changed.
    const afterCaret = field.value.length - field.selectionEnd;
    field.value = fieldText;
    if (field === document.activeElement)
      field.selectionStart = field.selectionEnd = fieldText.length - afterCaret;
  });
  useLayoutEffect(() => {
    if (autoFocus) box.current?.focus();
  }, [autoFocus]);

  const take = (event?: InputEvent) => {
    const { value: text, selectionEnd } = box.current!;
    const afterCaret = text.length - selectionEnd;
    const cleaned = normalizeInput(kind, text, fieldText, area);
    const limit = Math.max(maxLength, longest.current);
    const excess = cleaned === undefined ? 0 : [...inputToValue(kind, cleaned)].length - limit;
    if (cleaned !== undefined && !(excess > 0 && isNeverCut(kind))) {
      const fitted = excess > 0 ? removeBefore(cleaned, afterCaret, excess) : cleaned;
      // Undo only restores lines that the field had before, so the limit doesn't apply.
      const isUndo = event?.inputType === 'historyUndo';
      typedText.current = isUndo
        ? fitted
        : insertLines(fitted, fieldText, fitted.length - afterCaret, lineLimit);
      onInput(inputToValue(kind, typedText.current));
    } else if (!composing.current)
      toast(excess > 0 ? t('最多输入{limit}位', { limit }) : refusalOf(kind, text));
    showAgain(0);
  };
  const empty = () => {
    onInput('');
    box.current!.focus(); // gives the focus back to the field, because the tap on the button has taken it away
  };
  const hideKeyboard = () => box.current!.blur();
  const classes = [
    css.field,
    css[variant],
    tall && css.tall,
    large && css.large,
    error && css.wrong,
    lines > 1 && css.lines,
    monospace && css.names,
  ];
  const own = {
    ref: box,
    style: { textAlign: align },
    placeholder,
    'aria-label': ariaLabel ?? placeholder,
    'aria-invalid': error || !!note,
    'aria-describedby': note,
    inputMode: keyboardOf(kind),
    enterKeyHint: lines > 1 ? undefined : enter,
    autocomplete: 'off',
    autocapitalize: kind === 'text' ? undefined : 'off', // a code with a capital first letter would be another code
    disabled,
    onInput: take,
    onFocus: () => masked && value.includes('*') && onInput(''),
    onBlur,
    onCompositionStart: () => {
      composing.current = true;
    },
    onCompositionEnd: () => {
      composing.current = false;
      take();
    },
  } as const;
  return (
    <label class={classes.filter(Boolean).join(' ')}>
      {before}
      {lines > 1 ? (
        <textarea
          {...own}
          data-wrong-line={wrongLine && `${wrongLine.start},${wrongLine.end}`}
          rows={lines}
          style={{ ...own.style, '--lines': lines, '--most': maxLines }}
        />
      ) : (
        <input
          {...own}
          size={fieldText.length || 1}
          {...(secret ? ({ type: 'password' } as const) : { type: 'text' })}
          onKeyDown={(event) => {
            if (event.key === 'Enter' && !event.isComposing) (onEnter ?? hideKeyboard)();
          }}
        />
      )}
      {clearable && value && !disabled && (
        <Button variant="bare" label={t('清空')} onTap={empty}>
          <Icon of={iconCloseRoundFill} size={18} color="var(--content)" />
        </Button>
      )}
      {after}
    </label>
  );
}

/**
 * Removes `count` characters before the caret. `afterCaret` is the length of the text after the caret, which doesn't
 * change.
 */
function removeBefore(text: string, afterCaret: number, count: number): string {
  const caret = Math.max(0, text.length - afterCaret);
  const head = text.slice(0, caret);
  return [...head].slice(0, -count).join('') + text.slice(caret);
}

import { type ComponentChildren, createContext } from 'preact';
import { useContext, useLayoutEffect, useReducer, useRef } from 'preact/hooks';
import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { toast } from '../basic/screen';
import { iconCloseRoundFill } from '../pictures';
import css from './field.module.css';
import { inputToValue, isNumberKind, normalizeInput, valueToInput } from './normalize_input';

/** The id of the element that shows the error message of the fields inside. */
export const ErrorIdContext = createContext<string | undefined>(undefined);

/**
 * The on-screen keyboard for each kind of field. The kind also decides which input is accepted: see
 * `normalize_input.ts`.
 */
const KEYBOARDS = {
  text: 'text',
  digits: 'numeric',
  yuan: 'numeric',
  amount: 'decimal',
  phone: 'tel',
  email: 'email',
  address: 'url',
  domains: 'text',
} as const;

export interface FieldProps {
  readonly value: string;
  readonly onInput: (text: string) => void;
  readonly placeholder: string;
  /** The name for screen readers. By default it is the placeholder. */
  readonly ariaLabel?: string;
  readonly kind?: keyof typeof KEYBOARDS;
  /** Whether dots are shown in place of the characters. */
  readonly secret?: boolean;
  /** The height in lines. With more than 1, the user can type several lines. */
  readonly lines?: number;
  /** The field grows with its text up to this number of lines. By default it doesn't grow. */
  readonly maxLines?: number;
  /** Whether similar characters look different. For domain names and records. */
  readonly monospace?: boolean;
  /** The maximum number of characters. A longer text is cut, but a number that is too long is refused. */
  readonly maxLength?: number;
  /** `bare` has no background, for a field in a row of a form. */
  readonly variant?: 'box' | 'bare';
  readonly tall?: boolean;
  /** Whether the text is larger, for the main amount of a page. */
  readonly large?: boolean;
  readonly align?: 'start' | 'center' | 'end';
  /** Whether the field is marked as invalid. A `FormRow` marks its fields by itself. */
  readonly error?: boolean;
  /** Whether there is a button that clears the field. */
  readonly clearable?: boolean;
  /** Whether the field gets the focus when it appears. */
  readonly autoFocus?: boolean;
  readonly disabled?: boolean;
  /** Whether the server replaces a part of the value by "*". Such a value is cleared when the field gets the focus. */
  readonly masked?: boolean;
  readonly before?: ComponentChildren;
  readonly after?: ComponentChildren;
  /** Called when the user presses the Enter key. */
  readonly onEnter?: () => unknown;
  /** The label of the Enter key on the on-screen keyboard. */
  readonly enter?: 'search' | 'done' | 'next' | 'send';
  readonly onBlur?: () => unknown;
}

/** A text field. It always shows `value`, even if `onInput` has changed or refused the typed text. */
export function Field({
  value,
  onInput,
  placeholder,
  ariaLabel,
  kind = 'text',
  secret,
  lines = 1,
  maxLines = lines,
  monospace,
  maxLength = Infinity,
  variant = 'box',
  tall,
  large,
  align,
  error,
  clearable,
  autoFocus,
  disabled,
  masked,
  before,
  after,
  onEnter,
  enter,
  onBlur,
}: FieldProps) {
  const box = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  const note = useContext(ErrorIdContext);
  // Text that is still being composed must not be changed. On phones, the keyboard composes whole words in every
  // language.
  const composing = useRef(false);
  const [, showAgain] = useReducer((times: number) => times + 1, 0);
  const typed = useRef('');
  const shown = inputToValue(kind, typed.current) === value ? typed.current : valueToInput(kind, value);
  // The length of the longest text that was shown. A value that was longer than `maxLength` from the start can still be
  // edited.
  const room = useRef(0);
  room.current = Math.max(room.current, [...inputToValue(kind, shown)].length);
  useLayoutEffect(() => {
    const field = box.current!;
    if (composing.current || field.value === shown) return;
    // Keeps the same text after the caret.
    const behind = field.value.length - field.selectionEnd;
    field.value = shown;
    if (field === document.activeElement) field.selectionStart = field.selectionEnd = shown.length - behind;
  });
  useLayoutEffect(() => {
    if (autoFocus) box.current?.focus();
  }, [autoFocus]);

  const take = (isPasted = false) => {
    const { value: text } = box.current!;
    const read = normalizeInput(kind, text, shown);
    const most = Math.max(maxLength, room.current);
    const isLong = read !== undefined && inputToValue(kind, read).length > most;
    if (read !== undefined && !(isLong && isNumberKind(kind))) {
      typed.current = read;
      onInput([...inputToValue(kind, read)].slice(0, most).join(''));
    } else if (!composing.current && (isPasted || text.length > shown.length + 1))
      toast(isLong ? t('最多输入{most}位', { most }) : t('请输入正确的数字'));
    showAgain(0);
  };
  const empty = () => {
    onInput('');
    box.current!.focus(); // the tap has moved the focus to the button
  };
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
    inputMode: KEYBOARDS[kind],
    enterKeyHint: lines > 1 ? undefined : enter,
    autocomplete: 'off',
    disabled,
    onInput: ({ inputType }: InputEvent) => take(inputType === 'insertFromPaste'),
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
        <textarea {...own} rows={lines} style={{ ...own.style, '--lines': lines, '--most': maxLines }} />
      ) : (
        <input
          {...own}
          {...(secret ? ({ type: 'password' } as const) : { type: 'text' })}
          onKeyDown={(event) => event.key === 'Enter' && !event.isComposing && onEnter?.()}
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

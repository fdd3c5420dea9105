import { type ComponentChildren, createContext } from 'preact';
import { useContext, useLayoutEffect, useReducer, useRef } from 'preact/hooks';
import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { toast } from '../basic/screen';
import { iconCloseRoundFill } from '../pictures';
import css from './field.module.css';
import { inputToValue, isNumberKind, normalizeInput, valueToInput } from './normalize_input';

/** The id of the words that say what is wrong with the fields in it. */
export const ErrorIdContext = createContext<string | undefined>(undefined);

/** What is to be typed decides which keyboard comes up, and what the field takes: see `normalize_input.ts`. */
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
  /** Names the field where no text beside it does. */
  readonly ariaLabel?: string;
  readonly kind?: keyof typeof KEYBOARDS;
  /** Shows dots in place of the characters. */
  readonly secret?: boolean;
  /** More than one makes a box for several lines. */
  readonly lines?: number;
  /** The box grows with its text up to so many. */
  readonly maxLines?: number;
  /** Domain names or records are typed, in lines: no character looks like another. */
  readonly monospace?: boolean;
  /** So many characters does it take. A number is never cut: one that is too long isn't taken at all. */
  readonly maxLength?: number;
  /** `bare` has no ground of its own: in a row of a form. */
  readonly variant?: 'box' | 'bare';
  readonly tall?: boolean;
  /** For the one large amount of a page. */
  readonly large?: boolean;
  readonly align?: 'start' | 'center' | 'end';
  /** Something is wrong with what was typed; a `FormRow` shows that by itself. */
  readonly error?: boolean;
  /** Offers to empty it. */
  readonly clearable?: boolean;
  /** Takes the keyboard when it appears. */
  readonly autoFocus?: boolean;
  readonly disabled?: boolean;
  /** The server hides a part of the value behind stars: who types begins anew. */
  readonly masked?: boolean;
  readonly before?: ComponentChildren;
  readonly after?: ComponentChildren;
  /** The keyboard's own key for it was pressed. */
  readonly onEnter?: () => unknown;
  /** What that key says. */
  readonly enter?: 'search' | 'done' | 'next' | 'send';
  readonly onBlur?: () => unknown;
}

/** Always shows `value`, also when `onInput` changed or refused what was typed. */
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
  // Characters that are still being composed belong to the keyboard: phones compose whole words, in any language.
  const composing = useRef(false);
  const [, showAgain] = useReducer((times: number) => times + 1, 0);
  const typed = useRef('');
  const shown = inputToValue(kind, typed.current) === value ? typed.current : valueToInput(kind, value);
  // What was longer from the start can be changed, digit by digit.
  const room = useRef(0);
  room.current = Math.max(room.current, [...inputToValue(kind, shown)].length);
  useLayoutEffect(() => {
    const field = box.current!;
    if (composing.current || field.value === shown) return;
    // What stands behind the caret stays there.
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
    box.current!.focus(); // the tap has taken the keyboard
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

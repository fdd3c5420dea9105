import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { iconMinusBold, iconPlusBold } from '../pictures';
import { Field } from '../text/field';
import css from './amount_input.module.css';

interface AmountInputProps {
  /** The amount in whole yuan, as the user has typed it. */
  readonly value: string;
  /** Called after every character, so that the page always sends the amount that the user sees. */
  readonly onInput: (text: string) => void;
  /**
   * Called when the user taps "+" (true) or "−" (false). The page decides how large a step is, and where the limits
   * are.
   */
  readonly onStep: (more: boolean) => unknown;
  readonly onEnter?: () => unknown;
  /** How many digits the user can type. By default 7. */
  readonly maxLength?: number;
  /** The height in pixels. 44 is for pages with a single amount. */
  readonly size?: 32 | 44;
  /** Whether the border is red, because the amount is wrong. */
  readonly error?: boolean;
  readonly placeholder?: string;
  readonly disabled?: boolean;
}

/** A field for an amount, between a button that lowers it and a button that raises it. */
export const AmountInput = ({
  value,
  onInput,
  onStep,
  onEnter,
  maxLength = 7,
  size = 32,
  error,
  placeholder = '',
  disabled,
}: AmountInputProps) => (
  <div class={css.input} data-size={size} data-wrong={error} onClick={(event) => event.stopPropagation()}>
    <Button variant="bare" onTap={() => onStep(false)} disabled={disabled} label={t('减少')}>
      <Icon of={iconMinusBold} size={14} />
    </Button>
    <Field
      variant="bare"
      kind="yuan"
      maxLength={maxLength}
      value={value}
      onInput={onInput}
      onEnter={onEnter}
      placeholder={placeholder}
      ariaLabel={placeholder || t('金额')}
      disabled={disabled}
      before={<small>¥</small>}
    />
    <Button variant="bare" onTap={() => onStep(true)} disabled={disabled} label={t('增加')}>
      <Icon of={iconPlusBold} size={14} />
    </Button>
  </div>
);

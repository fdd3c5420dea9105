import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Icon } from '../basic/icon';
import { iconMinusBold, iconPlusBold } from '../pictures';
import { Field } from '../text/field';
import css from './amount_input.module.css';

interface AmountInputProps {
  /** Whole yuan, as typed. */
  readonly value: string;
  /** Comes with every character, so that what is sent is always what is seen. */
  readonly onInput: (text: string) => void;
  /** The button for less or more was tapped; how much that is, and where it ends, is the page's affair. */
  readonly onStep: (more: boolean) => unknown;
  /** The keyboard's own key for it was pressed. */
  readonly onEnter?: () => unknown;
  /** The higher one is for the one amount of a page. */
  readonly size?: 32 | 44;
  /** Something speaks against the amount. */
  readonly error?: boolean;
  /** Stands there while there is none. */
  readonly placeholder?: string;
  readonly disabled?: boolean;
}

/** An amount between two buttons for less and more. */
export const AmountInput = ({
  value,
  onInput,
  onStep,
  onEnter,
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
      maxLength={8}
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

import { Icon } from '../basic/icon';
import { iconDropDown } from '../pictures';
import css from './picker_field.module.css';

interface PickerFieldProps {
  readonly value: string;
  readonly placeholder: string;
  readonly onTap: () => unknown;
  /** Whether an arrow shows that a tap opens a list of choices. */
  readonly arrow?: boolean;
}

/** Looks like a text field, but a tap opens a picker, for example for a date. */
export const PickerField = ({ value, placeholder, onTap, arrow }: PickerFieldProps) => (
  <button
    type="button"
    class={css.pick}
    aria-label={value ? `${placeholder} ${value}` : placeholder}
    onClick={onTap}
  >
    {value ? <span>{value}</span> : <span class={css.hint}>{placeholder}</span>}
    {arrow && <Icon of={iconDropDown} size={12} color="var(--hint)" />}
  </button>
);

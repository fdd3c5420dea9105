import { Icon } from '../basic/icon';
import { iconDropDown } from '../pictures';
import css from './picker_field.module.css';

interface PickerFieldProps {
  readonly value: string;
  readonly placeholder: string;
  readonly onTap: () => unknown;
  /** Says that there are choices behind it. */
  readonly arrow?: boolean;
}

/** Stands among fields for a value that isn't typed but picked: a date, or a number on a wheel. */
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

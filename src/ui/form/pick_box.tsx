import { Picture } from '../basic/picture';
import { iconDropDown } from '../pictures';
import css from './pick_box.module.css';

interface PickBoxProps {
  readonly value: string;
  readonly hint: string;
  readonly onTap: () => unknown;
  /** Says that there are choices behind it. */
  readonly arrow?: boolean;
}

/** Stands among fields for a value that isn't typed but picked: a date, or a number on a wheel. */
export const PickBox = ({ value, hint, onTap, arrow }: PickBoxProps) => (
  <button type="button" class={css.pick} aria-label={value ? `${hint} ${value}` : hint} onClick={onTap}>
    {value ? <span>{value}</span> : <span class={css.hint}>{hint}</span>}
    {arrow && <Picture of={iconDropDown} size={12} color="var(--hint)" />}
  </button>
);

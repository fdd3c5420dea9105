import type { ComponentChildren } from 'preact';
import { iconSelectOffCircle, icRadioChecked } from '../pictures';
import { type Choices, entriesOf } from './choices';
import { Icon } from './icon';
import css from './radio_group.module.css';

interface RadioGroupProps<Value> {
  /** An `extra` stands beside the label and has taps of its own. */
  readonly choices: Choices<Value, ComponentChildren, { readonly extra?: ComponentChildren }>;
  /** What is chosen; nothing, when it is none of them. */
  readonly value: Value | undefined;
  /** Comes for every tap, also on what is chosen already. */
  readonly onChoose: (value: Value) => unknown;
  /**
   * `marks` stand in a row, `lines` below each other, and `rows` fill a card, each with its tick at the right;
   * `segments` switch between few views or values.
   */
  readonly variant?: 'marks' | 'lines' | 'rows' | 'segments';
  /** Of segments, in pixels; without it they fill their row. */
  readonly width?: number;
  /** Rows of one line each. */
  readonly dense?: boolean;
}

/** One of a few, all in sight. It shows what `value` says: a tap alone changes nothing. */
export const RadioGroup = <Value extends string | number>({
  choices,
  value,
  onChoose,
  variant = 'marks',
  width,
  dense,
}: RadioGroupProps<Value>) => (
  <div class={css[variant]} role="radiogroup" data-dense={dense} style={{ width }}>
    {entriesOf(choices).map((option) => (
      <div key={option.value} class={css.option}>
        <button
          type="button"
          role="radio"
          aria-checked={option.value === value}
          onClick={() => onChoose(option.value)}
        >
          {(variant === 'marks' || variant === 'lines') && <Mark on={option.value === value} />}
          {variant === 'rows' ? <span>{option.label}</span> : option.label}
          {variant === 'rows' && <Mark on={option.value === value} />}
        </button>
        {option.extra}
      </div>
    ))}
  </div>
);

const Mark = ({ on }: { readonly on: boolean }) => (
  <Icon
    of={on ? icRadioChecked : iconSelectOffCircle}
    size={16}
    color={on ? 'var(--primary)' : 'var(--help)'}
  />
);

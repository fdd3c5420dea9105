import type { ComponentChildren } from 'preact';
import { iconSelectOffCircle, icRadioChecked } from '../pictures';
import { type Choices, entriesOf } from './choices';
import { Icon } from './icon';
import css from './radio_group.module.css';

interface RadioGroupProps<Value> {
  /** The choices. `extra` is shown next to the label of a choice. A tap on `extra` doesn't select the choice. */
  readonly choices: Choices<Value, ComponentChildren, { readonly extra?: ComponentChildren }>;
  /** The value of the selected choice. Undefined if no choice is selected. */
  readonly value: Value | undefined;
  /** Called when the user taps a choice, even if this choice is selected already. */
  readonly onChoose: (value: Value) => unknown;
  /**
   * How the choices look. `marks` stand next to each other, and `lines` below each other. `rows` fill a card, with the
   * mark at the right end. `segments` are for switching between a few views or values.
   */
  readonly variant?: 'marks' | 'lines' | 'rows' | 'segments';
  /** The width of `segments`, in pixels. By default they fill their row. */
  readonly width?: number;
  /** Whether the rows of the variant `rows` are higher, for example for payment methods with an icon. */
  readonly tall?: boolean;
}

/** Shows all choices and marks the selected one. A tap only calls `onChoose`: the mark moves when `value` changes. */
export const RadioGroup = <Value extends string | number>({
  choices,
  value,
  onChoose,
  variant = 'marks',
  width,
  tall,
}: RadioGroupProps<Value>) => (
  <div class={css[variant]} role="radiogroup" data-tall={tall} style={{ width }}>
    {entriesOf(choices).map((option) => (
      <div key={option.value} class={css.option} data-chosen={option.value === value}>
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

import type { ComponentChildren } from 'preact';
import { icRadioChecked, iconSelectOffCircle } from '../pictures';
import { type Choices, entriesOf } from './choices';
import css from './choose.module.css';
import { Picture } from './picture';

interface ChooseProps<Value> {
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
  readonly look?: 'marks' | 'lines' | 'rows' | 'segments';
  /** Of segments, in pixels; without it they fill their row. */
  readonly width?: number;
  /** Rows of one line each. */
  readonly dense?: boolean;
}

/** One of a few, all in sight. It shows what `value` says: a tap alone changes nothing. */
export const Choose = <Value extends string | number>({
  choices,
  value,
  onChoose,
  look = 'marks',
  width,
  dense,
}: ChooseProps<Value>) => (
  <div class={css[look]} role="radiogroup" data-dense={dense} style={{ width }}>
    {entriesOf(choices).map((option) => (
      <div key={option.value} class={css.option}>
        <button
          type="button"
          role="radio"
          aria-checked={option.value === value}
          onClick={() => onChoose(option.value)}
        >
          {(look === 'marks' || look === 'lines') && <Mark on={option.value === value} />}
          {look === 'rows' ? <span>{option.label}</span> : option.label}
          {look === 'rows' && <Mark on={option.value === value} />}
        </button>
        {option.extra}
      </div>
    ))}
  </div>
);

const Mark = ({ on }: { readonly on: boolean }) => (
  <Picture
    of={on ? icRadioChecked : iconSelectOffCircle}
    size={16}
    color={on ? 'var(--primary)' : 'var(--help)'}
  />
);

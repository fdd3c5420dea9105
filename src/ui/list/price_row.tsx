import type { ComponentChildren } from 'preact';
import css from './price_row.module.css';

interface PriceRowProps {
  /** The ending, and three more. */
  readonly cells: readonly ComponentChildren[];
  /** Names the columns. */
  readonly head?: boolean;
  /** Every other line has it, so that the eye keeps to one. */
  readonly grey?: boolean;
}

/** A line of a table of endings: four columns of one width. */
export const PriceRow = ({ cells, head, grey }: PriceRowProps) => (
  <div class={head ? `${css.row} ${css.head}` : css.row} data-grey={grey}>
    {cells.map((cell, at) => (
      <span key={at}>{cell}</span>
    ))}
  </div>
);

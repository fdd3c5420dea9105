import type { ComponentChildren } from 'preact';
import css from './price_row.module.css';

interface PriceRowProps {
  /** Four cells. The first one is the domain ending, such as ".com". */
  readonly cells: readonly ComponentChildren[];
  /** Whether this is the header row. */
  readonly head?: boolean;
  /** Whether the row has a grey background. Set for every other row. */
  readonly grey?: boolean;
}

/** A row in a table of domain endings. It has four columns of equal width. */
export const PriceRow = ({ cells, head, grey }: PriceRowProps) => (
  <div class={head ? `${css.row} ${css.head}` : css.row} data-grey={grey}>
    {cells.map((cell, at) => (
      <span key={at}>{cell}</span>
    ))}
  </div>
);

import type { ComponentChildren } from 'preact';
import css from './statistics.module.css';

interface Statistic {
  readonly name: ComponentChildren;
  readonly value: ComponentChildren;
  /** A small text below the name, which says what is counted. */
  readonly note?: string;
  /** Whether the number takes a whole line. By default it takes half a line. */
  readonly wide?: boolean;
}

/** A panel of important numbers, two per line. Each number stands above its name. */
export const Statistics = ({ of: figures }: { readonly of: readonly Statistic[] }) => (
  <dl class={css.figures}>
    {figures.map(({ name, value, note, wide }, at) => (
      <div key={at} class={wide ? css.wide : placeOf(figures, at) % 2 === 1 ? css.second : undefined}>
        <dt>
          {name}
          {note && <small>{note}</small>}
        </dt>
        <dd>{value}</dd>
      </div>
    ))}
  </dl>
);

/** Returns how many half lines the numbers before the index `at` take. */
const placeOf = (figures: readonly Statistic[], at: number) =>
  figures.slice(0, at).reduce((places, { wide }) => places + (wide ? 2 : 1), 0);

import type { ComponentChildren } from 'preact';
import css from './statistics.module.css';

interface Statistic {
  readonly name: ComponentChildren;
  readonly value: ComponentChildren;
  /** Says in small letters what is counted. */
  readonly note?: string;
  /** Has a line of its own. */
  readonly wide?: boolean;
}

/** What counts most, two beside each other in a panel, each above its name. */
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

/** How many places of a half line each lie before it. */
const placeOf = (figures: readonly Statistic[], at: number) =>
  figures.slice(0, at).reduce((places, { wide }) => places + (wide ? 2 : 1), 0);

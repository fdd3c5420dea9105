import type { ComponentChildren } from 'preact';
import css from './statistics.module.css';

interface Statistic {
  readonly name: ComponentChildren;
  readonly value: ComponentChildren;
}

/** A panel of important numbers, two per line. Each number stands above its name. */
export const Statistics = ({ of: figures }: { readonly of: readonly Statistic[] }) => (
  <dl class={css.figures}>
    {figures.map(({ name, value }, at) => (
      <div key={at}>
        <dt>{name}</dt>
        <dd>{value}</dd>
      </div>
    ))}
  </dl>
);

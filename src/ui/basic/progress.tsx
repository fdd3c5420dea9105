import css from './progress.module.css';

/** A bar that is filled in part: 0 is empty, 1 is full. */
export const Progress = ({ part }: { readonly part: number }) => (
  <div class={css.progress}>
    <i style={{ width: `${Math.min(1, part) * 100}%` }} />
  </div>
);

import css from './progress.module.css';

/** A bar that shows which part is done, or left: from 0 to 1. */
export const Progress = ({ part }: { readonly part: number }) => (
  <div class={css.progress}>
    <i style={{ width: `${Math.min(1, part) * 100}%` }} />
  </div>
);

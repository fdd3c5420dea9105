import css from './count.module.css';

interface CountProps {
  readonly of: number;
  /** More than this shows as "99+". */
  readonly most?: number;
}

/** How many things wait: at the corner of the picture that leads to them. Nothing when there are none. */
export const Count = ({ of: count, most = 99 }: CountProps) =>
  count > 0 ? <b class={css.count}>{count > most ? '99+' : count}</b> : null;

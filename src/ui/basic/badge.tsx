import css from './badge.module.css';

interface BadgeProps {
  readonly of: number;
  /** More than this shows as "99+". */
  readonly max?: number;
}

/** How many things wait: at the corner of the picture that leads to them. Nothing when there are none. */
export const Badge = ({ of: count, max = 99 }: BadgeProps) =>
  count > 0 ? <b class={css.count}>{count > max ? '99+' : count}</b> : null;

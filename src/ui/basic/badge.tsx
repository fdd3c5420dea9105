import css from './badge.module.css';

interface BadgeProps {
  readonly of: number;
  /** The highest number on the badge, by default 99. A higher count is shown as "99+". */
  readonly max?: number;
}

/** A count at the corner of an icon, for example of unread messages. Hidden if the count is 0. */
export const Badge = ({ of: count, max = 99 }: BadgeProps) =>
  count > 0 ? <b class={css.count}>{count > max ? '99+' : count}</b> : null;

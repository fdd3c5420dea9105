import { badgeRankingFirst, badgeRankingSecond, badgeRankingThird } from '../pictures';
import { Icon } from './icon';
import css from './rank_badge.module.css';

const BADGES = [badgeRankingFirst, badgeRankingSecond, badgeRankingThird];

/** Shows a position in a ranking, counted from 0. The first three positions have a badge, the others a number. */
export const RankBadge = ({ at }: { readonly at: number }) => (
  <i class={css.place}>{BADGES[at] ? <Icon of={BADGES[at]} size={24} /> : String(at + 1).padStart(2, '0')}</i>
);

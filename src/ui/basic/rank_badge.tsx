import { badgeRankingFirst, badgeRankingSecond, badgeRankingThird } from '../pictures';
import { Icon } from './icon';
import css from './rank_badge.module.css';

const BADGES = [badgeRankingFirst, badgeRankingSecond, badgeRankingThird];

/** The place of something in a ranking, from 0 on: the first three have a badge. */
export const RankBadge = ({ at }: { readonly at: number }) => (
  <i class={css.place}>{BADGES[at] ? <Icon of={BADGES[at]} size={24} /> : String(at + 1).padStart(2, '0')}</i>
);

import { displayIdnDomain } from '#/base/domain_names';
import { t, tServer } from '#/base/i18n';
import { type Infer, list, record, text } from '#/base/record';
import { call } from '../call';
import { dataOf } from '../replies';

/**
 * A row of a ranking. It contains either the auction `id` of the domain `ym`, which ends after the time `sysj`, or the
 * bidder `uid` with `cjcs` bids.
 */
export const RankingPlace = record({ mc: text, sysj: text, ym: text, id: text, uid: text, cjcs: text });
export type RankingPlace = Infer<typeof RankingPlace>;

/**
 * The rankings of the hall: `hmjj` ranks domains, `dkjj` ranks bidders, and `cnxh` contains domains that the user may
 * like.
 */
export const HallRankings = record({
  hmjj: list(RankingPlace),
  dkjj: list(RankingPlace),
  cnxh: list(RankingPlace),
});
export type HallRankings = Infer<typeof HallRankings>;

interface Ranking {
  readonly name: string;
  readonly list: keyof HallRankings;
  readonly title: (row: RankingPlace) => string;
  readonly subtitle: (row: RankingPlace) => string;
}

const domain = ({ ym }: RankingPlace): string => displayIdnDomain(ym, '-');

export const RANK_TYPES = {
  hm: { name: '好米榜', list: 'hmjj', title: domain, subtitle: ({ sysj }) => tServer(sysj) },
  db: {
    name: '大饼榜',
    list: 'dkjj',
    title: ({ uid }) => t('竞拍号{uid}', { uid }),
    subtitle: ({ cjcs }) => t('{cjcs}次', { cjcs }),
  },
  cnxh: { name: '猜你喜欢', list: 'cnxh', title: domain, subtitle: () => '' },
} as const satisfies Readonly<Record<string, Ranking>>;
export type RankType = keyof typeof RANK_TYPES;

export const getHallRankings = call('app/jjbang', { reply: dataOf(HallRankings) });

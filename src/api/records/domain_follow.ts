import { int, type Of, record, text } from '#/base/record';

/** A domain on sale that the user follows: its price `qian`, last changed at `gxsj`, and the seller `uid`. */
export const DomainFollowData = record({
  uid: text,
  qian: text,
  ym: text,
  gxsj: text,
  zt: int,
  id: text,
  bz: text,
  zt_txt: text,
  /** "1": the seller stays unnamed. */
  mjid_yin: text,
  /** The seller's shop. */
  dpurl: text,
});
export type DomainFollowData = Of<typeof DomainFollowData>;

const TONES: Readonly<Record<number, 'primary' | 'success'>> = { 0: 'primary', 1: 'success' };

export const statusColor = ({ zt }: Pick<DomainFollowData, 'zt'>) => TONES[zt] ?? 'content';
export const isHideMj = ({ mjid_yin }: Pick<DomainFollowData, 'mjid_yin'>): boolean => mjid_yin === '1';
export const showId = (row: Pick<DomainFollowData, 'uid' | 'mjid_yin'>): string =>
  isHideMj(row) ? '***' : row.uid;

import type { DomainEntry } from '#/api/transfers/entry';

const TONES: Readonly<Record<number, 'title' | 'warning' | 'link' | 'success' | 'error'>> = {
  0: 'title',
  1: 'warning',
  2: 'link',
  3: 'success',
  4: 'error',
  9: 'title',
};
export const entryTone = ({ zt }: Pick<DomainEntry, 'zt'>) => TONES[zt] ?? 'content';

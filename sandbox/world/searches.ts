/** A saved search of one market. Its conditions are a URL query string. */
export interface SavedSearch {
  readonly id: number;
  readonly market: 'drops' | 'auctions' | 'listings';
  readonly name: string;
  readonly conditions: string;
}

/**
 * Conditions are stored already encoded, so a reserved character must be escaped here: the comma
 * in `cha,kafei` becomes `%2C`.
 */
const SEARCHES = [
  ['双拼', 'ymhz=com&ymgc=2&ymcd_1=6&ymcd_2=12'],
  ['五位以内', 'ymcd_2=5&jgpx=4&jgpx2=1'],
  ['茶叶和咖啡行业的拼音域名', `gjz_cha=${encodeURIComponent('cha,kafei')}&gjz_wz1=1`],
  ['千元以下', 'jg_2=1000'],
  ['四数字', 'ymgc=1&ymcd_1=4&ymcd_2=4'],
] as const;

/**
 * Ids run 1–5, 11–15 and 21–25 by market. They stay unique only up to ten searches; an eleventh
 * would get 11 twice.
 */
export const savedSearches = (): SavedSearch[] =>
  (['drops', 'auctions', 'listings'] as const).flatMap((market, i) =>
    SEARCHES.map(([name, conditions], k) => ({ id: 10 * i + k + 1, market, name, conditions })),
  );

/** How much room a text takes beside others, in Chinese characters. */
export const textWidth = (text: string): number =>
  [...text].reduce((room, character) => room + (character > '\u2e7f' ? 1 : 0.56), 0);

/** Lets names that are parted by commas alone go on in the next line between them, not within one. */
export const breakAfterCommas = (names: string): string => names.replaceAll(/,(?=[a-z])/gi, ',\u200b');

/** How much room a text takes beside others, in Chinese characters. */
export const roomOf = (text: string): number =>
  [...text].reduce((room, character) => room + (character > '\u2e7f' ? 1 : 0.56), 0);

/** Lets names that are parted by commas alone go on in the next line between them, not within one. */
export const betweenNames = (names: string): string => names.replaceAll(/,(?=[a-z])/gi, ',\u200b');

/** Returns the approximate width of a text. The unit is the width of a Chinese character. */
export const textWidth = (text: string): number =>
  [...text].reduce((room, character) => room + (character > '\u2e7f' ? 1 : 0.56), 0);

/** Allows line breaks after the commas in a list of names, so that no name is split. */
export const breakAfterCommas = (names: string): string => names.replaceAll(/,(?=[a-z])/gi, ',\u200b');

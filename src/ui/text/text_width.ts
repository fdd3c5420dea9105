/** Returns the approximate width of a text. The unit is the width of a Chinese character. */
export const textWidth = (text: string): number =>
  [...text].reduce((room, character) => room + (character > '\u2e7f' ? 1 : 0.56), 0);

/** How much room a text takes beside others, in Chinese characters. */
export const roomOf = (text: string): number =>
  [...text].reduce((room, character) => room + (character > '\u2e7f' ? 1 : 0.56), 0);

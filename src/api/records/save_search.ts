import { type Of, record, text } from '#/base/record';

/** A search that the user has saved under the name `mc`, with its conditions `nr` written as in an address. */
export const SaveSearchData = record({ id: text, mc: text, nr: text });
export type SaveSearchData = Of<typeof SaveSearchData>;

export const shortMc = ({ mc }: Pick<SaveSearchData, 'mc'>): string => {
  const letters = Array.from(mc);
  return letters.length > 10 ? `${letters.slice(0, 10).join('')}...` : mc;
};

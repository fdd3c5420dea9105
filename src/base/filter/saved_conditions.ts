import { decodeUrlText } from '../plain_text';
import { COMMON_FIELDS } from '../wire_names';
import type { FilterType } from './filter_type';

// Searches that the server keeps have their conditions written as in an address.

type Conditions = Readonly<Record<string, string>>;

/** The conditions of a search that the user has saved as it was sent; a "+" in them is one. */
export const parseConditionMap = (saved: string): Conditions =>
  Object.fromEntries(
    saved.split('&').flatMap((piece) => {
      const end = piece.indexOf('=');
      const name = piece.slice(0, end);
      return end < 1 || COMMON_FIELDS.has(name) ? [] : [[name, decodeUrlText(piece.slice(end + 1))]];
    }),
  );

/** The conditions of a search that the server proposes; it encodes their values twice. */
export const parsePreset = (preset: string): Conditions =>
  Object.fromEntries(
    [...new URLSearchParams(preset)].map(([name, value]) => [
      name,
      decodeUrlText(value.replaceAll('+', ' ')),
    ]),
  );

/** Sold listings are a list of their own. */
export const listingTypeOf = (type: FilterType, { zt }: Conditions): FilterType =>
  type.startsWith('onePrice') && zt === '1' ? 'onePriceSuccessRecord' : type;

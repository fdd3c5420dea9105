import { decodeUrlText } from '../plain_text';
import { COMMON_FIELDS } from '../wire_names';
import type { FilterType } from './filter_type';

// The server stores the conditions of a search in the format of a URL query.

type Conditions = Readonly<Record<string, string>>;

/** Reads the conditions of a search that the user has saved. A "+" in them is a plus sign, not a space. */
export const parseConditionMap = (saved: string): Conditions =>
  Object.fromEntries(
    saved.split('&').flatMap((piece) => {
      const end = piece.indexOf('=');
      const name = piece.slice(0, end);
      return end < 1 || COMMON_FIELDS.has(name) ? [] : [[name, decodeUrlText(piece.slice(end + 1))]];
    }),
  );

/** Reads the conditions of a search that the server suggests. The server URL-encodes their values twice. */
export const parsePreset = (preset: string): Conditions =>
  Object.fromEntries(
    [...new URLSearchParams(preset)].map(([name, value]) => [
      name,
      decodeUrlText(value.replaceAll('+', ' ')),
    ]),
  );

/** Sold fixed-price listings (`zt` is "1") have a list of their own. */
export const listingTypeOf = (type: FilterType, { zt }: Conditions): FilterType =>
  type.startsWith('onePrice') && zt === '1' ? 'onePriceSuccessRecord' : type;

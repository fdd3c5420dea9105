import { getPlacesScript } from '#/api/registrants';
import { Failure } from '#/base/failure';
import { orderedEntries, parseJson } from '#/base/json';
import { isJsonObject, text } from '#/base/record';
import { Resource } from '#/state';
import { AddressCity, AddressDistrict, AddressProvince } from '#/ui';

/**
 * The provinces, cities and districts of China, as the registrar's website lists them. The `areaid` of a district is
 * its postcode.
 */
export const registrarPlaces = new Resource({
  load: async (options) => parseScript(await getPlacesScript.with(options)()),
});

const DECLARATION = 'var threeSelectData =';

/** Reads the object with the places from a script of the server. The script itself is never executed. */
export function parseScript(script: string): readonly AddressProvince[] {
  const declared = script.indexOf(DECLARATION);
  if (declared < 0) throw new Failure('Missing threeSelectData declaration');
  const start = script.indexOf('{', declared + DECLARATION.length);
  if (start < 0) throw new Failure('Missing threeSelectData object start');
  const provinces = entriesOf(parsed(objectAt(script, start)), 'threeSelectData').map(
    ([province, within]) => {
      const cities = itemsOf(within, province).map(([city, inCity]) => {
        const districts = itemsOf(inCity, `${province}.${city}`);
        const district = districts.map(([area, areaid]) =>
          AddressDistrict.parse({ area, areaid: text(areaid) }),
        );
        return AddressCity.parse({ city, district });
      });
      return AddressProvince.parse({
        province,
        cities: cities.filter(({ district }) => district.length > 0),
      });
    },
  );
  const known = provinces.filter(({ cities }) => cities.length > 0);
  if (known.length === 0) throw new Failure('threeSelectData is empty');
  return known;
}

/** Returns the text of an object, from the brace at `start` to the matching closing brace. */
function objectAt(script: string, start: number): string {
  let depth = 0;
  for (let end = start; end < script.length; end++) {
    if (script[end] === '{') depth++;
    if (script[end] === '}' && --depth === 0) return script.slice(start, end + 1);
  }
  throw new Failure('Unclosed threeSelectData object');
}

/** Parses an object literal. Unlike in JSON, keys can be without quotes, and a list can end with ",". */
function parsed(object: string): unknown {
  const strict = object
    .replaceAll(/,(\s*[}\]])/g, '$1')
    .replaceAll(
      /([{,]\s*)([^"'{}[\],:]+?)\s*:/g,
      (_, before: string, key: string) => `${before}${JSON.stringify(key.trim())}:`,
    );
  try {
    return parseJson(strict);
  } catch {
    throw new Failure('threeSelectData is not a valid object');
  }
}

function entriesOf(value: unknown, path: string) {
  if (!isJsonObject(value)) throw new Failure(`Invalid map at ${path}`);
  return orderedEntries(value);
}

const itemsOf = (place: unknown, path: string) =>
  entriesOf(Object.fromEntries(entriesOf(place, path)).items, `${path}.items`);

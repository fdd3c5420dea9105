import serverTable from './server_characters.json';
import table from './zh_hk.json';

const characters = table.characters.split(' ').map((pair) => [...pair] as [string, string]);
const forms = new Map([...Object.entries(table.phrases), ...characters]);
const longestFirst = [...forms.keys()].sort((a, b) => b.length - a.length);
const convertible = new RegExp(
  longestFirst.map((form) => form.replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&')).join('|'),
  'gu',
);
const converted = new Map(table.unchanged.map((text) => [text, text]));

/**
 * Converts a text of the app to traditional Chinese. Phrases are converted as a whole, because some characters have
 * several traditional forms.
 */
export function toTraditional(text: string): string {
  let own = converted.get(text);
  if (own === undefined) {
    own = text.replace(convertible, (part) => forms.get(part)!);
    converted.set(text, own);
  }
  return own;
}

const traditionalOf = [...serverTable.traditional];
const serverForms = new Map([...serverTable.simplified].map((char, i) => [char, traditionalOf[i]!]));

/** Converts a text from the server to traditional Chinese, character by character. */
export const serverTextToTraditional = (text: string): string =>
  Array.from(text, (char) => serverForms.get(char) ?? char).join('');

import type { ComponentChildren } from 'preact';
import css from './names.module.css';

const LATIN = String.raw`(?:(?!\p{Script=Han})[\p{L}\p{M}\p{N}_@*-])+`;
/**
 * Matches a Chinese name only at the start of the text, or after a space or punctuation. At other places, the words
 * before the domain would match too.
 */
const CHINESE = String.raw`(?<![^\s,，、;；:：“"'(（「[])[\w-]*\p{Script=Han}+`;
const ENDING = String.raw`(?:[a-z][a-z\d-]*|中国|公司|网络)`;
/** Matches a domain and the punctuation around it, which stays on the same line. */
const DOMAIN = new RegExp(
  String.raw`([[“"'(（「]?(?:${LATIN}|${CHINESE})(?:\.(?:${LATIN}|\p{Script=Han}+))*\.${ENDING}[\],，、;；。”"')）」？！?!]*)`,
  'giu',
);

/** Matches the unit "元" and the digit before it. If the amount is in another element, the text starts with the unit. */
const YUAN = /(^|\d)( ?)元/g;
const NO_BREAK = '\u2060';
const NO_BREAK_SPACE = '\u00a0';

/**
 * Prevents line breaks inside amounts and domains. Only a domain that is longer than a line is broken.
 *
 * A list such as "a.com,b.com" can then be broken after the comma. By default, browsers break such a list only after
 * hyphens.
 */
export const keepTogether = (text: string): ComponentChildren =>
  text.split(DOMAIN).map((part, at) =>
    at % 2 === 1 ? (
      <span key={at} class={css.whole}>
        {part}
      </span>
    ) : (
      part.replaceAll(YUAN, (_, digit: string, space) => `${digit}${space ? NO_BREAK_SPACE : NO_BREAK}元`)
    ),
  );

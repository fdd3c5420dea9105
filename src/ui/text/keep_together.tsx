import type { ComponentChildren } from 'preact';
import css from './names.module.css';

const LATIN = String.raw`(?:(?!\p{Script=Han})[\p{L}\p{M}\p{N}_@*-])+`;
/** Must follow the start of the text, a space or punctuation. Otherwise the words before the domain would match too. */
const CHINESE = String.raw`(?<![^\s,，、;；:：“"'(（「[])[\w-]*\p{Script=Han}+`;
const ENDING = String.raw`(?:[a-z][a-z\d-]*|中国|公司|网络)`;
/** Matches a domain and the punctuation around it, which stays on the same line. */
const DOMAIN = new RegExp(
  String.raw`([[“"'(（「]?(?:${LATIN}|${CHINESE})(?:\.(?:${LATIN}|\p{Script=Han}+))*\.${ENDING}[\],，、;；。”"')）」？！?!]*)`,
  'giu',
);

/** An amount and its unit, or the unit after an amount that has an element of its own. */
const YUAN = /(^|\d)( ?)元/g;
const NO_BREAK = '\u2060';
const NO_BREAK_SPACE = '\u00a0';

/**
 * Returns the text so that a line break splits no amount, and a domain only if the domain is longer than a line. By
 * default, a list such as "a.com,b.com" has no place for a line break, except after the hyphens of its names.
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

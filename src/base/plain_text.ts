import { isEmail } from './formats';

/** The text alone, for lines that show no markup. */
export const removeHtmlTags = (text: string): string => text.replace(/<[^>]*>/g, '');

/** The ways to write a line that a text with tags explains, such as "格式1：域名|预算", without its examples. */
export const lineFormatsIn = (text: string): string =>
  removeHtmlTags(text.replace(/<br\s*\/?>|<\/(?:p|div|li)>/gi, '\n'))
    .split(/\r?\n/)
    .map((line) => line.replace(/(?:&nbsp;|[ \t])+/g, ' ').trim())
    .filter((line) => /^格式\s*\d+\s*[：:]/.test(line))
    .join('\n');

const NAMED: Readonly<Record<string, string>> = { amp: '&', lt: '<', gt: '>', quot: '"' };

/**
 * What the server has written for its web pages, as it was typed. Only whole references are its own: in "?a=1&region=cn"
 * nothing stands for another character, and whatever is read here may be saved again.
 */
export const unescapeHtml = (text: string): string =>
  text.replace(
    /&(?:#(\d+)|#x([\da-f]+)|(amp|lt|gt|quot));/gi,
    (found, decimal?: string, hex?: string, name?: string) => {
      const code = decimal ? Number(decimal) : parseInt(hex ?? '', 16);
      return name ? (NAMED[name] ?? found) : code <= 0x10ffff ? String.fromCodePoint(code) : found;
    },
  );

/** What is written as in an address; a "%" that stands for nothing leaves the text as it is. */
export function decodeUrlText(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** An address as servers read it: "%5F" is "_" there, also beside a "%" that stands for nothing. */
export const decodeUrlEscapes = (address: string): string =>
  address.replace(/%([2-7][\da-f])/gi, (_, code: string) => String.fromCharCode(parseInt(code, 16)));

/** "王**". */
export const maskedName = (name: string): string => {
  const [first = '', ...rest] = name;
  return first + '*'.repeat(rest.length);
};

/** "a****@a.example". */
export const maskedEmail = (email: string): string =>
  isEmail(email) ? `${email[0]}****${email.slice(email.lastIndexOf('@'))}` : email;

import { isEmail } from './formats';

/** Removes the HTML tags from a text, for places that can't show HTML. */
export const removeHtmlTags = (text: string): string => text.replace(/<[^>]*>/g, '');

/** Returns the line formats that an HTML text explains, such as "格式1：域名|预算". Leaves out the examples. */
export const lineFormatsIn = (text: string): string =>
  removeHtmlTags(text.replace(/<br\s*\/?>|<\/(?:p|div|li)>/gi, '\n'))
    .split(/\r?\n/)
    .map((line) => line.replace(/(?:&nbsp;|[ \t])+/g, ' ').trim())
    .filter((line) => /^格式\s*\d+\s*[：:]/.test(line))
    .join('\n');

/** Returns the lines that aren't blank, trimmed. */
export function nonBlankLines(text: string): readonly string[] {
  return text.split(/\r\n|\r|\n/).flatMap((line) => line.trim() || []);
}

const NAMED: Readonly<Record<string, string>> = { amp: '&', lt: '<', gt: '>', quot: '"' };

/**
 * Decodes the HTML entities in a value from the server, so that it reads as it was typed. Only complete entities are
 * decoded: "?a=1&region=cn" doesn't change, because the result may be saved again.
 */
export const unescapeHtml = (text: string): string =>
  text.replace(
    /&(?:#(\d+)|#x([\da-f]+)|(amp|lt|gt|quot));/gi,
    (found, decimal?: string, hex?: string, name?: string) => {
      const code = decimal ? Number(decimal) : parseInt(hex ?? '', 16);
      return name ? (NAMED[name] ?? found) : code <= 0x10ffff ? String.fromCodePoint(code) : found;
    },
  );

/** Decodes URL-encoded text. Returns the text unchanged if it contains an invalid "%". */
export function decodeUrlText(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** Decodes the ASCII characters in an address as servers do: "%5F" becomes "_". Other "%" signs don't change. */
export const decodeUrlEscapes = (address: string): string =>
  address.replace(/%([2-7][\da-f])/gi, (_, code: string) => String.fromCharCode(parseInt(code, 16)));

/** Returns the first character and two stars: "王**". */
export const maskedName = (name: string): string => {
  const [first = '', ...rest] = name;
  return first + '*'.repeat(rest.length);
};

/** Returns a text such as "a****@a.example". Doesn't change a text that is not an email address. */
export const maskedEmail = (email: string): string =>
  isEmail(email) ? `${email[0]}****${email.slice(email.lastIndexOf('@'))}` : email;

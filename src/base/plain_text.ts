import { isEmail } from './formats';

/** The text alone, for lines that show no markup. */
export const removeHtmlTags = (text: string): string => text.replace(/<[^>]*>/g, '');

/** What is written as in an address; a "%" that stands for nothing leaves the text as it is. */
export function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** "王**". */
export const nameDesensitize = (name: string): string => {
  const [first = '', ...rest] = name;
  return first + '*'.repeat(rest.length);
};

/** "a****@a.example". */
export const emailDesensitize = (email: string): string =>
  isEmail(email) ? `${email[0]}****${email.slice(email.lastIndexOf('@'))}` : email;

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

const LOCAL_PART = String.raw`[^<>()[\]\\.,;:\s@"]+(?:\.[^<>()[\]\\.,;:\s@"]+)*|".+"`;
const HOST = String.raw`\[\d{1,3}(?:\.\d{1,3}){3}\]|(?:[a-zA-Z\d-]+\.)+[a-zA-Z]{2,}`;
const EMAIL = new RegExp(`^(?:${LOCAL_PART})@(?:${HOST})$`);

export const isEmail = (text: string): boolean => EMAIL.test(text);

/** Of a new password the form asks no more than this; the server may. */
export const isMatchPwd = (text: string): boolean => /^\S{8,32}$/.test(text);

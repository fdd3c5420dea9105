// The letters and digits of all scripts: owners have domains such as 二〇二六.com, ホテル.com and müller.com.
const LETTER = String.raw`\p{L}\p{M}\p{N}`;
const LABEL = `(?:xn--)?[${LETTER}](?:[${LETTER}-]{0,61}[${LETTER}])?`;
const NAME = new RegExp(String.raw`^${LABEL}(?:\.${LABEL})*$`, 'iu');
const LONGEST = 253;

/** Whether the text can't be a domain or a label of a domain. */
export function hasInvalidChars(text: string): boolean {
  const name = text.trim();
  return name.length > LONGEST || !NAME.test(name);
}

/** Whether the text is a whole domain, with its suffix. */
export const isDomainName = (text: string): boolean => text.includes('.') && !hasInvalidChars(text);

export const isChinese = (text: string): boolean => /^[\u4E00-\u9FA5]+$/.test(text);

/** Returns "com.cn" for "a.Com.Cn". Undefined if there is no suffix. */
export const domainSuffix = (domain: string): string | undefined =>
  /^[^.]*\.(.+)$/.exec(domain)?.[1]!.toLowerCase();

const LOCAL_PART = String.raw`[^<>()[\]\\.,;:\s@"]+(?:\.[^<>()[\]\\.,;:\s@"]+)*|".+"`;
const HOST = String.raw`\[\d{1,3}(?:\.\d{1,3}){3}\]|(?:[a-zA-Z\d-]+\.)+[a-zA-Z]{2,}`;
const EMAIL = new RegExp(`^(?:${LOCAL_PART})@(?:${HOST})$`);

export const isEmail = (text: string): boolean => EMAIL.test(text);

/** Characters that nobody sees. Chat programs and web pages add them to copied text. */
const INVISIBLE = /[\p{Cf}\p{Default_Ignorable_Code_Point}]/gu;

/** Whether the text contains characters that nobody sees, so that the user can't type the text again. */
export const hasInvisible = (text: string): boolean => text.search(INVISIBLE) >= 0;

export const removeInvisible = (text: string): string => text.replace(INVISIBLE, '');

/**
 * Whether the user can sign in later by typing this new password. They can't type characters that they don't see. A
 * pasted password can contain such a character, or a space at its start or end.
 */
export const canRetype = (password: string): boolean =>
  password === password.trim() && !hasInvisible(password);

/** The only rule that the form checks for a new password. The server may have more rules. */
export const isPassword = (text: string): boolean => /^\S{8,32}$/.test(text) && canRetype(text);

const LETTER = String.raw`[a-z\d\u4E00-\u9FFF]`;
const LABEL = `(?:xn--)?${LETTER}(?:[a-z\\d\\u4E00-\\u9FFF-]{0,61}${LETTER})?`;
const NAME = new RegExp(String.raw`^${LABEL}(?:\.${LABEL})*$`, 'i');
const LONGEST = 253;

/** It can't be a domain, or a label of one. */
export function hasInvalidChars(text: string): boolean {
  const name = text.trim();
  return name.length > LONGEST || !NAME.test(name);
}

/** A whole domain, with its ending. */
export const isDomainName = (text: string): boolean => text.includes('.') && !hasInvalidChars(text);

/** Blank lines don't count. */
export const areDomainNames = (lines: string): boolean =>
  lines.split('\n').every((line) => line.trim() === '' || isDomainName(line));

export const isChinese = (text: string): boolean => /^[\u4E00-\u9FA5]+$/.test(text);

/** "com.cn" of "a.Com.Cn"; nothing for what has no ending. */
export const domainSuffix = (domain: string): string | undefined =>
  /^[^.]*\.(.+)$/.exec(domain)?.[1]!.toLowerCase();

const LOCAL_PART = String.raw`[^<>()[\]\\.,;:\s@"]+(?:\.[^<>()[\]\\.,;:\s@"]+)*|".+"`;
const HOST = String.raw`\[\d{1,3}(?:\.\d{1,3}){3}\]|(?:[a-zA-Z\d-]+\.)+[a-zA-Z]{2,}`;
const EMAIL = new RegExp(`^(?:${LOCAL_PART})@(?:${HOST})$`);

export const isEmail = (text: string): boolean => EMAIL.test(text);

/** All that the form asks of a new password; the server may ask for more. */
export const isPassword = (text: string): boolean => /^\S{8,32}$/.test(text);

/** Whole groups of three bytes, and no more than a call takes as arguments. */
const PIECE = 3 << 12;

/** A photo has millions of bytes: letter by letter, its text took seconds and thirty times its size. */
export const toBase64 = (bytes: Uint8Array): string => {
  let text = '';
  for (let at = 0; at < bytes.length; at += PIECE)
    text += btoa(String.fromCharCode.apply(null, bytes.subarray(at, at + PIECE) as unknown as number[]));
  return text;
};

/** A page of a list has a hundred thousand bytes: a loop reads them ten times faster than `Uint8Array.from`. */
export const fromBase64 = (text: string): Uint8Array => {
  const characters = atob(text);
  const bytes = new Uint8Array(characters.length);
  for (let i = 0; i < bytes.length; i++) bytes[i] = characters.charCodeAt(i);
  return bytes;
};

/**
 * How many bytes are converted at once. A multiple of three, so that the Base64 texts can be joined. Small enough for
 * `String.fromCharCode.apply`, which takes a limited number of arguments.
 */
const PIECE = 3 << 12;

/**
 * Converts in blocks. For a photo with millions of bytes, converting each byte alone took seconds and thirty times the
 * memory.
 */
export const toBase64 = (bytes: Uint8Array): string => {
  let text = '';
  for (let at = 0; at < bytes.length; at += PIECE)
    text += btoa(String.fromCharCode.apply(null, bytes.subarray(at, at + PIECE) as unknown as number[]));
  return text;
};

/**
 * Uses a loop, which is ten times faster than `Uint8Array.from`. One page of a list can have a hundred thousand bytes.
 */
export const fromBase64 = (text: string): Uint8Array => {
  const characters = atob(text);
  const bytes = new Uint8Array(characters.length);
  for (let i = 0; i < bytes.length; i++) bytes[i] = characters.charCodeAt(i);
  return bytes;
};

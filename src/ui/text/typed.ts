/** What a field takes of what is typed or pasted into it, after what it held before. */
const READ = {
  phone: (text: string) => text,
  /** Codes: their zeros count. */
  digits: (text: string) => text.replace(/\D/g, ''),
  /** Whole yuan. */
  yuan: (text: string, before: string) => withoutZeros(text.replace(/\D/g, ''), before),
  /** Yuan with at most two decimals, and always with a digit before them. */
  amount: (text: string, before: string) => {
    const [yuan = '', ...decimals] = text.replace(/[^\d.]/g, '').split('.');
    const whole = withoutZeros(yuan, before);
    return decimals.length > 0 ? `${whole || '0'}.${decimals.join('').slice(0, 2)}` : whole;
  },
} as const;

/** Characters as a Chinese keyboard may write them count too. */
export function readTyped(kind: string, text: string, before: string): string {
  if (!(kind in READ)) return text;
  return READ[kind as keyof typeof READ](text.normalize('NFKC').replaceAll('。', '.'), before);
}

/**
 * Zeros in front go as soon as more is typed, but not when something was deleted: who replaces the 1 of 1050 by a 2
 * would otherwise get 250.
 */
const withoutZeros = (digits: string, before: string) =>
  digits.length > before.split('.')[0]!.length ? digits.replace(/^0+(?=\d)/, '') : digits;

import type { Invoice } from '#/api/invoices';

const TONES: Readonly<Record<number, 'link' | 'success' | 'error'>> = {
  0: 'link',
  1: 'success',
  2: 'error',
  9: 'link',
};
export const invoiceTone = ({ zt }: Pick<Invoice, 'zt'>) => TONES[zt] ?? 'rest';

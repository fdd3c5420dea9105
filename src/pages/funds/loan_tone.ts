import type { Loan } from '#/api/funds/credit';

const TONES: Readonly<Record<number, 'primary' | 'success'>> = { 0: 'primary', 1: 'success' };
export const loanTone = ({ zt }: Pick<Loan, 'zt'>) => TONES[zt] ?? 'content';

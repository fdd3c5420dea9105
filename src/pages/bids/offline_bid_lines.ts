import { isDomainName } from '#/base/formats';
import { t } from '#/base/i18n';
import { isAtLeast, parseAmount } from '#/base/money';
import type { OfflineBidsParams } from './params';

type OfflineBid = OfflineBidsParams['lxjjys'][number];

/** Suggests an amount of the server as the budget. The server sends 0 if there is no amount. */
export const suggestBudget = (ym: string, amount: string): OfflineBid => ({
  ym,
  ys: isAtLeast(parseAmount(amount), 1) ? amount : '',
});

const withoutBlanks = (text: string): string => text.replace(/\s/g, '');

/**
 * Reads a line with a domain and, optionally, a budget: "a.com|888", or "a.com 888" as it is pasted from a spreadsheet.
 * Without a budget, `ys` is "-1". Returns an error message if the line is invalid.
 */
export function readOfflineLine(line: string): OfflineBid | string {
  const columns = /^(\S+)\s+(\d+)$/.exec(line.trim());
  const [ym = '', ys = ''] = line.includes('|')
    ? line.split('|').map(withoutBlanks)
    : (columns?.slice(1) ?? [line.trim()]);
  if (!isDomainName(ym)) return t('请输入正确格式的域名');
  if (!/^\d*$/.test(ys)) return t('最高预算金额格式不正确，请重新输入');
  return { ym: ym.toLowerCase(), ys: ys || '-1' };
}

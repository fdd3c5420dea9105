import type { Form } from './reply';

// Replaces texts and amounts in replies with the longest ones that real accounts have. In requests, the added text is
// removed again.

const LONG = 'international-business-development-hangzhou-';
const DOMAIN =
  /(?<![\w@/.-])(?!xn--|international-|(?:com|net|org|gov)\.cn(?![\w.-]))([a-z0-9-]{1,19}\.(?:com\.cn|com|cn|net|top|xyz|cc|vip)(?![\w.-]))/gi;
const SO_MANY = 300;

const AMOUNT = '99999999.99';
const STATE = '，等待注册局审核通过';
const REMARK = 'https-remark-without-any-blank_'.repeat(2);
const COMPANY = '杭州国际商务发展与文化交流股份有限责任公司';

/**
 * A replacer for `JSON.stringify`. The first label of each domain gets 45 to 63 characters. Amounts, remarks and
 * company names also get very long.
 */
export function toHardData(key: string, value: unknown): unknown {
  if (/qian\d?$|^(?:yue|jg|price)$/.test(key) && Number(value) > 0)
    return typeof value === 'number' ? Number(AMOUNT) : AMOUNT;
  if (key === 'ymlb' && Array.isArray(value)) return many(value as string[]);
  if (typeof value !== 'string') return value;
  if (key === 'ymlb') return longer(many(value.split(',')).join());
  if (key.endsWith('txt') && /^[\u4e00-\u9fa5]{1,5}$/.test(value)) return value + STATE;
  if (/^(?:p?bz|sm|remark)$/.test(key) && !/^\d+$/.test(value)) return REMARK;
  if (/^(?:gs|dp|mb|qy|zh)mc$/.test(key) && value) return COMPANY;
  return value.includes('://') ? value : longer(value);
}

const longer = (text: string) => text.replace(DOMAIN, `${LONG}$1`);

const many = (names: readonly string[]): string[] =>
  Array.from({ length: SO_MANY }, (_, i) => names[i] ?? `${i}${names[0]!}`);

export const fromHardData = (form: Form): Form =>
  Object.fromEntries(Object.entries(form).map(([name, value]) => [name, value.replaceAll(LONG, '')]));

import type { Call } from '#/api/call';
import { toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { valueIn } from '#/base/input_kinds';
import { isAtLeast, parseAmount } from '#/base/money';
import { type PageScope, whileOpen } from '#/navigation';
import type { PagedList } from '#/state';
import { toast } from '#/ui';

/** The toasts after an import that has filled in no price, one price, or several prices. */
const WORDS = {
  cost: [
    '抱歉，当前域名没有找到可以填入的成本价格',
    '已自动填入{domain}的成本价格',
    '已自动填入{domain}等{count}个域名的成本价格',
  ],
  reserve: [
    '抱歉，当前域名没有找到可以导入的保留价',
    '已自动填入{domain}的保留价',
    '已自动填入{domain}等{count}个域名的保留价',
  ],
} as const;

interface FoundPrice {
  readonly ym: string;
  readonly cb: string;
  /** The user's remark. If it is an amount, this amount is the price instead of `cb`. */
  readonly bz?: string;
}

interface PriceImport<Field> {
  readonly what: keyof typeof WORDS;
  readonly find: Call<[names: string], readonly FoundPrice[]>;
  /** The field of the row that gets the price. */
  readonly field: Field;
  /** Converts the price for the field. By default the price stays as it is. */
  readonly read?: (price: string) => string;
}

/**
 * Loads stored prices from the server, and fills them into the selected rows. Rows that already have a price don't
 * change.
 */
export async function importPrices<
  Field extends string,
  Row extends { readonly ym: string } & { readonly [F in Field]: string },
>(
  page: PageScope,
  list: PagedList<Row>,
  { what, find, field, read = String }: PriceImport<Field>,
): Promise<void> {
  const names = list.selection.selected.flatMap(({ ym }) => ym || []);
  const prices = pricesOf(await whileOpen(page, find.with({ loading: '加载中...' }))(names.join(',')));
  const filled: string[] = [];
  list.updateSelected((row) => {
    const price = prices.get(toCompareKey(row.ym));
    if (!price || isAtLeast(parseAmount(row[field]), 0.01)) return row;
    filled.push(toDisplayDomain(row.ym));
    return { ...row, [field]: read(price) };
  });
  const [domain = ''] = filled;
  toast(t(WORDS[what][Math.min(filled.length, 2)]!, { domain, count: filled.length }));
}

/** Returns the price of each domain. */
function pricesOf(found: readonly FoundPrice[]): ReadonlyMap<string, string> {
  const prices = found.map(({ ym, bz = '', cb }) => {
    const amounts = [bz, cb].map((text) => valueIn('amount', text) ?? '');
    const price = amounts.find((amount) => isAtLeast(parseAmount(amount), 0.01));
    return [toCompareKey(ym), price ?? ''] as const;
  });
  return new Map(prices.filter(([domain, price]) => domain && price));
}

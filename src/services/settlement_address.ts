import { currentBrand } from '#/base/settings';
import { settlementCenter, settlementList } from '#/pages/settlement/routes';

/**
 * Returns the address of the page where sales are paid out. Each brand has a different page. Without a domain, the page
 * shows all sales.
 */
export function settlementAddress(ym = ''): string {
  const { path } = currentBrand() === 'korvan' ? settlementList : settlementCenter;
  return ym ? `${path}?ym=${encodeURIComponent(ym)}` : path;
}

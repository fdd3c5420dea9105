import { currentBrand } from '#/base/settings';
import { settlementCenter, settlementList } from '#/pages/settlement/routes';

/** The address of the page where sales are paid out, of a domain or of all: each brand has its own. */
export function settlementAddress(ym = ''): string {
  const { path } = currentBrand() === 'korvan' ? settlementList : settlementCenter;
  return ym ? `${path}?ym=${encodeURIComponent(ym)}` : path;
}

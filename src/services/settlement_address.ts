import { flavor } from '#/base/settings';
import { settlementList, svSettlementCenter } from '#/pages/settlement/routes';

/** The address of the page where sales are paid out, of a domain or of all: each brand has its own. */
export function svSettlementRoute(ym = ''): string {
  const { path } = flavor() === 'koRvan' ? settlementList : svSettlementCenter;
  return ym ? `${path}?ym=${encodeURIComponent(ym)}` : path;
}

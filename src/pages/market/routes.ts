import { app, data, json, keys, link, maybe, nothing, text } from '#/navigation';
import { soon } from '../start/routes';
import type { DomainBuyResPageParams, YkjBuyResultPageParams } from './params';

const params = () => import('./params');

// --- The market ---

export const dpMainList = link('/app/domain_price/main_list', soon, nothing);
/** `type` is the number of the list: see `FilterType`. */
export const dpAllDomains = link(
  '/app/domain_price/all_domains',
  soon,
  keys({ type: maybe, data: json(() => import('#/base/filter_params'), 'DomainAllListPageParams') }),
);
/** A listing by its id; `kanjia` "1" begins with an offer of `kjqian`. */
export const dpDetail = link(
  '/app/domain_price/detail',
  () => import('./detail_page'),
  keys({ data: text, kanjia: maybe, kjqian: maybe }),
);

// --- Buying ---

/** Begins with these domains, or with none. */
export const domainBuy = link(
  '/app/user/domain/buy',
  soon,
  data(json(params, 'YkjBuyPageParams', (names) => ({ list: names.split(','), key: 'ym' }))),
);
export const domainBuyResult = app('/app/user/domain/buy_result', soon<void, DomainBuyResPageParams>);
export const dpBuyList = link('/app/user/domain_price/buy_list', soon, nothing);
export const dpBuyPrecautions = link('/app/user/domain_price/buy_precautions', soon, nothing);
export const dpBuyConfirm = link(
  '/app/user/domain_price/buy_confirm',
  soon,
  data(json(params, 'YkjBuyPageParams')),
);
export const dpBuyResult = app('/app/user/domain_price/buy_result', soon<void, YkjBuyResultPageParams>);
export const myBought = link('/app/user/domain/my_bought', soon, nothing);

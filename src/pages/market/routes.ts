import { app, args, data, json, keys, link, maybe, nothing, text } from '#/navigation';

const params = () => import('./params');

// --- The market ---

export const dpMainList = link('/app/domain_price/main_list', () => import('./main_list_page'), nothing);
/** `type` is the number of the list: see `FilterType`. */
export const dpAllDomains = link(
  '/app/domain_price/all_domains',
  () => import('./all_domains_page'),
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
  () => import('./domain_buy_page'),
  data(json(params, 'YkjBuyPageParams', (names) => ({ list: names.split(','), key: 'ym' }))),
);
/** Only says what it is given: other programs of the registrar lead here after a purchase. */
export const domainBuyResult = link(
  '/app/user/domain/buy_result',
  () => import('./domain_buy_result_page'),
  args(params, 'DomainBuyResPageParams'),
);
export const dpBuyList = link('/app/user/domain_price/buy_list', () => import('./buy_list_page'), nothing);
export const dpBuyPrecautions = link(
  '/app/user/domain_price/buy_precautions',
  () => import('./buy_precautions_page'),
  nothing,
);
export const dpBuyConfirm = link(
  '/app/user/domain_price/buy_confirm',
  () => import('./buy_confirm_page'),
  data(json(params, 'YkjBuyPageParams')),
);
export const dpBuyResult = app('/app/user/domain_price/buy_result', () => import('./buy_result_page'));
export const myBought = link('/app/user/domain/my_bought', () => import('./my_bought_page'), nothing);

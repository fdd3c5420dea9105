import { dataParam, internalRoute, json, linkRoute, noParams, text } from '#/navigation';

const params = () => import('./params');

export const registerDomains = linkRoute(
  '/app/domain/register',
  () => import('./register_domains_page'),
  noParams,
);
export const findFreeNames = linkRoute(
  '/app/user/domain/query',
  () => import('./find_free_names_page'),
  dataParam(text),
);
export const registerCart = linkRoute(
  '/app/user/domain/register_cart',
  () => import('./register_cart_page'),
  noParams,
);
export const batchRegister = linkRoute(
  '/app/user/domain/batch_register',
  () => import('./batch_register_page'),
  dataParam(json(params, 'BatchRegisterParams')),
);
export const registerResult = internalRoute(
  '/app/domain/register/result',
  () => import('./register_result_page'),
);
export const domainPrice = linkRoute('/app/domain/price', () => import('./domain_price_page'), noParams);

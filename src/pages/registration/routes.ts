import { app, data, json, link, nothing, text } from '#/navigation';

const params = () => import('./params');

export const registerDomains = link('/app/domain/register', () => import('./register_domains_page'), nothing);
export const findFreeNames = link(
  '/app/user/domain/query',
  () => import('./find_free_names_page'),
  data(text),
);
export const registerCart = link(
  '/app/user/domain/register_cart',
  () => import('./register_cart_page'),
  nothing,
);
export const batchRegister = link(
  '/app/user/domain/batch_register',
  () => import('./batch_register_page'),
  data(json(params, 'BatchRegisterParams')),
);
export const registerResult = app('/app/domain/register/result', () => import('./register_result_page'));
export const domainPrice = link('/app/domain/price', () => import('./domain_price_page'), nothing);

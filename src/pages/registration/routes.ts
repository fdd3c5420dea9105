import { app, data, json, link, nothing, text } from '#/navigation';

const params = () => import('./params');

export const domainRegister = link('/app/domain/register', () => import('./register_page'), nothing);
export const domainQuery = link('/app/user/domain/query', () => import('./query_page'), data(text));
export const registerCart = link(
  '/app/user/domain/register_cart',
  () => import('./register_cart_page'),
  nothing,
);
export const batchRegister = link(
  '/app/user/domain/batch_register',
  () => import('./batch_register_page'),
  data(json(params, 'DomainBatchRegisterPageParams')),
);
export const domainRegisterResult = app(
  '/app/domain/register/result',
  () => import('./register_result_page'),
);
export const domainPrice = link('/app/domain/price', () => import('./domain_price_page'), nothing);

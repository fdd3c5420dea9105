import { app, data, json, link, nothing, text } from '#/navigation';
import { soon } from '../start/routes';
import type { DomainRegisterParams } from './params';

const params = () => import('./params');

export const domainRegister = link('/app/domain/register', soon, nothing);
export const domainQuery = link('/app/user/domain/query', soon, data(text));
export const registerCart = link('/app/user/domain/register_cart', soon, nothing);
export const batchRegister = link(
  '/app/user/domain/batch_register',
  soon,
  data(json(params, 'DomainBatchRegisterPageParams')),
);
export const domainRegisterResult = app('/app/domain/register/result', soon<void, DomainRegisterParams>);
export const domainPrice = link('/app/domain/price', soon, nothing);

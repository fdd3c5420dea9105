import { done, refused } from '../reply';
import type { Endpoint } from './index';
import { moneyOf } from './sign_in';

export const user: Readonly<Record<string, Endpoint>> = {
  /** Fails while the account is protected against changes. */
  'main/if_mmbh': (_, __, { account }) =>
    account.protection === 'on' ? refused('请先解除操作保护', -102) : done,

  'user_zh/get_yue': (_, __, { account }) => ({ ...done, ...moneyOf(account), xfqian: '0', czqian: '0' }),
};

import { done } from '../reply';
import type { Endpoint } from './index';
import { moneyOf } from './sign_in';

export const user: Readonly<Record<string, Endpoint>> = {
  'user_zh/get_yue': (_, __, { account }) => ({ ...done, ...moneyOf(account), xfqian: '0', czqian: '0' }),
};

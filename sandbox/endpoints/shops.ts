import { done } from '../reply';
import { auctionTermsOf } from './auction_releases';
import type { Endpoint } from './index';

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /** A price that falls by `jgbl` percent or more is worth a warning. */
  'user_ym/dianpu_info': (_, _form, { account }) => ({
    ...done,
    data: { dpmc: '蓝海域名', jgbl: '20', ...auctionTermsOf(account) },
  }),
};

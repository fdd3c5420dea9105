/*
 * Stores an account's general auction settings and serves the endpoints that read and change them.
 * Changes go straight into the object that bidSettingsOf returns, and the reading endpoints answer
 * from the same object.
 */
import { done, refused } from '../reply';
import { type Account, kept } from '../world';
import type { Endpoint } from './index';

interface BidSettings {
  isHidden: boolean;
  most: string;
  excluded: string;
}

/** What an account wants of all auctions. */
export const bidSettingsOf = kept<Account, BidSettings>(() => ({
  isHidden: false,
  most: '50000',
  excluded: '100020,100321',
}));

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/yc_jjid': (_, { zt }, { account }) => {
    bidSettingsOf(account).isHidden = zt === '1';
    return { ...done, msg: '设置成功' };
  },
  'user_zh/chavbset': (_, { lx }, { account }) =>
    lx === '最大出价金额' ? { ...done, data: bidSettingsOf(account).most } : refused('没有该设置'),
  'user_main/set_cjqian': (_, { data = '' }, { account }) => {
    // The empty string passes too, so a request can clear the amount.
    if (!/^\d*$/.test(data)) return refused('金额格式不正确');
    bidSettingsOf(account).most = data;
    return { ...done, msg: '设置成功' };
  },
  'user_main/v_jj_okuid': (_, _form, { account }) => ({ ...done, data: bidSettingsOf(account).excluded }),
  'user_main/jj_okid': (_, { okuid = '' }, { account }) => {
    // Accepts nothing at all or numbers with single commas between them: '12,34' passes, but '12,'
    // doesn't.
    if (!/^(\d+(,\d+)*)?$/.test(okuid)) return refused('UID格式不正确');
    bidSettingsOf(account).excluded = okuid;
    return { ...done, msg: '保存成功' };
  },
};

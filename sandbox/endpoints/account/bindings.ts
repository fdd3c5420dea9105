import { done, refused } from '../../reply';
import type { Endpoint } from '../index';
import { end, openOf } from '../push/push';
import { settlementsOf } from '../settlement';

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /**
   * Receives the result of an Alipay payment, with which the user has paid for pushed domains. The request needs
   * Alipay's signature, but the sandbox doesn't verify this signature.
   */
  'user_zfb/app_zhifutz': (world, { sign, alipay_trade_app_pay_response: said = '' }, { account }) => {
    const [, id] = /\?id=push(\d+)/.exec(said) ?? [];
    const push = openOf(world, account, id, 'to');
    if (!sign || !push) return refused('支付信息不正确');
    end(world, push, 1);
    return done;
  },
  /**
   * The certified owner of the account, and the linked Hanlo account. `data` is null if there is no certified owner.
   */
  'user_main/get_zhsyz': (_, __, { account }) => {
    const { holder: xm, uid } = account;
    const bindhl = settlementsOf(account).hanlo || '0';
    return {
      ...done,
      data: xm ? { xm, sfzhm: '110***********0011', zjlx: '1', isbdhl: '0', bindhl, uid } : null,
    };
  },
  'user_main/bd_hlptzh': (_, { key = '', chkagreement }, { account }) => {
    if (chkagreement !== '1') return refused('请先同意服务协议');
    if (!/^\w{6,}$/.test(key)) return refused('汉罗账号KEY不正确');
    settlementsOf(account).hanlo = '168168';
    return { ...done, msg: '绑定成功' };
  },
  'user_main/jbhlzh': (_, { sm }, { account }) => {
    const own = settlementsOf(account);
    if (!sm || !own.hanlo) return refused(sm ? '您还没有绑定汉罗账号' : '请输入解绑原因');
    own.hanlo = '';
    return { ...done, msg: '解绑成功' };
  },
};

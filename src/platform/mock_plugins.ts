import type { Plugins } from './plugins';
import { showChoice } from './show_choice';

/**
 * Replaces third-party services and apps on a computer. Instead of the other app, a dialog appears. The user or a test
 * chooses the result with its buttons.
 */
export const mockPlugins: Plugins = {
  aliyun_face_plugin: {
    init: () => null,
    getMetaInfos: () => '{"deviceType":"desk"}',
    verify: () => showChoice('人脸验证', { 是本人: '1000,desk', 不是本人: '2006,desk', 退出: '1003,desk' }),
  },
  authentication_national: {
    authentication: () =>
      showChoice('国家网络身份认证', {
        同意: {
          resultCode: 'C0000000',
          authResult: { idCardAuthData: 'desk-id-card', certPwdData: 'desk-certificate' },
        },
        拒绝: { resultCode: 'C0412002', resultDesc: '用户已取消认证' },
        出错: '国家网络身份认证失败',
      }),
    processAuth: () => null,
  },
  'com.korvan.plugins.payment': {
    /** In the sandbox, `order` is a URL. A request to this URL pays the order. */
    pay: async (args) => {
      const end = await showChoice('支付宝', { 支付成功: '9000', 结果未知: '6004', 取消: '6001' });
      const { order } = args as { readonly order: string };
      if (end !== '6001') await fetch(order, { mode: 'no-cors', headers: { accept: 'text/html' } });
      const receipt = { alipay_trade_app_pay_response: { order }, sign: 'desk', sign_type: 'RSA2' };
      return { resultStatus: end, result: JSON.stringify(receipt) };
    },
  },
  'com.korvan.plugins.oaid': {
    init: () => 0,
    initCert: () => 1,
    initSDK: () => 1,
    getOAID: () => 'desk-oaid',
  },
  'com.korvan.plugins.analytics': { init: () => null, onEvent: () => null },
};

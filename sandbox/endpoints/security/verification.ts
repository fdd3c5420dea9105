import { done, refused } from '../../reply';
import { type Account, CODE } from '../../world';
import { answer, ticketEndpoint } from '../help';
import type { Endpoint } from '../index';

/**
 * The text that a verification form shows in its first field, such as the masked phone number. The keys are the types
 * of the forms.
 */
const SHOWN: Readonly<Record<string, (account: Account) => unknown>> = {
  验证手机: ({ phone }) => phone.replace(/\d{4}(?=\d{4}$)/, '****'),
  验证邮箱: ({ email }) => email,
  验证新邮箱: () => '',
  验证密保: () => '您的第一个域名是？',
  验证账户: () => 'https://sandbox.example/verify',
};

const verifyCode = ticketEndpoint((ticket, { code }) =>
  code === CODE ? answer(ticket, '验证已通过。') : refused('验证码错误'),
);

const sent = () => ({ ...done, msg: '验证码已发送' });

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/get_yzxx': ticketEndpoint((_, { czlx = '' }, account) => ({
    ...done,
    data: SHOWN[czlx]?.(account) ?? { zfbzh: 'sha***@alipay.example', url: 'https://sandbox.example/qr' },
  })),
  'user_main/yzsj_fasms': sent,
  'user_main/yzyx_fasms': sent,
  'user_main/xgyx_fasms': sent,
  'user_main/yz_sjhm': verifyCode,
  'user_main/yz_email': verifyCode,
  'user_main/xgyz_email': verifyCode,
  'user_main/yz_mibao': ticketEndpoint((ticket, { mmbhda }) =>
    mmbhda ? answer(ticket, '验证已通过。') : refused('答案错误'),
  ),
  'user_main/yz_shiming': ticketEndpoint((ticket, { xm }, { holder }) =>
    xm === holder ? answer(ticket, '实名已验证。') : refused('实名信息不一致'),
  ),
  'user_main/yz_jcbh': () => done,
};

import { waitPastDoubleTap } from './browser';
import { OLD, SHOP, testSignInMethods } from './sign_in_methods';

testSignInMethods('korvan', {
  bySmsForm: async ({ page, upper, type, tap, tapText, hears, slide }) => {
    await tapText('短信登录');
    await type('请输入手机号', '1380000016');
    await tap('发送验证码');
    await hears('请输入正确的中国大陆手机号！');
    await type('请输入手机号', '13800000168');
    await tap('发送验证码');
    await hears('请滑动验证！');
    await slide();
    await tapText('我已阅读并同意');
    await tap('发送验证码');
    await hears('短信发送成功');
    await type('短信验证码', '654321');
    await tap('登录');
    await hears('验证失败，请重试');
    // The phone number belongs to three accounts, so the app asks the user to choose one of them.
    await type('短信验证码', '123456');
    await tap('登录');
    const account = upper.getByRole('button', { name: String(OLD) });
    await account.waitFor();
    await waitPastDoubleTap(page); // the account is at the place of the last tap
    await account.tap();
    return OLD;
  },

  byIdentity: async ({ page, upper, tap, tapText, hears }) => {
    await tapText('我已阅读并同意');
    await tap('国家网络身份认证');
    await page.getByRole('button', { name: '拒绝' }).tap();
    await hears('用户已取消认证');
    await tap('国家网络身份认证');
    await page.getByRole('button', { name: '同意' }).tap();
    // The user closes the list of accounts without choosing one. A second identity check opens the list again.
    await hears('选择账号登陆');
    await tap('关闭');
    await tap('国家网络身份认证');
    await upper.getByRole('button', { name: String(SHOP) }).tap();
    return SHOP;
  },
});

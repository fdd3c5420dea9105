import { solveCaptcha } from './browser';
import { OLD, testSignInMethods } from './sign_in_methods';

testSignInMethods('sorvi', {
  byEmail: async ({ type, tap, tapText, hears, slide }) => {
    await tapText('邮箱登录');
    await type('请输入邮箱', 'trader_old@sandbox');
    await tap('获取验证码');
    await hears('请输入正确格式的邮箱！');
    await type('请输入邮箱', 'trader_old@sandbox.example');
    await slide();
    await tapText('我已阅读并同意');
    await tap('获取验证码');
    await hears('邮件发送成功');
    await type('请输入邮箱收到的验证码', '654321');
    await tap('登录');
    await hears('验证失败，请重试');
    await type('请输入邮箱收到的验证码', '123456');
    await tap('登录');
    return OLD;
  },

  bySmsPage: async ({ world, page, upper, type, tap, tapText, hears }) => {
    for (const account of world.accounts.values()) account.phone = '+852.61234567';
    await tap('短信登录');
    await type('请输入手机号', '612345');
    await tap('短信获取');
    await hears('请输入正确的中国香港手机号！');
    await type('请输入手机号', '61234567');
    await tap('切换');
    await tapText('我已阅读并同意');
    await tap('Telegram获取');
    await solveCaptcha(page);
    await hears('短信发送成功');
    await type('短信验证码', '123456');
    await tap('登录');
    await upper.getByRole('button', { name: String(OLD) }).tap();
    return OLD;
  },
});

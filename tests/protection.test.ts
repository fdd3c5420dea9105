import { expect, test } from 'vitest';
import { openAppAsUser } from './app_user';
import { appAndBrowser, settle, waitPastDoubleTap } from './browser';

const running = appAndBrowser({ brand: 'sorvi' });

test('after unlocking the account protection by code or fingerprint, the user has to repeat the blocked change', async () => {
  const { sandbox } = running.app;
  const { world, page, upper, field, type, tap, hears, goTo, fingers } = await openAppAsUser(running);
  sandbox.demand('user_main/ymbz_edit', -102);
  const remarks = () => [...world.domains.values()].map(({ remark }) => remark);
  const mend = async (remark: string) => {
    await waitPastDoubleTap(page);
    await upper.getByRole('button', { name: '修改' }).first().tap();
    await page.locator('[data-kind=sheet] textarea').fill(remark);
    await tap('完成');
  };

  await goTo('user/domain/remark_manage');
  await mend('by code');
  await tap('不了');
  await hears('138****0168');
  await tap('解除');
  await hears('请输入手机验证码');
  await tap('切换');
  await tap('Telegram获取');
  await hears('短信发送成功');
  expect(sandbox.log.at(-1)?.form).toMatchObject({ fs: '200', isczbh: '1' });
  await type('请输入手机验证码', '654321x');
  expect(await field('请输入手机验证码').inputValue()).toBe('654321');
  await tap('解除');
  await tap('确定');
  await hears('验证码错误');
  await type('请输入手机验证码', '123456');
  await tap('解除');
  await tap('确定');
  await hears('操作保护已解除');
  expect(remarks(), 'the blocked change is not sent by the app itself').not.toContain('by code');
  await mend('by code');
  await expect.poll(remarks).toContain('by code');

  await goTo('user/setting/safe_center?type=quick');
  const byFinger = upper.getByRole('switch', { name: '生物识别' });
  await byFinger.waitFor();
  await settle(page); // the page slides in
  await byFinger.tap();
  await upper.getByRole('switch', { name: '生物识别', checked: true }).waitFor();
  await page.goBack();
  world.trader.protection = 'on';
  await mend('by finger');
  await tap('点击进行生物识别');
  await hears('操作保护已解除');
  await mend('by finger');
  await expect.poll(remarks).toContain('by finger');
  expect(fingers.map((text) => text.split('\n')[1])).toEqual(['快速解除保护设置', '解除保护设置']);
});

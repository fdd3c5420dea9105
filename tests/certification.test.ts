import { afterEach, expect, test } from 'vitest';
import { stack } from '#/navigation';
import { CertificationAddLogic } from '#/pages/certification/certification_add_logic';
import { certificationsOf } from '../sandbox/endpoints/certification';
import type { Sandbox } from '../sandbox/sandbox';
import { openPage } from './open_page';
import { roadToSandbox } from './road';
import { screenWith } from './screen';

let sandbox: Sandbox;
afterEach(() => {
  stack.close(() => true);
  sandbox.stop();
});

const picture = { name: 'a.png', bytes: new Uint8Array([137]) };

async function form(brand: string, type: string | undefined, ...answers: readonly unknown[]) {
  const { host, ...device } = await roadToSandbox(undefined, brand);
  ({ sandbox } = device);
  host.pickImage = async () => picture;
  const said = screenWith(true, ...answers);
  return { ...openPage(CertificationAddLogic, { type }), said };
}

test('a card is read, checked and sent with its pictures; the first fault is told, and each field shows its own', async () => {
  const { logic, left, said } = await form('korvan', undefined, 'album', 'album');
  await logic.submit();
  expect([said.at(-1), logic.rules.wrong('front')]).toEqual(['请输入姓！', '请上传身份证照片正面！']);
  await logic.front.add();
  await logic.back.add();
  expect([logic.xing, logic.ming, logic.sfzhm1]).toEqual(['欧阳', '小盒', '110101198802140026']);
  Object.assign(logic, { sjhm: ' 13800000168 ', code: '123456' });
  await logic.submit();
  expect(await left).toBe(true);
  expect(sandbox.formsOf('user_main/renzheng_add')[0]).toMatchObject({
    sjhm: '13800000168',
    zjlx: '1',
    jiamb: '1',
    rzsj: '1',
  });
  expect(certificationsOf(sandbox.world.trader)[0]!.name).toBe('欧阳小盒');
});

test('abroad a passport may want the phone too; another document forgets that', async () => {
  const { logic, said } = await form('sorvi', undefined, 'album');
  expect([logic.type, logic.needsPhone]).toEqual(['passport', false]);
  await logic.passport.add();
  expect([logic.xing, logic.ming, logic.needsPhone]).toEqual(['SHA', 'XIAOHE', true]);
  await logic.submit();
  expect(said.at(-1)).toBe('请输入手机号码！');
  logic.choose('document');
  expect([logic.needsPhone, logic.rules.wrong('sjhm')]).toEqual([false, undefined]);
});

test('who gives no consent is not asked for anything', async () => {
  const { host, ...device } = await roadToSandbox();
  ({ sandbox } = device);
  host.pickImage = async () => picture;
  screenWith(false);
  const { left } = openPage(CertificationAddLogic, {});
  expect(await left).toBeUndefined();
});

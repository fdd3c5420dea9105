import { afterEach, expect, test } from 'vitest';
import { NoResponse } from '#/base/failure';
import { stack } from '#/navigation';
import { CertificationAddLogic } from '#/pages/certification/certification_add_logic';
import { CertificationListLogic } from '#/pages/certification/certification_list_page';
import { CertificationOwnerUpdateLogic } from '#/pages/certification/certification_owner_update_page';
import { CertificationPhoneLogic } from '#/pages/certification/certification_phone_page';
import { CertificationUpdateAbroadLogic } from '#/pages/certification/certification_update_abroad_logic';
import { CertificationUpdateLogic } from '#/pages/certification/certification_update_logic';
import { certificationsOf } from '../sandbox/endpoints/certification';
import type { Sandbox } from '../sandbox/sandbox';
import { openSignedInDevice } from './device';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';

let sandbox: Sandbox;
afterEach(() => {
  stack.close(() => true);
  sandbox.stop();
});

const picture = { name: 'a.png', bytes: new Uint8Array([137]) };

async function form(brand: string, type: string | undefined, ...answers: readonly unknown[]) {
  const { host, ...device } = await openSignedInDevice(undefined, brand);
  ({ sandbox } = device);
  host.pickImage = async () => picture;
  const said = mockDialogs(true, ...answers);
  return { ...openPage(CertificationAddLogic, { type }), said, host };
}

test('the pictures of an identity card fill in its fields, and each invalid field shows its own error', async () => {
  const { logic, left, said } = await form('korvan', undefined, 'album', 'album');
  await logic.submit();
  expect([said.at(-1), logic.rules.error('front')]).toEqual(['请输入姓！', '请上传身份证照片正面！']);
  await logic.front.add();
  await logic.back.add();
  expect([logic.xing, logic.ming, logic.sfzhm1]).toEqual(['欧阳', '小盒', '110101198802140026']);
  Object.assign(logic, { sjhm: ' 13800000168 ', code: '123456' });
  await logic.submit();
  await left;
  expect(sandbox.formsOf('user_main/renzheng_add')[0]).toMatchObject({
    sjhm: '13800000168',
    zjlx: '1',
    jiamb: '1',
    rzsj: '1',
  });
  expect(certificationsOf(sandbox.world.trader)[0]!.name).toBe('欧阳小盒');
});

test('a new certification whose reply was lost appears in the list when the user goes back', async () => {
  await brandOf('korvan', true, 'album', 'album');
  const { logic: list } = openPage(CertificationListLogic, undefined);
  await list.certifications.refresh();
  const adding = list.add();
  const logic = await waitForPage(CertificationAddLogic);
  await logic.front.add();
  await logic.back.add();
  Object.assign(logic, { sjhm: '13800000168', code: '123456' });
  sandbox.injectFaults('user_main/renzheng_add', { loseReply: true });
  await expect(logic.submit()).rejects.toThrow('操作结果未知');
  stack.back();
  await adding;
  expect(list.certifications.rows[0]!.mc).toBe('欧阳小盒');
});

test('in the brand Sorvi, the certification with a passport needs a phone number only if the server requires it for this passport', async () => {
  const { logic, said } = await form('sorvi', undefined, 'album');
  expect([logic.type, logic.needsPhone]).toEqual(['passport', false]);
  await logic.passport.add();
  expect([logic.xing, logic.ming, logic.needsPhone]).toEqual(['SHA', 'XIAOHE', true]);
  await logic.submit();
  expect(said.at(-1)).toBe('请输入手机号码！');
  logic.choose('document');
  expect([logic.needsPhone, logic.rules.error('sjhm')]).toEqual([false, undefined]);
  logic.choose('passport');
  expect([logic.passport.path !== '', logic.needsPhone]).toEqual([true, true]);
});

test('the picture of a company licence does not fill in the name of a person', async () => {
  const { logic, host } = await form('korvan', 'company', 'album', 'album', 'album');
  await logic.company.add();
  await logic.front.add();
  expect([logic.gsmc, logic.xing, logic.sfzhm1]).toEqual(['沙盒网络有限公司', '', '']);
  const { path } = logic.front;
  host.pickImage = async () => ({ ...picture, bytes: new Uint8Array(1_100_000) });
  await expect(logic.front.add()).rejects.toThrow('单张图片大小不得超过1000k');
  expect(logic.front.path).toBe(path);
});

test('if the user refuses the consent, the certification page closes', async () => {
  const { host, ...device } = await openSignedInDevice();
  ({ sandbox } = device);
  host.pickImage = async () => picture;
  mockDialogs(false);
  const { left } = openPage(CertificationAddLogic, {});
  expect(await left).toBeUndefined();
});

const brandOf = async (brand: string, ...answers: readonly unknown[]) => {
  const { host, ...device } = await openSignedInDevice(undefined, brand);
  ({ sandbox } = device);
  host.pickImage = async () => picture;
  return mockDialogs(...answers);
};
const DOCUMENTS = { recordId: '2', zjlx: '2', currentName: 'LI SHA' };

test('an identity card is renewed with two new pictures, but with the name and number already certified', async () => {
  const said = await brandOf('korvan', 'album', 'album');
  const { logic, left } = openPage(CertificationUpdateLogic, {
    recordId: '1',
    updateType: 'zjgx',
    zjlx: '1',
  });
  await logic.info.refresh();
  expect(logic.sections).toEqual(['tip', 'currentInfo', 'idCardUploads', 'nameFields', 'certNoField']);
  await logic.submit();
  expect(said.at(-1)).toBe('请上传身份证正面照片！');
  await logic.front.add();
  await logic.back.add();
  await logic.submit();
  await left;
  expect(sandbox.formsOf('user_main/renzheng_gx')).toMatchObject([
    { id: '1', type: 'zjgx', xing: '沙', ming: '小盒', sfzhm: '1101****0011' },
  ]);
});

test('the renewal of a passport needs one new picture', async () => {
  const said = await brandOf('sorvi', 'album');
  const { logic, left } = openPage(CertificationUpdateAbroadLogic, DOCUMENTS);
  await logic.info.refresh();
  expect([logic.xing, logic.ming, logic.sections]).toEqual([
    'LI',
    'SHA',
    ['certificationType', 'currentInfo', 'tip', 'documentUpload', 'nameFields', 'certNoField'],
  ]);
  await logic.submit();
  expect(said.at(-1)).toBe('请先上传证件照片');
  await logic.picture.add();
  await logic.submit();
  await left;
  const [sent] = sandbox.formsOf('user_main/renzheng_gx');
  expect(sent).toMatchObject({ type: 'zjgx', zjlx: '2', sfztu2: sent!.sfztu1 });

  const card = openPage(CertificationUpdateAbroadLogic, { recordId: '1', zjlx: '2' }).logic;
  await card.info.refresh();
  expect([card.info.value, card.info.failure?.message]).toEqual([undefined, '该认证类型请使用原更新页面']);
});

test('a company can change its legal person only with a valid or masked identity number', async () => {
  const said = await brandOf('korvan', 'album', 'album', 'album');
  const { logic } = openPage(CertificationUpdateLogic, { recordId: '3', updateType: 'zhsyz_frgx' });
  await logic.info.refresh();
  for (const picture of [logic.license, logic.front, logic.back]) await picture.add();
  Object.assign(logic, { sm: '变更', sfzhm: '110101198802140027' });
  await logic.submit();
  expect(said.at(-1)).toBe('请输入正确的身份证号码！');
  logic.sfzhm = '1101****0026';
  await logic.submit();
  expect(sandbox.formsOf('user_main/renzheng_gx')).toMatchObject([
    { type: 'zhsyz_frgx', sm: '变更', gsmc: '沙盒网络有限公司', xing: '沙', sfzhm: '1101****0026' },
  ]);
});

test('if two certified persons have the same name, the request contains the id of the selected person', async () => {
  const said = await brandOf('korvan');
  const holders = certificationsOf(sandbox.world.trader);
  holders.push({ ...holders[2]!, id: 5 });
  const { logic, left } = openPage(CertificationOwnerUpdateLogic, undefined);
  await logic.info.refresh();
  const [expired, , second] = logic.info.value!.data;
  mockDialogs(expired, second);
  await logic.chooseOwner();
  expect(logic.owner).toBeUndefined();
  await logic.chooseOwner();
  Object.assign(logic, { reason: ' 转让 ' });
  logic.consent.isGiven = true;
  await Promise.all([logic.submit(), logic.submit()]);
  expect(await left).toBe(true);
  expect(sandbox.formsOf('user_main/renzheng_gaibd')).toMatchObject([
    { id: '5', sm: '转让', chkagreement: '1' },
  ]);
  expect(said).toEqual([]);
});

test('the user can replace the certified phone number after entering a code', async () => {
  const said = await brandOf('sorvi');
  const { logic, left } = openPage(CertificationPhoneLogic, undefined);
  await logic.info.refresh();
  logic.updatePhone(true);
  logic.phone.typed = '123';
  expect([await logic.sendCode('telegram'), said.at(-1)]).toEqual([false, '请输入正确的中国香港手机号！']);
  expect([logic.canLeave(), logic.phone.typed, logic.canLeave()]).toEqual([false, '', true]);
  logic.updatePhone(true);
  logic.phone.typed = '61234567';
  expect(await logic.sendCode('telegram')).toBe(true);
  logic.code = '123456';
  await logic.submit();
  await left;
  expect(sandbox.formsOf('user_main/renzheng_sj_sms')).toMatchObject([{ sjhm: '+852.61234567', fs: '200' }]);
  expect(sandbox.formsOf('user_main/renzheng_sj_set')).toMatchObject([{ sjhm: '+852.61234567', fs: '1' }]);
});

test('if the reply to changing the certified phone number is lost, the page reloads and shows the current number', async () => {
  await brandOf('korvan');
  const { logic } = openPage(CertificationPhoneLogic, undefined);
  await logic.info.refresh();
  logic.updatePhone(true);
  Object.assign(logic.phone, { typed: '13900001234' });
  logic.code = '123456';
  sandbox.injectFaults('user_main/renzheng_sj_set', { loseReply: true });
  await expect(logic.submit()).rejects.toBeInstanceOf(NoResponse);
  expect([logic.hasForm, logic.info.value?.sj]).toEqual([false, '1390****1234']);
});

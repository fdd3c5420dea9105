import { expect, test, vi } from 'vitest';
import { RegistrantChangeLogic } from '#/pages/registrants/registrant_change_page';
import { RegistrantChangeResultLogic } from '#/pages/registrants/registrant_change_result_page';
import { RegistrantTemplateAddLogic } from '#/pages/registrants/registrant_template_add_logic';
import { RegistrantTemplateDetailLogic } from '#/pages/registrants/registrant_template_detail_page';
import { RegistrantTemplateManageLogic } from '#/pages/registrants/registrant_template_manage_page';
import { registrarPlaces } from '#/pages/registrants/registrar_places';
import * as address from '#/ui/dialog/address';
import { openSignedInDevice } from './device';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();

/** Replaces the dialog that asks for a district of China. */
function chooseDistrict(choose: typeof address.askAddress): void {
  vi.spyOn(address as Record<string, unknown>, 'askAddress', 'get').mockReturnValue(choose);
}

/** Loads a new captcha picture and returns its text. */
async function copyPicture({ picture }: RegistrantTemplateAddLogic): Promise<string> {
  await picture.renew();
  return server.sandbox.world.pictures.shown;
}

/** Fills in a registrant template for an address in China, except for the consent and a correct captcha. */
async function fill(logic: RegistrantTemplateAddLogic): Promise<void> {
  await logic.choose('gr');
  chooseDistrict(async ([province] = []) => {
    const [city] = province!.cities;
    return { province: province!, city, district: city!.district[0] };
  });
  await logic.choosePlace();
  Object.assign(logic, {
    mbmc: ' 2024 ',
    dizhi: '建国路，8号',
    dianhua2: '010',
    dianhua3: '12345678',
    re_yzm: 'no',
  });
}

test('two taps create only one registrant template', async () => {
  const { sandbox } = server;
  openPage(RegistrantTemplateManageLogic, undefined, '/app/user/domain/template_manage');
  openPage(RegistrantTemplateDetailLogic, '1', '/app/user/domain/template_detail');
  const { logic } = openPage(RegistrantTemplateAddLogic, undefined, '/app/user/domain/template_add');
  const said = mockDialogs('1');
  await logic.submit();
  expect(said.at(-1)).toBe('模板名称长度为3-50个字符！');
  await fill(logic);
  await logic.submit();
  expect(said.at(-1)).toBe('请先同意《域名模板服务协议》！');
  logic.consent.isGiven = true;
  await expect(logic.submit()).rejects.toThrow('验证码错误');
  logic.re_yzm = await copyPicture(logic);
  await Promise.all([logic.submit(), logic.submit()]);

  const forms = sandbox.formsOf('user_ym/mb_add');
  expect(forms).toHaveLength(2);
  expect(forms[1]).toMatchObject({
    mbmc: '2024',
    lxrid: '1',
    gsid: '',
    email: 'trader@sandbox.example',
    sheng: '北京',
    xian: '东城区',
    youbian: '100010',
    dianhua1: '',
    dianhua2: '010',
    dizhi: '建国路,8号',
  });
  const { templates } = await waitForPage(RegistrantTemplateManageLogic);
  await templates.refresh();
  expect(templates.rows[0]).toMatchObject({ mbmc: '2024', zt: 0 });
  await templates.refresh();
  expect(templates.rows[0]).toMatchObject({ mbmc: '2024', zt: 1 });
});

test('if the reply to a new registrant template is lost, the list of templates reloads and shows the new template', async () => {
  const { templates } = openPage(RegistrantTemplateManageLogic, undefined).logic;
  const hide = templates.observe(() => true);
  const { logic } = openPage(RegistrantTemplateAddLogic, undefined);
  mockDialogs('1');
  await logic.known.refreshIfIdle();
  await fill(logic);
  logic.re_yzm = await copyPicture(logic);
  logic.consent.isGiven = true;
  server.sandbox.injectFaults('user_ym/mb_add', { loseReply: true });
  await expect(logic.submit()).rejects.toThrow('操作结果未知');
  await expect.poll(() => templates.rows[0]?.mbmc).toBe('2024');
  hide();
});

test("if the registrar's list of places has not loaded, a selected district fills in no postcode", async () => {
  const { logic } = openPage(RegistrantTemplateAddLogic, undefined);
  registrarPlaces.value = undefined;
  server.sandbox.injectFaults('user/layui/addllss.js', { loseRequest: true });
  const district = address.AddressDistrict.parse({ area: '东城区', areaid: '110101' });
  chooseDistrict(async () => ({
    province: address.AddressProvince.parse({ province: '北京市' }),
    district,
  }));
  await logic.choosePlace();
  expect([logic.home?.district, logic.youbian]).toEqual([district, '']);
});

test("a deleted e-mail address is no longer selected, and an unverified one can't be selected", async () => {
  const { logic } = openPage(RegistrantTemplateAddLogic, undefined);
  await logic.known.refreshIfIdle();
  const { emails } = logic;
  mockDialogs('office@sandbox.example', true);
  await emails.choose();
  expect(emails.chosen).toBe('office@sandbox.example');
  await emails.remove('office@sandbox.example');
  expect(emails.chosen).toBe('trader@sandbox.example');
  mockDialogs(true);
  await emails.remove('trader@sandbox.example');
  expect(emails.chosen).toBe('');

  const said = mockDialogs(' new@sandbox.example ', true);
  server.sandbox.injectFaults('user_ym/cha_rzemail', { body: '{"code":1}' }); // no address is verified
  await emails.choose();
  expect(said.at(-1)).toBe('当前邮箱[new@sandbox.example]并未验证，请尽快验证！');
  expect(emails.chosen).toBe('');
});

test('a change of registrant accepts at most 50 domains', async () => {
  const { sandbox } = server;
  const own = sandbox.world.domainsOf(sandbox.world.trader);
  own[3]!.busy = 'renewal';
  const names = own.map(({ name }) => name);
  const { logic } = openPage(RegistrantChangeLogic, names);
  sandbox.injectFaults('user_ym/v_data', {
    body: '{"code":1,"data":{"mb":{"沙盒网络有限公司":"2","2024":"1"}}}',
  });
  await logic.templates.refreshIfIdle();
  sandbox.injectFaults('user_ym/v_data', {
    body: '{"code":1,"data":{"mb":{"新":"3","沙盒网络有限公司":"2"}}}',
  });
  await logic.templates.refresh();
  const said = mockDialogs();
  await logic.submit();
  expect([names.length, said.at(-1)]).toEqual([60, '最多只能输入 50 行']);

  logic.domains.setText(names.slice(0, 50).join('\n'));
  logic.templates.select('3');
  sandbox.injectFaults('user_ym/v_data', { body: '{"code":1,"data":{"mb":{"沙盒网络有限公司":"2"}}}' });
  await logic.templates.refresh();
  await logic.submit();
  expect(said.at(-1), 'the selected template was deleted').toBe('请选择模板！');
  logic.templates.select('2');
  void logic.submit();
  const { run } = await waitForPage(RegistrantChangeResultLogic);
  await expect.poll(() => run.answered).toHaveLength(50);
  expect(run.unfinished.map(({ item, result }) => [item, result?.msg])).toEqual([
    [names[3], '域名正在处理中'],
  ]);
  own[3]!.busy = undefined;
  await run.send();
  expect(run.succeeded).toHaveLength(50);
  expect(own.map(({ template }) => template)).toEqual(names.map((_, i) => (i < 50 ? 2 : 1)));
});

test('"select all" never selects the default registrant template, because it can\'t be deleted', async () => {
  const { sandbox } = server;
  const { logic } = openPage(RegistrantTemplateManageLogic, undefined);
  const { templates } = logic;
  await templates.refresh();
  mockDialogs(true);
  await logic.makeDefault(templates.rows.find(({ id }) => id === '2')!);
  templates.selection.toggleAll();
  expect(templates.selection.selected.map(({ id }) => id)).toEqual(['3', '1']);
  mockDialogs(true);
  sandbox.injectFaults('user_ym/mb_del', { refuse: '模板使用中' });
  await logic.removeSelected(templates.selection.selected);
  expect(sandbox.formsOf('user_ym/mb_del').map(({ id }) => id)).toEqual(['3']);
  expect(templates.rows).toHaveLength(3);
});

test('a registrant template is added to another registrar only once, even after two taps or a lost reply', async () => {
  const { sandbox } = server;
  const { logic } = openPage(RegistrantTemplateDetailLogic, '1');
  const { copies } = logic;
  await copies.refresh();
  const costly = copies.rows.find(({ zt }) => zt === 1002)!;
  const said = mockDialogs(true);
  sandbox.injectFaults('user_ym/mb_wbadd', { loseReply: true });
  const adds = { text: '添加', question: ['需支付服务费，是否确认添加？'], adds: true } as const;
  const taps = [logic.change(costly, adds), logic.change(costly, adds)];
  await Promise.allSettled(taps);
  expect([said, sandbox.formsOf('user_ym/mb_wbadd').length]).toEqual([['需支付服务费，是否确认添加？'], 1]);
  expect(copies.rows.find(({ zcs }) => zcs === costly.zcs)?.zt).toBe(1);
});

test('in the brand Sorvi, a registrant can live outside of mainland China', async () => {
  server.sandbox.stop();
  Object.assign(server, await openSignedInDevice(undefined, 'sorvi'));
  const { logic } = openPage(RegistrantTemplateAddLogic, undefined);
  mockDialogs('1', '中国香港');
  await logic.choose('gr');
  await logic.abroad!.choose(0);
  logic.abroad!.type(2, '油尖旺');
  Object.assign(logic, { mbmc: '香港公司', dizhi: '弥敦道8号', dianhua3: '91234567' });
  const said = mockDialogs();
  await logic.submit();
  expect(said.at(-1)).toBe('请输入邮政编码');
  Object.assign(logic, { youbian: '999077', re_yzm: await copyPicture(logic) });
  logic.consent.isGiven = true;
  await logic.submit();
  expect(server.sandbox.formsOf('user_ym/mb_add')).toMatchObject([
    {
      guojia: 'HK',
      lxfs: '1',
      sheng: '九龙',
      shi: '油尖旺',
      dianhua1: '852',
      dianhua2: '',
      dizhi: '弥敦道8号,',
    },
  ]);
});

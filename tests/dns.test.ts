import { expect, test } from 'vitest';
import { BatchDnsRecordsLogic } from '#/pages/dns/batch_dns_records_logic';
import { BatchDnsRecordsResultLogic } from '#/pages/dns/batch_dns_records_result_page';
import { DnsRecordEditLogic } from '#/pages/dns/dns_record_edit_page';
import { DnsTemplateEditLogic } from '#/pages/dns/dns_template_edit_page';
import { DnsTemplateRecordEditLogic } from '#/pages/dns/dns_template_record_edit_page';
import { DomainRecordsLogic } from '#/pages/dns/domain_records_tab';
import { NameServerSetListLogic } from '#/pages/dns/name_server_set_list_page';
import { NameServerUpdateLogic } from '#/pages/dns/name_server_update_page';
import { OperateResultLogic } from '#/pages/portfolio/operate_result_logic';
import { recordsOf } from '../sandbox/endpoints/dns/records';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();
const domain = (name: string) => server.sandbox.world.domains.get(name)!;
/** The records of a domain, for example "www A 1.1.1.1". */
const recordsFor = (name: string) =>
  recordsOf(domain(name)).map(({ host, type, value }) => `${host} ${type} ${value}`);

test('if DNS records are added to many domains, each record has its own result', async () => {
  const { sandbox } = server;
  const names = Array.from({ length: 30 }, (_, i) => `many${i}.com`);
  for (const name of names) sandbox.world.add({ name });
  const { logic } = openPage(BatchDnsRecordsLogic, [...names, 'foreign.com']);
  const said = mockDialogs(true);
  const { record } = logic;
  [record.host, record.value, logic.isClear] = ['www， @,', '1.1.1', true];
  await logic.submit();
  expect([said.pop(), logic.rules.error('value')]).toEqual([
    '记录值格式错误',
    'A记录的记录值为IPv4形式（如10.10.10.10）',
  ]);

  record.value = '1.1.1.1';
  sandbox.injectFaults('user_ym/jiexi_pl', {}, { loseReply: true });
  const submitted = logic.submit();
  const result = await waitForPage(BatchDnsRecordsResultLogic);
  const { run } = result;
  await expect.poll(() => run.isRunning).toBe(false);
  expect([run.succeeded.length, run.unfinished.length, run.unknown.length]).toEqual([50, 0, 12]);
  expect(server.alerts, 'the page already shows the unknown results').toEqual([]);

  await run.retry(...run.unknown);
  expect([run.succeeded.length, run.unknown.length], 'the records already exist').toEqual([50, 12]);
  const jobs = sandbox.formsOf('user_ym/jiexi_pl').map(({ qksj, qt }) => `${qksj} ${qt}`);
  expect([jobs.length, new Set(jobs).size]).toEqual([3, 1]);
  const { zjt } = sandbox.formsOf('user_ym/jiexi_pl')[0]!;
  expect(zjt, 'the hosts as typed; only the records have clean host names').toBe('www， @,');
  expect(new Set(names.map((name) => recordsFor(name).sort().join()))).toEqual(
    new Set(['@ A 1.1.1.1,www A 1.1.1.1']),
  );
  result.close();
  await submitted;
});

test('the records of a DNS template are added to each selected domain', async () => {
  const { logic } = openPage(BatchDnsRecordsLogic, ['alpha.example', 'beta.example']);
  const said = mockDialogs('企业邮箱', true);
  logic.way = '4';
  await logic.submit();
  expect(said.pop()).toBe('请选择解析模板');
  await logic.templates.refresh();
  const mail = logic.templates.value!.find(({ name }) => name === '企业邮箱')!;
  server.sandbox.injectFaults('user_ym/jxmb_list', { refuse: '稍后再试' });
  await logic.templates.refresh(); // this load fails, but the templates of the first load can still be selected
  mockDialogs(mail, true);
  await logic.chooseTemplate();
  expect(logic.templateText).toContain('@|MX|mx1.office.example|默认|5');
  const { templateText } = logic;
  logic.templateText += '\nwww|TXT|a|b|默认';
  await logic.submit();
  expect(server.sandbox.formsOf('user_ym/jiexi_pl')).toEqual([]);

  logic.templateText = templateText;
  const [some] = recordsOf(domain('beta.example'));
  recordsOf(domain('beta.example')).push({ ...some!, host: '@', type: 'MX', value: 'mx1.office.example' });
  void logic.submit();
  const { run } = await waitForPage(BatchDnsRecordsResultLogic);
  await expect.poll(() => run.isRunning).toBe(false);
  // The server says that a record of beta.example already exists, but not which of the three records. So the results of
  // all three are unknown.
  expect(run.succeeded.map(({ item }) => item.split('|')[0])).toEqual(Array(3).fill('alpha.example'));
  expect([run.unfinished.length, run.unknown.length]).toEqual([0, 3]);
  expect(recordsFor('beta.example')).toContain('@ MX mx2.office.example');
});

test('special characters in the value of a DNS record are kept', async () => {
  const value = `https://a.cn/?x="1"&region=cn&lt=｜`;
  const { logic } = openPage(DomainRecordsLogic, 'alpha.example');
  const { records } = logic;
  await records.refresh();
  const added = logic.add();
  const form = await waitForPage(DnsRecordEditLogic);
  mockDialogs('URL');
  Object.assign(form.record, { host: 'odd， two，', value: 'a.cn' });
  await form.record.chooseType();
  await form.submit();
  expect(form.record.rules.error('value')).toContain('URL');
  form.record.value = value;
  await form.submit();
  await added;
  expect(records.rows[0]).toMatchObject({ zjt: 'odd', lx: 'URL', jxz: value, xl: '默认' });
  expect(records.rows[1]).toMatchObject({ zjt: 'two', jxz: value });

  const changed = logic.edit(records.rows[0]!);
  const again = await waitForPage(DnsRecordEditLogic);
  again.record.host = 'go2';
  await again.submit();
  await changed;
  expect(recordsFor('alpha.example')[0]).toBe(`go2 URL ${value}`);
});

test('if the server has paused DNS records but its reply is lost, the list shows the records as paused', async () => {
  const { logic } = openPage(DomainRecordsLogic, 'alpha.example');
  await logic.records.refresh();
  server.sandbox.injectFaults('user_ym/jiexi_stop', { loseReply: true });
  await expect(logic.turn(logic.records.rows.slice(0, 2), 0)).rejects.toThrow();
  expect(logic.records.rows.slice(0, 2).map(({ zt }) => zt)).toEqual([0, 0]);
});

test('a DNS record for the visitors of one network keeps this network, even if the server no longer offers it', async () => {
  const args = {
    ym: 'alpha.example',
    isEdit: true,
    id: '1',
    type: 'A',
    record: '1.1.1.1',
    line: '旧线路',
    mx: 0,
  };
  const { record } = openPage(DnsRecordEditLogic, args).logic;
  const said = mockDialogs(undefined, 'MX', 'URL');
  await record.chooseLine();
  expect([said[0], record.line]).toEqual(['默认,中国电信,中国联通,中国移动,境外,搜索引擎,旧线路', '旧线路']);
  await record.chooseType();
  expect([record.priority, record.line]).toEqual(['10', '旧线路']);
  await record.chooseType();
  expect(record.line).toBe('默认');
});

test('a DNS template can be saved only after it has loaded', async () => {
  const { sandbox } = server;
  const withoutRecords = JSON.stringify({ code: 1, data: { id: '1', name: 'x' } });
  sandbox.injectFaults('user_ym/jxmb_info', { refuse: '稍后再试' }, { body: withoutRecords });
  const old = openPage(DnsTemplateEditLogic, { id: '1', name: 'x' }).logic;
  for (let turn = 0; turn < 2; turn++) {
    await old.template.refresh();
    await Promise.all([old.add(), old.save()]);
  }
  expect([old.template.current, sandbox.formsOf('user_ym/jxmb_save')]).toEqual([undefined, []]);

  const { logic, left } = openPage(DnsTemplateEditLogic, undefined);
  await logic.template.refresh();
  const added = logic.add();
  const form = await waitForPage(DnsTemplateRecordEditLogic);
  Object.assign(form.record, { type: 'SRV', value: '1 2 3 sip.a.cn..' });
  form.submit();
  await added;
  const said = mockDialogs('企业邮箱', '语音');
  await logic.save();
  expect(said).toEqual(['保存解析模板', '模板名称已存在', '保存解析模板', '保存成功']);
  expect(await left).toBe('语音');
  expect(sandbox.formsOf('user_ym/jxmb_save').at(-1)).toMatchObject({
    mc: '语音',
    'jl[0][zjt]': '@',
    'jl[0][jlz]': '1 2 3 sip.a.cn',
  });
});

test('the name servers of domains are changed only after the user has selected new name servers', async () => {
  const { sandbox } = server;
  const { logic } = openPage(NameServerUpdateLogic, ['alpha.example', 'foreign.com']);
  const said = mockDialogs(true, true);
  sandbox.injectFaults('user_ym/v_data', { refuse: '稍后再试' });
  await expect(logic.submit(), 'the user sees why the load failed').rejects.toThrow('稍后再试');
  sandbox.injectFaults('user_ym/v_data', { body: '{"code":1,"data":[]}' });
  await logic.sets.refresh();
  await logic.submit();
  expect([said.pop(), sandbox.formsOf('user_ym/dns_gai').length]).toEqual(['请选择DNS', 0]);

  await logic.sets.refresh();
  logic.sets.select('ns1.cloud.example,ns2.cloud.example');
  sandbox.injectFaults('user_ym/dns_gai', { refuse: '系统维护中' });
  await expect(logic.submit()).rejects.toThrow();
  expect(said.at(-1)).toBe('系统维护中');

  void logic.submit();
  const { ended } = await waitForPage(OperateResultLogic);
  expect([ended.good, ended.bad].map((items) => items.map((item) => item.domain))).toEqual([
    ['alpha.example'],
    ['foreign.com'],
  ]);
  expect(domain('alpha.example').dns).toEqual(['ns1.cloud.example', 'ns2.cloud.example']);
});

test.each([
  ['0', 'a\u3000b'],
  ['1', 'a\u200Bb'],
  ['3', 'a\u200Bb'],
  ['4', 'a\u00A0b'],
] as const)(
  'for the way "%s" to add records, a TXT record with an invisible character or a wide blank is refused: %j',
  async (way, value) => {
    const { logic } = openPage(BatchDnsRecordsLogic, way === '1' ? [] : ['alpha.example']);
    const said = mockDialogs('TXT', false);
    await logic.record.chooseType();
    const fill = (text: string) => {
      Object.assign(logic, {
        way,
        values: text,
        templateText: `www|TXT|${text}|默认`,
        template: { id: '1' },
      });
      Object.assign(logic.record, { host: 'www', value: text });
      if (way === '1') logic.domains.text = `alpha.example|www|txt|${text}|默认`;
    };
    fill(value);
    await logic.submit();
    expect(said.at(-1)).toBe('记录值格式错误');
    fill('a b');
    await logic.submit();
    expect(said.at(-1)).toBe('您是否确定操作？');
  },
);

test('after one set of name servers is deleted, the toast is always the same. After a batch, it is the last message of the server', async () => {
  const { logic } = openPage(NameServerSetListLogic, undefined);
  await logic.sets.refresh();
  const reply = (msg: string) => ({ body: JSON.stringify({ code: 1, msg }) });
  server.sandbox.injectFaults('user_ym/dns_del', reply('已删除'), reply('已删除1'), reply('已删除2'));
  const said = mockDialogs(true, true);
  const [one] = logic.sets.rows;
  await logic.remove(one!);
  await logic.removeSelected([one!, one!]);
  expect(said).toEqual(['是否确定删除此条数据？', '删除成功！', '确定删除所选DNS吗？', '已删除2']);
});

test('after a batch that has stopped early, the message lists no names for rows that are not domains', async () => {
  const { logic } = openPage(NameServerSetListLogic, undefined);
  await logic.sets.refresh();
  server.sandbox.injectFaults('user_ym/dns_del', {}, { refuse: '使用中' });
  const said = mockDialogs(true);
  const [one] = logic.sets.rows;
  await logic.removeSelected([one!, one!, one!]);
  expect([server.toasts, said.at(-1)]).toEqual([
    ['使用中'],
    '批量操作共3项，已完成1项。<br>1项操作失败。<br>1项未提交。',
  ]);
});

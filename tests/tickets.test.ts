import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { retryPolicy } from '#/network/retry';
import * as choosing from '#/pages/help/choose_ticket_type';
import { TicketAddLogic } from '#/pages/help/ticket_add_logic';
import { TicketDetailsLogic } from '#/pages/help/ticket_details_logic';
import { TicketListLogic } from '#/pages/help/ticket_list_page';
import { HostError, type PickedFile } from '#/platform/host';
import { mockDialogs } from './mock_dialogs';
import { openPage } from './open_page';
import { setupSandbox } from './setup_sandbox';

const server = setupSandbox();
let picked: (() => Promise<PickedFile>) | undefined;
beforeEach(() => {
  const { host } = server;
  const pick = () => picked!();
  host.pickImage = pick;
  host.pickFile = pick;
});

const file =
  (name: string, size = 1) =>
  async () => ({ name, bytes: new Uint8Array(size) });

async function form(args?: ConstructorParameters<typeof TicketAddLogic>[0]) {
  const { logic } = openPage(TicketAddLogic, args);
  await logic.types.refresh();
  return logic;
}

test('tickets of all types can be sent, with the text that the user has typed', async () => {
  picked = file('a.png');
  const logic = await form();
  const types = logic.types.value!.groups.flatMap(({ subCategories }) => subCategories);
  for (const { name } of types) {
    const opened = await form({ title: name });
    const { draft } = opened;
    expect(draft.type?.name).toBe(name);
    draft.rules.validate();
    for (const field of ['title', 'description', 'shopId', 'reason'] as const)
      if (draft.rules.error(field)) draft[field] = `own ${field}`;
    if (draft.spec.needsAttachment) await draft.files.add();
    mockDialogs(true);
    await opened.submit();
  }
  const { tickets } = server.sandbox.world.trader;
  expect(tickets.slice(0, types.length).map(({ type }) => type)).toEqual(
    types.map(({ name }) => name).reverse(),
  );
  const security = server.sandbox.formsOf('user_main/wt_add_x').find(({ lx }) => lx === '修改密保');
  expect(security).toMatchObject({
    nr: '手机能否验证:是\n邮箱能否验证:否\n原因:own reason',
    mc0: '1',
    mc1: '0',
  });
});

test('if the server refuses a ticket without a message, the app says so and keeps the ticket', async () => {
  const logic = await form({ title: '过期赎回域名：a.com', content: '' });
  server.sandbox.injectFaults('user_main/wt_add_x', { refuse: '' });
  const said = mockDialogs(true);
  await logic.submit();
  expect([said.at(-1), logic.draft.title]).toEqual(['提交失败，请稍后重试', '过期赎回域名：a.com']);
});

test('an upload is repeated after a lost reply, but not after a refusal', async () => {
  picked = file('a.png');
  const { files } = (await form()).draft;
  retryPolicy.attempts = 3;
  onTestFinished(() => void (retryPolicy.attempts = 1));
  const { sandbox } = server;
  mockDialogs('album', 'album');
  const sent = () => sandbox.formsOf('user_main/wt_up').length;
  sandbox.injectFaults('user_main/wt_up', { loseReply: true });
  await files.add();
  expect([files.all.length, sent(), server.toasts]).toEqual([1, 2, []]);
  sandbox.injectFaults('user_main/wt_up', { refuse: '图片太大' });
  await expect(files.add()).rejects.toThrow('图片太大');
  expect([files.all.length, sent()]).toEqual([1, 3]);
});

test('if a picked file can’t be read, the app says that the upload has failed', async () => {
  picked = () => Promise.reject(new HostError('failed'));
  const { files } = (await form()).draft;
  const said = mockDialogs('album');
  await files.add();
  expect([files.all, said.at(-1)]).toEqual([[], '附件上传失败']);
});

test('a new type clears the form of a ticket, but the first type keeps the text that the user has typed', async () => {
  picked = file('a.png');
  const logic = await form();
  const types = logic.types.value!.groups.flatMap(({ subCategories }) => subCategories);
  const [plain, asking] = [types.find(({ mb }) => !mb)!, types.find(({ mb }) => mb)!];
  const { bt, mb } = asking;
  const written = [];
  for (const type of [asking, plain, asking]) {
    Object.assign(logic.draft, { title: 'my title', description: 'my words' });
    mockDialogs('album');
    await logic.draft.files.add();
    vi.spyOn(choosing, 'chooseTicketType').mockResolvedValue(type);
    await logic.chooseType();
    const { title, description, files } = logic.draft;
    written.push([title, description, files.all.length]);
  }
  expect(written).toEqual([
    ['my title', `my words\n${mb}`, 0],
    ['', '', 0],
    [bt, mb, 0],
  ]);
});

test('the initial text of a new ticket stands above the template of the selected type', async () => {
  const content = '我要赎回域名：a.com';
  const { draft, types } = await form({ title: '过期赎回域名：a.com', content });
  const { mb } = draft.type!;
  expect(mb).not.toBe('');
  expect([draft.title, draft.description]).toEqual(['过期赎回域名：a.com', `${content}\n${mb}`]);

  const other = await form({ title: '别的事', content });
  const choose = async (name: string) => {
    const all = types.value!.groups.flatMap(({ subCategories }) => subCategories);
    vi.spyOn(choosing, 'chooseTicketType').mockResolvedValue(all.find((type) => type.name === name)!);
    await other.chooseType();
  };
  await choose(draft.type!.name);
  expect([other.draft.title, other.draft.description]).toEqual(['别的事', `${content}\n${mb}`]);
  await choose('注销账户');
  expect(other.draft.sentTitle).toBe('注销账户');
});

test('a ticket about a wrong settlement needs a valid attachment', async () => {
  const logic = await form({ title: '結算異常申訴', content: '编号：168 ' });
  const { draft } = logic;
  expect([draft.sentTitle, draft.description]).toEqual(['结算异常申诉[168]', '168']);
  const other = logic.types.value!.groups.flatMap(({ subCategories }) => subCategories)[0]!;
  for (const type of [other, draft.type!]) {
    vi.spyOn(choosing, 'chooseTicketType').mockResolvedValue(type);
    await logic.chooseType();
  }
  expect([logic.draft.sentTitle, logic.draft.description]).toEqual(['结算异常申诉[168]', '168']);
  const said = mockDialogs();
  for (const [name, size] of [
    ['a.txt', 1],
    ['a.PDF', 8_388_609],
  ] as const) {
    picked = file(name, size);
    await draft.files.add();
  }
  await logic.submit();
  expect(said).toEqual([
    '支持的格式有: jpg/bmp/png/gif/pdf',
    '每个文件大小不得超过8M',
    '请您按照要求上传申诉材料！',
  ]);
});

test('a file that loads slowly is added to the ticket for which it was picked', async () => {
  const logic = await form({ title: '黑名单申诉' });
  const { draft } = logic;
  mockDialogs('album');
  let come!: (file: PickedFile) => void;
  picked = () => new Promise((resolve) => (come = resolve));
  const adding = draft.files.add();
  await expect.poll(() => come).toBeDefined();
  logic.draft = new (draft.constructor as new () => typeof draft)();
  come({ name: 'a.png', bytes: new Uint8Array(1) });
  await adding;
  expect([draft.files.all.length, logic.draft.files.all.length]).toEqual([1, 0]);
});

test('the user can rate and close a ticket, and remind the customer service once', async () => {
  const [ticket] = server.sandbox.world.trader.tickets;
  const { logic } = openPage(TicketDetailsLogic, String(ticket!.id));
  await logic.ticket.refresh();
  mockDialogs(true);
  await logic.urge();
  expect([ticket!.urged, logic.canUrge]).toEqual([true, false]);

  const [own, service] = logic.ticket.value!.list;
  const refuse = { class: 'sqenv', 'data-id': '7', 'data-zt': '0' };
  await logic.follow(own!, '', refuse);
  await logic.follow(service!, '', { class: 'sqenv', 'data-id': '7' });
  expect(server.sandbox.formsOf('user_zh/set_kfsq_x')).toEqual([]);
  mockDialogs(true);
  await logic.follow(service!, '', refuse);
  expect(server.sandbox.formsOf('user_zh/set_kfsq_x')).toMatchObject([{ id: '7', zt: '0' }]);

  mockDialogs(true, true);
  await logic.follow(service!, '', { class: 'pingjia' });
  expect(server.sandbox.formsOf('user_main/wt_ping')).toMatchObject([{ pf: '5', py: '' }]);
  mockDialogs(true);
  await logic.closeTicket();
  expect([ticket!.state, logic.isOpen]).toEqual(['closed', false]);
});

test('tickets can be filtered by state, and a finished ticket can be deleted', async () => {
  const { logic } = openPage(TicketListLogic, undefined);
  mockDialogs({ zt: '4', lx: '', created: {} }, true);
  await logic.narrow();
  const [done] = logic.tickets.rows;
  expect(logic.tickets.rows.map(({ bt }) => bt)).toEqual(['发票抬头更改']);
  await logic.delete(done!);
  expect(logic.tickets.rows).toEqual([]);
});

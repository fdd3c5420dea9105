import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { NoResponse } from '#/base/failure';
import { stack } from '#/navigation';
import { BankAccountEditLogic } from '#/pages/settlement/bank_account_edit_logic';
import { BankAccountListLogic } from '#/pages/settlement/bank_account_list_page';
import { CryptoWalletBindLogic } from '#/pages/settlement/crypto_wallet_bind_page';
import { SettlementAccount } from '#/pages/settlement/settlement_account';
import { SettlementCenterLogic, type SettlementMethod } from '#/pages/settlement/settlement_center_logic';
import { SettlementListLogic } from '#/pages/settlement/settlement_list_page';
import { SettlementOrderSelectLogic } from '#/pages/settlement/settlement_order_select_page';
import { SettlementRecordsLogic } from '#/pages/settlement/settlement_records_page';
import { user } from '#/services/user';
import * as panel from '#/ui/dialog/filter_panel';
import { settlementsOf } from '../sandbox/endpoints/settlement';
import { itemsOf } from '../sandbox/reply';
import type { Sandbox } from '../sandbox/sandbox';
import { openSignedInDevice } from './device';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';

let sandbox: Sandbox;
afterEach(async () => {
  stack.close(() => true);
  await user.forget();
  sandbox.stop();
});

async function device(brand: string, ...answers: readonly unknown[]) {
  const { host, alerts, ...rest } = await openSignedInDevice(undefined, brand);
  ({ sandbox } = rest);
  const { trader } = sandbox.world;
  return { host, told: alerts, trader, own: settlementsOf(trader), said: mockDialogs(...answers) };
}

const SEND = 'user_main/jiesuan_zh';
/** The ids of the sales in each settlement request. */
const sent = () => sandbox.formsOf(SEND).map((form) => itemsOf(form, 'id'));
const wallet = { bz: 'USDT', wl: 'TRC20', qbdz: 'TSandbox168168168168' };

test('in the brand Sorvi, sales can be settled by all four methods, each sale only once', async () => {
  const { told, trader, own, said } = await device('sorvi');
  Object.assign(own, { wallet, hanlo: '168168' });
  const { logic } = openPage(SettlementCenterLogic, undefined);
  await logic.account.info.refresh();

  const choose = async (method: SettlementMethod, count: number) => {
    await logic.chooseMethod(method);
    const choosing = logic.chooseOrders();
    const { orders, ...picker } = await waitForPage(SettlementOrderSelectLogic);
    await orders.refresh();
    orders.rows.slice(0, count).forEach((order) => orders.selection.toggle(order));
    const shown = await waitForPage(SettlementOrderSelectLogic);
    expect(shown.amounts.subsidy > 0, 'only a settlement to the balance gets a subsidy').toBe(
      method === 'balance',
    );
    shown.submit();
    await choosing;
    expect([logic.chosen.orderIds.length, picker.args.method]).toEqual([count, expect.any(String)]);
  };

  await logic.submit();
  expect(said.splice(0)).toEqual(['请选择结算订单!']);

  const before = trader.balance;
  await choose('balance', 3);
  mockDialogs('我确认结算到余额');
  await Promise.all([logic.submit(), logic.submit()]);
  expect([sent().map(({ length }) => length), trader.balance > before]).toEqual([[3], true]);
  expect(logic.chosen.orderIds).toEqual([]);

  // The server settles the sales, but its reply is lost.
  await choose('hl', 2);
  sandbox.injectFaults(SEND, { loseReply: true });
  mockDialogs(true);
  await expect(logic.submit()).rejects.toBeInstanceOf(NoResponse);
  expect([told.length, logic.chosen.orderIds.length, sent().length]).toEqual([1, 0, 2]);

  await choose('crypto', 3);
  logic.remark = ' 货款 ';
  mockDialogs(true);
  await logic.submit();
  expect(sandbox.formsOf(SEND).at(-1)).toMatchObject({ fs: '98', bz2: '货款' });

  const refused = mockDialogs(false);
  await logic.chooseMethod('bank');
  expect([logic.method, refused[0]]).toEqual(['crypto', expect.stringContaining('仅限金牌用户使用')]);

  trader.isAgent = true;
  await user.forget();
  await choose('bank', 2);
  const failed = mockDialogs('1', true, true, true);
  await logic.choosePayee();
  sandbox.injectFaults(SEND, { refuse: '账户异常' }, { refuse: '' });
  await logic.submit();
  expect(failed.at(-1)).toBe('账户异常');
  await logic.submit();
  expect(failed.at(-1)).toBe('提交失败，请稍后重试');
  expect([logic.chosen.orderIds.length, logic.payee?.id]).toEqual([2, '1']);
  await logic.submit();
  expect(sandbox.formsOf(SEND).at(-1)).toMatchObject({ fs: '97', qbid: '1' });

  const paid = own.settlements.slice(0, 4).flatMap(({ orders }) => orders.map(({ id }) => id));
  expect([paid.length, new Set(paid).size]).toEqual([10, 10]);
});

test("in the brand Korvan, sales can't be selected again after the reply to their settlement was lost", async () => {
  const { own } = await device('korvan', '转汉罗结算', true);
  own.hanlo = '168168';
  const { logic } = openPage(SettlementListLogic, { ym: '' });
  await logic.orders.refresh();
  onTestFinished(logic.orders.observe(() => true));
  logic.orders.selection.toggleAll();
  const count = logic.orders.selection.selected.length;
  sandbox.injectFaults(SEND, { loseReply: true });
  sandbox.injectFaults('user_main/get_jsddlb', { loseRequest: true });
  const taps = await Promise.allSettled([logic.settle(), logic.settle()]);
  expect(taps.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  const open = () =>
    logic.orders.rows.filter((row) => sent()[0]!.includes(row.id) && logic.orders.selection.canSelect(row));
  expect([sent().map(({ length }) => length), logic.orders.selection.selected, open()]).toEqual([
    [count],
    [],
    [],
  ]);
  await logic.orders.refresh();
  expect(open()).toEqual([]);
});

test('the filter of the settlement list distinguishes two states that have the same code', async () => {
  await device('korvan');
  const { logic } = openPage(SettlementListLogic, {});
  await logic.account.info.refresh();
  const asked = [];
  for (const name of ['已推送汉罗', '已结算']) {
    await logic.orders.refine({ state: logic.states.find(({ label }) => label === name)! });
    asked.push(logic.orders.rows.every(({ zttxt }) => zttxt === name) && logic.orders.rows.length > 0);
  }
  expect(asked).toEqual([true, true]);
});

test('the filter for settlement orders opens at once, and gets its order types when they have loaded', async () => {
  await device('sorvi');
  const { logic } = openPage(SettlementOrderSelectLogic, { jsyebt: '', method: '99', huilv: '' });
  const types = sandbox.holdReply('user_main/v_jsdd');
  let parts: readonly { readonly choices?: unknown }[] = [];
  vi.spyOn(panel as Record<string, unknown>, 'askFilter', 'get').mockReturnValue(
    async (question: { readonly parts: typeof parts }) => void ({ parts } = question),
  );
  await logic.choose();
  expect(parts[0]!.choices).toEqual([]);
  types.release();
  await expect.poll(() => parts[0]!.choices).toContainEqual({ value: '一口价', label: '一口价' });
});

test('a bank account is sent with the fields that its country needs', async () => {
  const { host, own } = await device('sorvi', 'album');
  host.pickImage = async () => ({ name: 'a.PNG', bytes: new Uint8Array([137]) });
  host.pickFile = async () => ({ name: 'b.pdf', bytes: new Uint8Array([37]) });
  const { logic, left } = openPage(BankAccountEditLogic, { mode: 'add' });
  await logic.payee.refresh();
  logic.chooseCurrency('CNY');
  logic.payee.change({ yhzhxing: ' 沙', yhzhming: '小盒 ', yhzhhm: '6222 0001 68', yhmc: '沙盒银行' });
  const missing = mockDialogs();
  await logic.submit();
  expect([missing, logic.rules.error('swift_code')]).toEqual([['请输入证件号码'], undefined]);

  logic.payee.change({ sfzhm: '110', sjh: '138', dizhi: '路|1号', skrgj: 'CN', youbian: '310000' });
  await logic.bankPlace.begin({ guojia: 'CN', sheng: '浙江', shi: '杭州' });
  mockDialogs('album', true);
  await logic.personCerts.add();
  await logic.agreements.add();
  sandbox.injectFaults('user_jszh/js_bank_add', { loseReply: true });
  await expect(logic.submit()).rejects.toBeInstanceOf(NoResponse);
  const list = await waitForPage(BankAccountListLogic);
  await list.accounts.refresh();
  expect(list.accounts.rows[0]).toMatchObject({ xm: '沙小盒', zt: '0' });
  stack.page!.close();
  expect([await left, own.payees.length]).toEqual([true, 5]);
  expect(sandbox.formsOf('user_jszh/js_bank_add')).toEqual([
    expect.objectContaining({ yhgj: 'CN', yhdz: 'CN|浙江|杭州|路|1号', 'skrzj[0]': expect.any(String) }),
  ]);
});

test('if the user corrects a refused bank account, a new bank account is created', async () => {
  const { own } = await device('sorvi', true, true);
  for (const [id, mode] of [
    ['3', 'bc'],
    ['2', 'ct'],
  ] as const) {
    const { logic, left } = openPage(BankAccountEditLogic, { id, mode, source: 'bank_list' });
    await logic.payee.refresh();
    if (mode === 'ct') logic.payee.change({ gshm: '168', yhlx: '1' });
    await logic.submit();
    expect(await left).toBe(true);
  }
  expect(sandbox.formsOf('user_jszh/js_bank_add').map(({ id }) => id)).toEqual(['3', undefined]);
  expect(own.payees.filter(({ state }) => state === '0')).toHaveLength(3);
});

test('if the user selects another network for a crypto wallet, the address of the wallet is cleared', async () => {
  const { own } = await device('sorvi', true);
  own.wallet = wallet;
  const { logic, left } = openPage(CryptoWalletBindLogic, undefined);
  await logic.info.refresh();
  expect([logic.network, logic.address]).toEqual(['TRC20', wallet.qbdz]);
  logic.chooseNetwork('ERC20');
  expect(logic.address).toBe('');
  own.wallet = { ...wallet, wl: 'Omni' };
  await logic.info.refresh();
  logic.chooseCurrency('USDC');
  logic.chooseCurrency('USDT');
  expect([logic.network, logic.address]).toEqual(['TRC20', '']);

  logic.address = ' 0x168168168168\n 168168168 ';
  sandbox.injectFaults('user_main/set_jsqb', { loseReply: true });
  await expect(logic.submit()).rejects.toBeInstanceOf(NoResponse);
  expect([await left, own.wallet.qbdz]).toEqual([true, '0x168168168168168168168']);
});

test('if the user cancels a settlement, it disappears from a list that is filtered by state', async () => {
  const { own } = await device('korvan', true);
  const { logic } = openPage(SettlementRecordsLogic, undefined);
  await logic.records.refine({ zt: '7', from: '2020-01-01', to: '2100-01-01' });
  await logic.cancel(logic.records.rows[0]!);
  expect([logic.records.rows, own.settlements[0]!.state]).toEqual([[], '4']);
  expect(sandbox.formsOf('user_main/szhb_jsjl')[0]).toMatchObject({ sj: '2020-01-01_2100-01-01' });
});

test('the user must give a reason to unbind the Hanlo account', async () => {
  const { own, said } = await device('sorvi', ' ', ' 换号 ');
  own.hanlo = '168168';
  const { account } = openPage(SettlementCenterLogic, undefined).logic;
  await account.info.refresh();
  expect(account.hanloId).toBe('168168');
  await account.unbindHanlo();
  await expect.poll(() => account.hanloId).toBe('');
  expect(said).toContain('请输入解绑原因');
  expect(sandbox.formsOf('user_main/jbhlzh')).toEqual([expect.objectContaining({ sm: '换号' })]);
});

test.each(['korvan', 'sorvi'])(
  'in the brand %s, a reply with the code 2 is shown as a failure, not as a success',
  async (brand) => {
    const { own, said } = await device(brand, 'neu', '不再需要', undefined);
    own.hanlo = '168168';
    const refuse = (path: string, msg = '') => sandbox.injectFaults(path, { refuse: msg, code: 2 });
    const { logic } = openPage(SettlementRecordsLogic, undefined);
    await logic.records.refresh();
    const before = logic.records.rows[0]!;

    refuse('user_main/gai_jsbz');
    await logic.setRemark(before);
    refuse('user_main/cha_jiesuanmx', '稍后再看');
    await logic.showDetails(before);
    expect([said.splice(0), logic.records.rows[0]]).toEqual([['设置备注', '操作失败', '稍后再看'], before]);

    const account = new SettlementAccount(logic);
    await account.info.refresh();
    refuse('user_main/jbhlzh');
    await account.unbindHanlo();
    expect(said).toEqual(['解绑汉罗信息', '操作失败', '解绑汉罗信息']);
    expect(account.hanloId).toBe('168168');
  },
);

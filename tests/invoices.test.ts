import { afterEach, expect, test, vi } from 'vitest';
import { stack } from '#/navigation';
import { ApplyInvoiceLogic } from '#/pages/invoices/apply_invoice_logic';
import { InvoiceEntrustmentAddLogic } from '#/pages/invoices/invoice_entrustment_add_page';
import { InvoiceListLogic } from '#/pages/invoices/invoice_list_page';
import * as events from '#/services/analytics';
import { entrustmentsOf, invoicesOf } from '../sandbox/endpoints/invoices';
import type { Sandbox } from '../sandbox/sandbox';
import { openSignedInDevice } from './device';
import { mockDialogs } from './mock_dialogs';
import { openPage, waitForPage } from './open_page';

let sandbox: Sandbox;
afterEach(() => {
  stack.close(() => true);
  sandbox.stop();
});

async function device(brand: string) {
  const made = await openSignedInDevice(undefined, brand);
  ({ sandbox } = made);
  return made;
}

async function form(brand: string, data = '') {
  const { alerts, toasts } = await device(brand);
  const { logic } = openPage(ApplyInvoiceLogic, data);
  await logic.form.refresh();
  return { logic, told: alerts, toasts };
}

test.each(['korvan', 'sorvi'])(
  'in the brand %s, an invoice is requested after the user has corrected the amount and the e-mail address',
  async (brand) => {
    const { logic, toasts } = await form(brand);
    const said = mockDialogs(true, true);
    logic.money = '10201';
    await logic.submit();
    expect(said).toEqual(['您当前最多可开票金额为：10,200元,请重新输入！']);
    logic.money = '500';
    logic.form.change({ emaildz: 'nobody' });
    await logic.submit().catch(() => undefined);
    expect([toasts, stack.entries.length]).toEqual([['邮箱地址格式错误'], 1]);
    logic.form.change({ emaildz: ' a@b.cn ' });
    void logic.submit();

    const list = await waitForPage(InvoiceListLogic);
    const [invoice] = invoicesOf(sandbox.world.trader);
    expect(invoice!.form).toMatchObject({ qian: '500', emaildz: 'a@b.cn', fplx: '0', dh: '13800000168' });
    Object.assign(invoice!, { state: 1, number: '168' });
    await list.invoices.refresh();
    expect(list.invoices.rows[0]).toMatchObject({ piaohao: '168', qian: '500', zt: 1 });
  },
);

test('if the server refuses an invoice, an error appears, and the list of invoices opens', async () => {
  const { logic } = await form('korvan');
  const said = mockDialogs(true);
  const counted: unknown[] = [];
  const trackEvent: typeof events.trackEvent = (_, trace) => void counted.push(trace?.label);
  vi.spyOn(events as Record<string, unknown>, 'trackEvent', 'get').mockReturnValue(trackEvent);
  logic.money = '500';
  sandbox.injectFaults('user_main/p_fapiao', { refuse: '', code: 2 });
  void logic.submit();
  await waitForPage(InvoiceListLogic);
  expect([said.at(-1), counted]).toEqual(['操作失败', ['times', 'fail']]);
});

test('if the reply to an invoice request is lost, the form reloads the remaining amount', async () => {
  const { logic, told } = await form('korvan');
  mockDialogs(true);
  logic.money = '500';
  sandbox.injectFaults('user_main/p_fapiao', { loseReply: true });
  await Promise.allSettled([logic.submit(), logic.submit()]);
  expect([sandbox.formsOf('user_main/p_fapiao').length, told.length, logic.most]).toEqual([1, 1, 9700]);
  expect([logic.money, stack.entries.length]).toEqual(['500', 1]);
});

test('an invoice is sent with the amount that the user has confirmed, even if the user then changes the field', async () => {
  const { logic } = await form('korvan');
  mockDialogs(true);
  logic.money = '500';
  const protection = sandbox.holdReply('main/if_mmbh');
  const application = sandbox.holdReply('user_main/p_fapiao');
  const submitting = logic.submit();
  await protection.done;
  logic.money = '9000';
  protection.release();
  await application.done;
  logic.close();
  application.release();
  await submitting;
  expect(sandbox.formsOf('user_main/p_fapiao')).toMatchObject([{ qian: '500' }]);
  expect(stack.entries).toHaveLength(0);
});

test('a special invoice is sent with all data of the selected company', async () => {
  const { logic } = await form('korvan', '1');
  const [first, other] = logic.form.value!.companies;
  expect(logic.form.current!.company).toBe(first);
  logic.chooseKind(true);
  logic.chooseCompany(other!);
  logic.money = '500';
  mockDialogs(true);
  void logic.submit();
  await waitForPage(InvoiceListLogic);
  const { id: sqtt, gssbh, yinhangzh, gsdh } = other!;
  expect(yinhangzh).not.toBe(first!.yinhangzh);
  expect(sandbox.formsOf('user_main/p_fapiao')[0]).toMatchObject({ sqtt, gssbh, yinhangzh, gsdh, fplx: '1' });
  expect(stack.entries.some(({ address }) => address.includes(yinhangzh))).toBe(false);
});

test('selecting the same company again keeps its changed data, even after the form was loaded again', async () => {
  const { logic } = await form('korvan', '1');
  logic.chooseCompany(logic.form.value!.companies[1]!);
  logic.form.change({ gsdh: '0571-168' });
  await logic.form.refresh();
  logic.chooseCompany(logic.form.value!.companies[1]!);
  expect(logic.form.current!.gsdh).toBe('0571-168');
});

test('a phone number without a country code counts as Chinese', async () => {
  await device('sorvi');
  const [last] = invoicesOf(sandbox.world.trader);
  const { logic } = openPage(ApplyInvoiceLogic, '');
  for (const [stored, area, dh] of [
    ['02116816816', '+86', '02116816816'],
    ['', '+852', ''],
    ['+852.61234567', '+852', '61234567'],
  ]) {
    Object.assign(last!.form, { dh: stored });
    await logic.form.refresh();
    expect(logic.form.current).toMatchObject({ area, dh });
  }
  logic.money = '1';
  mockDialogs(true);
  void logic.submit();
  await waitForPage(InvoiceListLogic);
  expect(sandbox.formsOf('user_main/p_fapiao')[0]!.dh).toBe('+852.61234567');
});

test('a company can be added for invoices only with pictures of its letter of authorization and its business licence', async () => {
  const { host } = await device('korvan');
  host.pickImage = async () => ({ name: 'a.png', bytes: new Uint8Array([137]) });
  const said = mockDialogs('album', 'album', 'album');
  const { logic, left } = openPage(InvoiceEntrustmentAddLogic, undefined);
  const company = { gsmc: '新公司', gshm: '91', yinhang: '行', yinhangzh: '62', gsdizhi: '路', gsdh: '021' };
  Object.assign(logic, company);
  await logic.letter.add();
  sandbox.injectFaults('user_main/fapiaowt_up', { body: '{"code":1,"msg":"","data":""}' });
  await logic.licence.add();
  await logic.submit();
  expect(said.slice(-2)).toEqual(['上传失败', '请先上传营业执照！']);
  await logic.licence.add();
  await logic.submit();
  await left;
  expect(entrustmentsOf(sandbox.world.trader)[0]!.form).toMatchObject(company);
});

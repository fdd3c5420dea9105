/*
 * Checks the requests and replies of the calls for recharges, account movements, invoices, coupons
 * and loans, along with the small functions that derive texts and sums from their records. Request
 * tests run a call and compare the path and fields it sends, in order, with one line of text.
 * Reply tests feed a raw answer through a call or parse a record directly. The settings loaded
 * first supply the salt for the payment key and the picture hosts for invoices.
 */
import { beforeAll, expect, test } from 'vitest';
import { md5Hex } from '#/base/crypto';
import { loadSettings, type Settings } from '#/base/settings';
import { captureRequests, readReply } from '../../../tests/capture_requests';
import {
  applyForEntrustedInvoice,
  applyForInvoice,
  applyForSorviInvoice,
  deliveryText,
  getInvoices,
  Invoice,
  uploadCompanyLicense,
} from '../invoices';
import { couponTitle, getCoupons, pushCoupons } from './coupons';
import { amountToRepay, getLoans } from './credit';
import {
  getFrozenAmountChoices,
  getFrozenAmounts,
  getMovementChoices,
  getMovements,
  getRefundableRecharges,
  payerNames,
  UnprovenRecharge,
} from './history';
import { openRechargeOrder, openSorviOrder } from './recharge';

/**
 * The blank entries after the first comma belong to the test: even with them, the note "已寄出" below
 * must still count as a paper invoice.
 */
const hosts = 'pictures.example, ,';
beforeAll(() => {
  const values = { RECHARGE_SALT: 'salted', INVOICE_PICTURE_HOSTS: hosts };
  // Any setting that isn't in `values` reads as "x", so code that needs another setting still gets
  // a text.
  loadSettings(new Proxy(values, { get: (own, name) => Reflect.get(own, name) ?? 'x' }) as Settings);
});

const paging = { page: 2, limit: 20 };
const account = { uid: '7', email: 'a@b.cn' };
/**
 * The order of the parts matters: the amount "100", then the account id "7", then the salt.
 */
const key = md5Hex('1007salted');
const invoice = { qian: '90', dh: '+86.138', emaildz: 'a@b.cn' };
const company = { yinhang: '银行', yinhangzh: '62', gsdizhi: '路', gsdh: '021' };
const owner = { lx: 1, rzid: '5' };
/**
 * Only the end date is set, so `getMovements` must send it as both start and end. Without either
 * date, `sj` goes out empty.
 */
const filter = { keyword: 'x', startDate: '', endDate: '2026-01-09', typeOption: '3', project: '竞价' };
const days = { words: '', fplx: '', zt: '1', from: '2027-01-01', to: '2027-01-31' };

// Each row wraps its call in a function because the rows are built before `beforeAll` has loaded
// the settings. Called directly, `openRechargeOrder` would need the salt too early. The rows also
// fix which empty filters are sent: `getCoupons` keeps an empty `zt` but leaves out an empty
// `yhqfs`. For Sorvi invoices, the prefix "+86." is cut from the phone number, while "+852."
// stays.
test.each([
  [
    () => openRechargeOrder.wx('100', account),
    `pay_wap/wx money=100 user_id=7 payType=1 key=${key} email=a@b.cn`,
  ],
  [
    () => openRechargeOrder.huabei('100', account),
    `pay_app/alipay money=100 user_id=7 payType=1 key=${key} email=a@b.cn huabei=1`,
  ],
  [() => openSorviOrder('100', account, 'zfb'), 'pay qian=100 uid=7 chkagreement=1 fs=1 email=a@b.cn td=zfb'],
  [
    () => getMovements(paging, { ...filter, uid: '' }),
    'user_main/zjmx_list page=2 limit=20 zjmx_chauid= lx=3 zu=竞价 sou=x sj=2026-01-09_2026-01-09',
  ],
  [() => getFrozenAmounts(paging, filter), 'user_main/zjdj_list page=2 limit=20 lx=竞价 sou=x'],
  [
    () => getRefundableRecharges(paging, { ...filter, endDate: '' }),
    'user_main/cztui_list page=2 limit=20 sj=',
  ],
  [
    () => applyForInvoice(invoice, owner, '91'),
    'user_main/p_fapiao fpnr=2 qian=90 dh=+86.138 emaildz=a@b.cn youbian=a@b.cn fplx=0 yhlx=1 gsid=5 gssbh=91',
  ],
  [
    () => applyForEntrustedInvoice({ ...invoice, company }, { id: '8', gssbh: '91' }),
    'user_main/p_fapiao fpnr=2 qian=90 dh=+86.138 emaildz=a@b.cn youbian=a@b.cn yhlx=1 sqtt=8 gssbh=91 fplx=1 gsdizhi=路 gsdh=021 yinhang=银行 yinhangzh=62',
  ],
  [
    () => applyForSorviInvoice(invoice, owner, '91'),
    'user_main/p_fapiao yhlx=1 fplx=0 qian=90 gssbh=91 fpnr=2 emaildz=a@b.cn youbian=a@b.cn dh=138 gsid=5',
  ],
  [
    () => applyForSorviInvoice({ ...invoice, dh: '+852.138' }, owner, ''),
    'user_main/p_fapiao yhlx=1 fplx=0 qian=90 gssbh= fpnr=2 emaildz=a@b.cn youbian=a@b.cn dh=+852.138 gsid=5',
  ],
  [
    () => getInvoices(paging, days),
    'user_main/fapiao_list page=2 limit=20 sou= fplx= zt=1 sj=2027-01-01_2027-01-31',
  ],
  [
    () => getInvoices(paging, { ...days, to: '' }),
    'user_main/fapiao_list page=2 limit=20 sou= fplx= zt=1 sj=',
  ],
  [() => getCoupons(paging, { zt: '', yhqfs: '', lx: '4' }), 'user_main/yhq_list page=2 limit=20 zt= lx=4'],
  [() => getCoupons(paging, { zt: '0', sou: ' SB1 ' }), 'user_main/yhq_list page=2 limit=20 zt=0 sou=SB1'],
  [() => pushCoupons(['3', '4'], account), 'user_main/p_yhq_push uid=7 email=a@b.cn id[0]=3 id[1]=4'],
  [() => getLoans(paging, { isReturned: true }), 'user_main/xy_list page=2 limit=20 zt=1'],
])('the call %s sends the request %s', async (run, sent) => {
  expect(await captureRequests(run)).toBe(sent);
});

test('if the reply to an upload contains no file address, the address is read as an empty text', async () => {
  const upload = () => uploadCompanyLicense({ name: 'a.png', bytes: Uint8Array.of(1) });
  const places = [await readReply(upload, {}), await readReply(upload, { data: 'up/a.png' })];
  expect(places.map(({ data }) => data)).toEqual(['', 'up/a.png']);
});

test('the kinds of account movements have codes and names, but the kinds of frozen amounts have only names', async () => {
  expect((await readReply(getMovementChoices, { data: { lx: [{ 充值: 1 }, { 消费: 2 }] } })).lx).toEqual([
    { value: '1', label: '充值' },
    { value: '2', label: '消费' },
  ]);
  expect((await readReply(getFrozenAmountChoices, { data: { lx: ['竞价', '预订'] } })).lx).toEqual([
    '竞价',
    '预订',
  ]);
  // A text in place of the list gives no choices, instead of one choice called "无".
  expect((await readReply(getMovementChoices, { data: { kqian: '5', lx: '无' } })).lx).toEqual([]);
});

test('payerNames() returns names only for a bank transfer', () => {
  // The map in `lb2` is split into its values, and the number 5 becomes a text. The plain item
  // "现金" stays as it is.
  const bank = { sm2: '银行汇款', wbxm: ['李', '王'], lb2: [{ 方式: '汇款', 金额: 5 }, '现金'] };
  const row = UnprovenRecharge.parse(bank);
  expect(row.lb2).toEqual(['汇款', '5', '现金']);
  // The second row still holds both names in `wbxm`; only the changed payment method makes the
  // result empty.
  expect([payerNames(row), payerNames({ ...row, sm2: '支付宝' })]).toEqual([['李', '王'], []]);
});

test('the number of days to verify a recharge is 0 if the server sends no number', () => {
  // Negative numbers are kept, so -1 isn't raised to 0.
  const days = ['', 'abc', '3', '-1'].map((yz_sysj) => UnprovenRecharge.parse({ yz_sysj }).yz_sysj);
  expect(days).toEqual([0, 0, 3, -1]);
});

// The deciding field depends on the other values. With `fplx` 1, a recipient `sjr` means paper,
// but an address `dizhi` alone doesn't. With `zt` 1, an e-mail address or a picture on a
// configured host means electronic, and another note means paper. With `zt` 0, `dizhi` is enough
// for paper.
test.each([
  [{ fplx: 1, sjr: '李' }, '纸质发票'],
  [{ fplx: 1, dizhi: '路' }, '电子发票'],
  [{ zt: 1, yxdz: 'a@b.cn' }, '电子发票'],
  [{ zt: 1, beizhu: 'https://pictures.example/1.png' }, '电子发票'],
  [{ zt: 1, beizhu: '已寄出' }, '纸质发票'],
  [{ zt: 0, dizhi: '路' }, '纸质发票'],
  [{ zt: 0 }, '电子发票'],
])('deliveryText() for an invoice with %j returns "%s"', (fields, way) => {
  expect(deliveryText(Invoice.parse(fields))).toBe(way);
});

// Rounding comes after the addition, and halves go up: 100 + 2.5 = 102.5 becomes 103. A fee of "0"
// is known, but an empty fee makes the whole sum unknown, so it must not count as 0.
test.each([
  ['0.4', '0', 0],
  ['0.5', '0', 1],
  ['100', '2.5', 103],
  ['1,000', '0', 1000],
  ['1,000', '', undefined],
  ['', '2.5', undefined],
])('for a loan of "%s" with the fee "%s", amountToRepay() returns %s', (qian, fwf, whole) => {
  expect(amountToRepay({ qian, fwf })).toBe(whole);
});

// Without an amount, the brackets and the unit must go too, or the title would end in "[元]".
test('if a coupon has an amount, its title contains the amount', () => {
  expect([couponTitle({ lx: '注册', qian_txt: '' }), couponTitle({ lx: '注册', qian_txt: '50' })]).toEqual([
    '注册',
    '注册[50元]',
  ]);
});

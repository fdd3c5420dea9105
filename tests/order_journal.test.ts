import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { moveMoneyToSubAccount, movePointsToSubAccount } from '#/api/account/sub_accounts';
import { bid, enterAuction } from '#/api/auctions/auctions';
import { addDnsRecord } from '#/api/dns/records';
import { answerTicket } from '#/api/help';
import { addInvoiceEntrustment } from '#/api/invoices';
import { buyListing } from '#/api/market/buying';
import { makeOffers } from '#/api/offers';
import { offerExchange } from '#/api/push/exchange';
import { renewDomains } from '#/api/renewal';
import { sendTransfersIn } from '#/api/transfers/in';
import { cancelTransferOut, resendTransferCode, resendTransferCodeInBatch } from '#/api/transfers/out';
import { Cancelled, NoResponse } from '#/base/failure';
import { loadLanguage } from '#/base/i18n';
import { batchEndedInBackground, type BatchProgress } from '#/base/topics';
import { host } from '#/platform/host';
import { BatchRun, type IdempotentCall, perItem } from '#/state';
import { currentAccount } from '#/storage';
import { reading } from '#/storage/order_journal';
import { readSettings, withSandboxServers } from '../host/settings';
import { Sandbox } from '../sandbox/sandbox';
import { DAY } from '../sandbox/world';
import { fillStorage, flushTasks, newFolder } from './desk';
import { openDevice, signIn } from './device';

const deployment = readSettings('korvan');
const good = { body: '{"code":1,"msg":"ok"}' };
const renewed = (ym: string) => ({ body: JSON.stringify({ code: 1, ok: [{ code: 1, ym }], err: [] }) });
const terms = { fzid: '', nian: '1', jk: '0' };
const renew = (...domains: readonly string[]) => renewDomains(domains, terms);

let sandbox: Sandbox;
let folder: string;
let asked: string[];
beforeEach(async () => {
  sandbox = await new Sandbox(deployment).start();
  folder = newFolder();
  await start();
  await signIn();
  await currentAccount.update('100168');
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  sandbox.stop();
});

/**
 * Starts or restarts the app on the same device. The user gives `answer` to each question: by default, nothing is
 * repeated.
 */
async function start(answer = false): Promise<void> {
  asked = [];
  const ask = async (text: string) => {
    asked.push(text);
    return answer;
  };
  await openDevice(withSandboxServers(deployment, sandbox.url), folder, { showConfirm: ask });
}
const stored = async () =>
  new TextDecoder().decode((await host.readFile({ path: 'doubts.json' })) ?? undefined);

test('for 30 days, a payment whose reply was lost is not repeated without a confirmation', async () => {
  sandbox.injectFaults('user_ym/xufei_add', { loseReply: true });
  await expect(renew('lost.com', 'gone.com')).rejects.toThrow(NoResponse);
  await expect.poll(stored).toMatch(/^{("[^"]{16}":\d+,?){2}}$/);
  await start();
  await expect(renew('gone.com')).rejects.toThrow(Cancelled);
  expect(asked).toEqual(['上次操作的结果未知，可能已经成功。确定要重新提交吗？<br>gone.com']);

  await currentAccount.update('100517');
  sandbox.injectFaults('user_ym/xufei_add', ...['lost.com', 'lost.com', 'lost.com', 'gone.com'].map(renewed));
  await renew('lost.com');
  await currentAccount.update('100168');
  expect(asked, 'another account is not asked').toHaveLength(1);

  await start(true);
  await renew('lost.com');
  await expect.poll(stored).toMatch(/^{"[^"]{16}":\d+}$/);
  await start();
  await renew('lost.com');
  expect(asked).toEqual([]);

  vi.useFakeTimers({ now: Date.now() + 31 * DAY, toFake: ['Date'] });
  await expect(renew('gone.com')).rejects.toThrow(Cancelled);
  expect(asked, 'while the app is running, a wrong clock changes nothing').toHaveLength(1);
  await start();
  await renew('gone.com');
  expect(asked, 'the start of the app forgets old orders').toEqual([]);
});

test('if the app was killed during a payment, repeating the payment needs a confirmation', async () => {
  const held = sandbox.holdReply('ykj/buy', good);
  const killed = buyListing('7', '100');
  await held.done;
  await start();
  await expect(buyListing('7', '100')).rejects.toThrow(Cancelled);
  expect(asked).toHaveLength(1);
  held.release();
  await killed;

  let isShown = false;
  const slide = () => {
    isShown = true;
    return new Promise<undefined>(() => undefined);
  };
  await openDevice(withSandboxServers(deployment, sandbox.url), folder, { showCaptcha: slide });
  sandbox.injectFaults('ykj/buy', { refuse: '', code: -113 }, good);
  void buyListing('8', '100');
  await expect.poll(() => isShown).toBe(true);
  await start();
  await buyListing('8', '100');
  expect(asked).toEqual([]);
});

test('if the app is killed before the user can have read the success of a payment, repeating it needs a confirmation', async () => {
  const wait = vi.spyOn(reading, 'wait').mockReturnValue();
  onTestFinished(() => wait.mockRestore());
  const buy = () => {
    sandbox.injectFaults('ykj/buy', good);
    return buyListing('7', '100');
  };
  await buy();
  await start();
  await expect(buy()).rejects.toThrow(Cancelled);
  expect(asked).toEqual(['上次操作的结果未知，可能已经成功。确定要重新提交吗？']);
});

test('after a lost reply and a restart, only the same operation for the same item needs a confirmation, also in a batch', async () => {
  for (const [path, send] of [
    ['p/chujia', () => enterAuction('7')],
    ['user_ym/zhuanchu_cz', () => cancelTransferOut('5')],
    ['user_ym/zhuanchu_cz', () => resendTransferCode('6')],
  ] as const) {
    sandbox.injectFaults(path, { loseReply: true });
    await expect(send()).rejects.toThrow(NoResponse);
  }
  await expect.poll(stored).toMatch(/^{("[^"]{16}":\d+,?){3}}$/);
  await start();
  const repeats = async (call: IdempotentCall) =>
    [...(await call.confirmRepeats([{ id: '5' }, { id: '6' }, { id: '7' }])).repeats.keys()].map(
      ({ id }) => id,
    );
  expect(await repeats(bid)).toEqual([]);
  expect(await repeats(enterAuction)).toEqual(['7']);
  expect(await repeats(cancelTransferOut)).toEqual(['5']);
  expect(await repeats(resendTransferCodeInBatch)).toEqual(['6']);
  await expect(enterAuction('7')).rejects.toThrow(Cancelled);
  await expect(cancelTransferOut('5')).rejects.toThrow(Cancelled);
});

const offer = (id: string) => ({ id, ym: `${id}.com`, qian: '100', sm: '' });
const record = (zjt: string) => ({ zjt, lx: 'A', ip: '1.2.3.4', xl: '默认' });
const bank = { yinhang: '', yinhangzh: '', gsdizhi: '', gsdh: '' };
const company = (gsmc: string) => ({ gsmc, gshm: '', ...bank, zmtu1: '', zmtu2: '' });

test.each<[string, isRepeat: boolean, call: { readonly path: string }, ...(() => Promise<unknown>)[]]>([
  [
    'the authorisation of another company, if both names have a comma',
    false,
    addInvoiceEntrustment,
    () => addInvoiceEntrustment(company('ABC Co., Ltd.')),
    () => addInvoiceEntrustment(company('XYZ Co., Ltd.')),
  ],
  [
    'the authorisation of the same company',
    true,
    addInvoiceEntrustment,
    () => addInvoiceEntrustment(company('ABC Co., Ltd.')),
    () => addInvoiceEntrustment(company('abc co., ltd.')),
  ],
  [
    'another message with the same text before a "|"',
    false,
    answerTicket,
    () => answerTicket('5', { nr: 'a.com|100', fujian: [] }),
    () => answerTicket('5', { nr: 'a.com|200', fujian: [] }),
  ],
  [
    'a DNS record for one of several hosts',
    true,
    addDnsRecord,
    () => addDnsRecord('a.com', record('www,mail')),
    () => addDnsRecord('a.com', record('mail')),
  ],
  [
    'an exchange of one of several domains',
    true,
    offerExchange,
    () => offerExchange('a.com\nb.com', '', '', '7'),
    () => offerExchange('b.com', '', '', '7'),
  ],
  [
    'an offer for one of several listings',
    true,
    makeOffers,
    () => makeOffers([offer('71'), offer('72')]),
    () => makeOffers([offer('72')]),
  ],
  [
    'a transfer of a domain that is only a part of another transfer code',
    false,
    sendTransfersIn,
    () => sendTransfersIn(['a.com|x,b.com'], '', ['']),
    () => sendTransfersIn(['b.com|x'], '', ['']),
  ],
])(
  'after a lost reply, only an order for the same item needs a confirmation: %s',
  async (_, isRepeat, { path }, first, next) => {
    sandbox.injectFaults(path, { loseRequest: true });
    await expect(first!()).rejects.toThrow(NoResponse);
    await next!().catch(() => undefined);
    expect(asked).toHaveLength(isRepeat ? 1 : 0);
  },
);

test('after a lost reply, the same transfer to a sub-account needs a confirmation, even in another language', async () => {
  const { path } = moveMoneyToSubAccount;
  sandbox.injectFaults(path, { loseReply: true }, good);
  await expect(moveMoneyToSubAccount('8', '100')).rejects.toThrow(NoResponse);
  await loadLanguage('zh-HK');
  onTestFinished(() => loadLanguage('zh-CN'));
  await expect(moveMoneyToSubAccount('8', '100')).rejects.toThrow(Cancelled);
  await movePointsToSubAccount('8', '100');
  expect([asked.length, sandbox.formsOf(path).map(({ lx }) => lx)]).toEqual([1, ['余额', '積分']]);
});

test('if the app was killed during a batch, repeating a finished item of this batch needs a confirmation', async () => {
  const path = 'user_ym/xufei_add';
  const held = sandbox.holdReply(path, renewed('first.com'));
  const run = new BatchRun({
    items: ['first.com', 'next.com'],
    send: perItem((ym: string, options) => renewDomains.with(options)([ym], terms)),
    idempotentCall: renewDomains,
  });
  void run.send();
  await held.done;
  const next = sandbox.holdReply(path, renewed('next.com'));
  held.release();
  await next.done;
  await flushTasks(); // the result of the first item is stored in the background
  await start();
  await expect(renew('first.com')).rejects.toThrow(Cancelled);
  expect(asked).toEqual(['上次操作的结果未知，可能已经成功。确定要重新提交吗？<br>first.com']);
  next.release();
});

test.each<[string, () => unknown]>([
  [
    'if the device has no free storage, a payment whose reply was lost still needs a confirmation',
    () => fillStorage(host),
  ],
  [
    'if the browser refuses to lock the stored list of unconfirmed requests, a payment whose reply was lost still needs a confirmation',
    () => vi.stubGlobal('navigator', { locks: { request: () => Promise.reject(new Error('denied')) } }),
  ],
  [
    'if the stored list of unconfirmed requests is damaged, a payment whose reply was lost still needs a confirmation',
    () => host.writeFile({ path: 'doubts.json', bytes: Uint8Array.of(123, 34, 97) }),
  ],
  [
    'if the stored list of unconfirmed requests has another format, a payment whose reply was lost still needs a confirmation',
    () => host.writeFile({ path: 'doubts.json', bytes: new TextEncoder().encode('[7]') }),
  ],
])(
  'even if the device has a problem, a payment is not repeated without a question: %s',
  async (_, damage) => {
    await damage();
    sandbox.injectFaults('ykj/buy', good, { loseReply: true });
    await buyListing('7', '100');
    await expect(buyListing('7', '100')).rejects.toThrow(NoResponse);
    await expect(buyListing('7', '100')).rejects.toThrow(Cancelled);
    expect([asked.length, sandbox.formsOf('ykj/buy').length]).toEqual([1, 2]);
  },
);

test('if reading the list of unconfirmed requests fails once, a payment whose reply was lost still needs a confirmation', async () => {
  sandbox.injectFaults('ykj/buy', { loseReply: true });
  await expect(buyListing('7', '100')).rejects.toThrow(NoResponse);
  await expect.poll(stored).toContain(':');
  await start();
  const readFile = host.readFile.bind(host);
  host.readFile = async (file) => {
    if (file.path === 'doubts.json') throw new Error('no connection');
    return readFile(file);
  };
  sandbox.injectFaults('ykj/buy', good);
  await buyListing('8', '100');
  host.readFile = readFile;
  await expect(buyListing('7', '100')).rejects.toThrow(Cancelled);
  expect(asked).toHaveLength(1);
});

test('if another account signs in while the device stores the request for a payment, the payment is not sent', async () => {
  const write = host.writeFile.bind(host);
  host.writeFile = async (file) => {
    if (file.path === 'doubts.json') await signIn('trader_shop');
    return write(file);
  };
  await expect(buyListing('7', '100')).rejects.toThrow('本次操作未提交');
  expect(sandbox.formsOf('ykj/buy')).toEqual([]);
});

test('if the page of a batch closes while the device stores the request for the first payment, the app says that no item was sent', async () => {
  const [page, told] = [new AbortController(), [] as BatchProgress[]];
  batchEndedInBackground.subscribe((progress) => told.push(progress));
  const write = host.writeFile.bind(host);
  host.writeFile = async (file) => {
    page.abort();
    return write(file);
  };
  const run = new BatchRun({
    items: ['first.com', 'next.com'],
    send: perItem((ym: string, options) => renewDomains.with(options)([ym], terms)),
    signal: page.signal,
  });
  await run.send();
  expect([told, sandbox.formsOf(renewDomains.path)]).toMatchObject([
    [{ unsent: ['first.com', 'next.com'] }],
    [],
  ]);
});

import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { moveMoneyToSubAccount } from '#/api/account/sub_accounts';
import {
  buyMembership,
  GoldAccountOffer,
  openMarkupService,
  upgradeGoldAccount,
} from '#/api/agents/membership';
import { upgradeToBigClient } from '#/api/auction_releases/big_client';
import { publishReleases, ReleaseDraft } from '#/api/auction_releases/releases';
import { bid, enterAuction } from '#/api/auctions/auctions';
import { placeBackorder } from '#/api/backorders/orders';
import { call } from '#/api/call';
import { moveToInterface } from '#/api/domain/settings';
import { borrow, toggleAutoRepayment } from '#/api/funds/credit';
import { applyForInvoice } from '#/api/invoices';
import { buyListing } from '#/api/market/buying';
import { Offer, payOffer } from '#/api/offers';
import { offerExchange } from '#/api/push/exchange';
import { pushDomains } from '#/api/push/push';
import { changeRegistrants } from '#/api/registrants';
import { registerDomain } from '#/api/registration';
import { renewDomains } from '#/api/renewal';
import { parseBatchAnswer } from '#/api/replies';
import { refreshListingDate, refreshListingFacts } from '#/api/selling/sales';
import { signShopContract } from '#/api/shops/own_shop';
import { submitDomainEntry } from '#/api/transfers/entry';
import { sendTransfersIn } from '#/api/transfers/in';
import { sendTransfersOut } from '#/api/transfers/out';
import { Cancelled, NoResponse } from '#/base/failure';
import { accountChanged, batchEndedInBackground, type BatchProgress, operationsDone } from '#/base/topics';
import { stack } from '#/navigation';
import type { CaptchaProof } from '#/network/request';
import { UpgradeMembershipLogic } from '#/pages/account/upgrade_membership_page';
import { FixedPriceMarkupOpenLogic } from '#/pages/agents/fixed_price_markup_open_page';
import { UpgradeGoldAccountLogic } from '#/pages/agents/upgrade_gold_account_page';
import { BigClientUpgradeLogic } from '#/pages/auction_releases/big_client_upgrade_page';
import { ReleaseDomainsLogic } from '#/pages/auction_releases/release_domains_page';
import { BackorderDomainsLogic } from '#/pages/backorders/backorder_domains_logic';
import { BackorderLinesLogic } from '#/pages/backorders/backorder_lines_page';
import { ChangeInterfaceLogic } from '#/pages/domain/change_interface_page';
import { BorrowCreditLogic } from '#/pages/funds/borrow_credit_page';
import { ApplyInvoiceLogic } from '#/pages/invoices/apply_invoice_logic';
import { BuyDomainsLogic } from '#/pages/market/buy_domains_page';
import { AnswerOffersResultLogic } from '#/pages/offers/answer_offers_result_page';
import { BatchOfferResultLogic } from '#/pages/offers/batch_offer_result_page';
import { DomainExchangeLogic } from '#/pages/push/domain_exchange_page';
import { DomainPushLogic } from '#/pages/push/domain_push_logic';
import { RegistrantChangeLogic } from '#/pages/registrants/registrant_change_page';
import { BatchRegisterLogic } from '#/pages/registration/batch_register_logic';
import { RegisterResultLogic } from '#/pages/registration/register_result_page';
import { RenewCheckLogic } from '#/pages/renewal/renew_check_page';
import { RenewDomainLogic } from '#/pages/renewal/renew_domain_page';
import { RenewResultLogic } from '#/pages/renewal/renew_result_page';
import { RefreshDatesLogic } from '#/pages/selling/refresh_dates_page';
import { RefreshFactsLogic } from '#/pages/selling/refresh_facts_page';
import { ShopSignLogic } from '#/pages/shops/shop_sign_page';
import { DomainEntryLogic } from '#/pages/transfers/domain_entry_page';
import { TransferInLogic } from '#/pages/transfers/transfer_in_page';
import { TransferOutLogic } from '#/pages/transfers/transfer_out_page';
import { action, BatchRun, perItem, Tap } from '#/state';
import { currentAccount } from '#/storage';
import { OrderJournal } from '#/storage/order_journal';
import { itemsToRetry, outcomeText } from '#/ui';
import { flushTasks } from './desk';
import { openSignedInDevice, signIn } from './device';
import { openPage } from './open_page';

const release = ReleaseDraft.parse({ ym: 'a.com', qian: '10' });
const gold = GoldAccountOffer.parse({ qian: '1888' });
const backorder = { fenzu: '', remark: '', channelId: '1' };
const invoice = { qian: '500', dh: '', emaildz: '' };
const owner = { lx: 1, rzid: '1' };
const push = { fzid: '', ymlb: 'a.com\nb.com', puid: '7', sm: '', pushfs: '1', zffs: '0' };
const terms = { fzid: '', nian: '1', jk: '0' };

const asked: string[] = [];
let answer: boolean | undefined = false;
let solveCaptcha = async (): Promise<CaptchaProof | undefined> => ({ code: '1', sessionId: '1' });
let device: Awaited<ReturnType<typeof openSignedInDevice>>;
beforeAll(async () => {
  const ask = async (text: string) => {
    asked.push(text);
    return answer;
  };
  device = await openSignedInDevice({
    showConfirm: ask,
    showCaptcha: () => solveCaptcha(),
  });
});
afterAll(() => device.sandbox.stop());

const good = { body: '{"code":1,"msg":"ok"}' };

test.each([
  [
    'while a bid waits for its reply, a higher bid in the same auction is not sent yet',
    'p/chujia',
    () => bid('7', '100'),
    () => bid('7', '110'),
  ],
  [
    'while a transfer of money waits for its reply, a transfer of another amount to the same account is not sent yet',
    'user_zu/zhuanyi',
    () => moveMoneyToSubAccount('8', '100'),
    () => moveMoneyToSubAccount('8', '250'),
  ],
  [
    'while the push of a domain waits for its reply, a push of this domain to another account is not sent yet',
    'user_ym/push',
    () => pushDomains({ ...push, ymlb: 'p.com', qian: '' }),
    () => pushDomains({ ...push, ymlb: 'p.com', qian: '', puid: '9' }),
  ],
])(
  'two different requests for the same target are sent one after the other: %s',
  async (_, path, first, other) => {
    const { sandbox } = device;
    const before = sandbox.formsOf(path).length;
    const sent = () => sandbox.formsOf(path).length - before;
    answer = true;
    for (const [reply, questions] of [
      [good, ['上次操作已经成功。确定要重新提交吗？']],
      [{ refuse: '余额不足' }, []],
    ] as const) {
      asked.length = 0;
      const held = sandbox.holdReply(path, reply);
      const ended = Promise.allSettled([first(), other()]);
      await held.done;
      sandbox.injectFaults(path, good);
      held.release();
      expect((await ended)[1]).toMatchObject({ status: 'fulfilled' });
      expect(asked.map((text) => text.split('<br>')[0])).toEqual(questions);
    }
    expect(sent()).toBe(4);
  },
);

test('a call with the option `onlyCode1` treats a reply with the code 2 as a refusal', async () => {
  [asked.length, answer] = [0, false];
  const held = device.sandbox.holdReply(applyForInvoice.path, { body: '{"code":2,"msg":"金额有误"}' });
  const first = applyForInvoice({ ...invoice, qian: '5' }, owner, '');
  const other = applyForInvoice({ ...invoice, qian: '4' }, owner, '');
  await held.done;
  device.sandbox.injectFaults(applyForInvoice.path, good);
  held.release();
  expect([(await first).code, (await other).code, asked]).toEqual([-1, 1, []]);
});

test.each([
  [
    'if a bid got no reply and a second attempt was refused, the app asks the user before a third attempt',
    () => bid('8', '100'),
    'p/chujia',
    { refuse: '余额不足' },
  ],
  [
    'if a renewal got no reply and a second attempt was refused, the app asks the user before a third attempt',
    () => renewDomains(['lost.com'], terms),
    'user_ym/xufei_add',
    { body: '{"code":1,"msg":"","ok":[],"err":[{"ym":"lost.com","code":-1,"msg":"余额不足"}]}' },
  ],
])(
  'after a lost reply, a later refusal does not prove that the first request has failed: %s',
  async (_, send, path, refused) => {
    const { sandbox } = device;
    [asked.length, answer] = [0, true];
    sandbox.injectFaults(path, { loseReply: true }, refused, good);
    await expect(send()).rejects.toThrow(NoResponse);
    await send().catch(() => undefined);
    await send();
    expect(asked).toEqual(Array(2).fill(expect.stringContaining('可能已经成功')));
  },
);

test('the app asks only once whether to repeat a payment, even if the user must also confirm its price', async () => {
  const { sandbox } = device;
  [asked.length, answer] = [0, true];
  const asks = { body: '{"code":-1,"msg":"确认支付？","ty":"1"}' };
  sandbox.injectFaults(payOffer.path, { loseReply: true }, asks, asks, good);
  await expect(payOffer('31')).rejects.toThrow(NoResponse);
  await payOffer('31');
  expect(asked).toHaveLength(1);
  const afterSameTap = payOffer.with({ tap: new Tap() });
  await afterSameTap('31');
  expect(asked, 'a new tap asks again').toHaveLength(2);
  await afterSameTap('31', '1');
  expect(asked).toHaveLength(2);
});

test.each([
  [
    'if the reply to a registration was lost, the app asks only once whether to repeat the registration',
    'reg/p_reg',
    { code: -1, qr: '880', msg: '溢价域名' },
    () => registerAgain(),
  ],
  [
    'if an offer in a batch got no reply, the app asks only once whether to repeat it',
    'ykj/pl_addkj',
    { code: 1, err: [{ id: '71', ym: 'dear.com', code: -1, ty: '2', msg: '请确认' }] },
    () => offerAgain(),
  ],
])(
  'after a lost reply, the app asks only once whether to repeat an order, even if its price must also be confirmed: %s',
  async (_, path, asks, open) => {
    [asked.length, answer] = [0, true];
    const sent = () => device.sandbox.formsOf(path).length;
    const before = sent();
    device.sandbox.injectFaults(path, { loseReply: true }, { body: JSON.stringify(asks) }, good);
    await open().opened;
    stack.close(() => true);
    const { logic, opened } = open();
    await opened;
    expect([asked.length, sent() - before]).toEqual([1, 2]);
    await logic.run.retry(...(logic.run.outcomes as readonly never[]));
    expect([asked.length, sent() - before]).toEqual([1, 3]);
    stack.close(() => true);
  },
);
const registerAgain = () => openPage(RegisterResultLogic, { domains: ['dear.com'], couponKind: 0, fzid: '' });
const offerAgain = () =>
  openPage(BatchOfferResultLogic, { list: [{ id: '71', domain: 'dear.com', price: '100', remark: '' }] });

test('if the user agrees to repeat a bid, and the server refuses it, another bid that was tapped at the same time needs a confirmation too', async () => {
  class Bids {
    readonly closeSignal = new AbortController().signal;
    @action async bid(price: string): Promise<void> {
      await flushTasks(); // for example, while the current price loads
      await bid.with({ signal: this.closeSignal })('96', price);
    }
  }
  const page = new Bids();
  [asked.length, answer] = [0, true];
  device.sandbox.injectFaults(bid.path, { loseReply: true }, { refuse: '出价太低' }, good);
  await expect(page.bid('50')).rejects.toThrow(NoResponse);
  await Promise.all([page.bid('100'), page.bid('200')]);
  expect(asked).toHaveLength(2);
});

test.each([
  [
    'if the payment for the right to bid got no reply, the user can still bid without a confirmation',
    bid.path,
    () => enterAuction('95'),
    () => bid('95', '100'),
  ],
  [
    "after a lost reply, a listing's date can be updated again without a confirmation, because this update is free of charge",
    refreshListingDate.path,
    () => refreshForFree(),
    () => refreshForFree(),
  ],
  [
    'if the reply to switching automatic repayment on or off was lost, the user can switch it again without a confirmation',
    toggleAutoRepayment.path,
    () => toggleAutoRepayment('5'),
    () => toggleAutoRepayment('5'),
  ],
])(
  'after a lost reply, some requests can be sent without a confirmation: %s',
  async (_, path, first, second) => {
    [asked.length, answer] = [0, false];
    device.sandbox.injectFaults(path, { loseReply: true }, good);
    await expect(first()).rejects.toThrow(NoResponse);
    await second();
    expect(asked).toEqual([]);
  },
);
const refreshForFree = () =>
  refreshListingDate.with({ idempotencyKey: 'repeatable' })('free.com', { usePoints: false });

test("after another page has set a listing's publication date to today, the form for refreshing dates no longer contains this listing", async () => {
  const { domains: lines } = openPage(RefreshDatesLogic, ['free2.com', 'other.com']).logic;
  device.sandbox.injectFaults(refreshListingDate.path, good);
  await refreshListingDate.with({ idempotencyKey: 'repeatable' })('free2.com', { usePoints: false });
  expect(lines.text).toBe('other.com');
  stack.close(() => true);
});

test('a request that waits for the reply to an earlier request is not sent if another account signs in', async () => {
  const { sandbox } = device;
  const names = () => sandbox.formsOf('reg/p_reg').map(({ ym }) => ym);
  const held = sandbox.holdReply('reg/p_reg', { refuse: '余额不足' });
  const { opened } = openPage(RegisterResultLogic, {
    domains: ['mine1.com', 'mine2.com'],
    couponKind: 0,
    fzid: '',
  });
  await held.done;
  const waiting = expect(registerDomain('', 1, 'mine1.com')).rejects.toThrow('本次操作未提交');
  await signIn('trader_shop');
  held.release();
  await Promise.all([opened, waiting]);
  expect(names().filter((name) => name!.startsWith('mine'))).toEqual(['mine1.com']);
  await signIn();
  stack.close(() => true);
});

test('if a waiting item of a batch is ordered elsewhere, the batch does not send it, but says why; a retry needs a confirmation', async () => {
  const { sandbox } = device;
  [asked.length, answer] = [0, false];
  const path = 'user_ym/xufei_add';
  const names = Array.from({ length: 12 }, (_, i) => `year${i}.com`);
  const sent = () =>
    sandbox.formsOf(path).flatMap((form) => Object.values(form).filter((value) => value === 'year11.com'));
  const held = sandbox.holdReply(path, good);
  const list = names.map((ym) => ({ ym, yijia: '', qr: '' }));
  const { logic, opened } = openPage(RenewResultLogic, { list, terms });
  await held.done;
  const renewed = { body: '{"code":1,"ok":[{"code":1,"ym":"year11.com"}]}' };
  sandbox.injectFaults(path, renewed);
  await renewDomains(['year11.com'], terms);
  held.release();
  await opened;
  const last = () => logic.run.outcomes.at(-1)!;
  expect([sent().length, outcomeText(last())]).toEqual([1, '上次操作已经成功']);
  expect(logic.run.unfinished, '"批量重试" leaves this item out').not.toContain(last());
  await logic.run.retry(last());
  expect([sent().length, asked]).toEqual([1, ['上次操作已经成功。确定要重新提交吗？<br>year11.com']]);
  stack.close(() => true);
});

test('a retry in the results of a batch needs a confirmation if the item was ordered elsewhere since', async () => {
  const { sandbox } = device;
  [asked.length, answer] = [0, false];
  sandbox.injectFaults('reg/p_reg', { refuse: '余额不足' }, good);
  const { logic, opened } = openPage(RegisterResultLogic, {
    domains: ['since.com'],
    couponKind: 0,
    fzid: '',
  });
  await opened;
  await registerDomain('', 0, 'since.com');
  await logic.run.retry(...logic.run.outcomes);
  expect(asked).toEqual(['上次操作已经成功。确定要重新提交吗？<br>since.com']);
  stack.close(() => true);
});

test('a retry of a refused item needs a confirmation if the item was ordered elsewhere before the batch has ended', async () => {
  const { sandbox } = device;
  [asked.length, answer] = [0, false];
  sandbox.injectFaults('reg/p_reg', { refuse: '余额不足' });
  const held = sandbox.holdReply('reg/p_reg', good);
  const { logic, opened } = openPage(RegisterResultLogic, {
    domains: ['early.com', 'late.com'],
    couponKind: 0,
    fzid: '',
  });
  await held.done;
  sandbox.injectFaults('reg/p_reg', good);
  await registerDomain('', 0, 'early.com');
  held.release();
  await opened;
  await logic.run.retry(logic.run.outcomes[0]!);
  expect(asked).toEqual(['上次操作已经成功。确定要重新提交吗？<br>early.com']);
  stack.close(() => true);
});

const domainsOf = (count: number, name: string) => Array.from({ length: count }, (_, i) => `${name}${i}.com`);
const openRenewals = (names: readonly string[]) =>
  openPage(RenewResultLogic, { list: names.map((ym) => ({ ym, yijia: '', qr: '' })), terms });
/** A reply that renews these domains. */
const renewed = (...names: readonly string[]) => ({
  body: JSON.stringify({ code: 1, ok: names.map((ym) => ({ code: 1, ym })) }),
});

test.each<[string, () => unknown, object]>([
  ['closes the captcha', () => (solveCaptcha = async () => undefined), { refuse: '', code: -113 }],
  ['gets a refusal', () => undefined, { refuse: '余额不足' }],
])(
  'a consent to repeat an order counts for one tap only: the user agrees and then %s',
  async (_, before, reply) => {
    const usual = solveCaptcha;
    [asked.length, answer] = [0, true];
    before();
    device.sandbox.injectFaults(payOffer.path, { loseReply: true }, reply, good);
    const logic = new (class {
      readonly closeSignal = new AbortController().signal;
      @action async pay(): Promise<void> {
        await payOffer.with({ signal: this.closeSignal })('77');
      }
    })();
    for (let tap = 0; tap < 3; tap++) await logic.pay().catch(() => undefined);
    solveCaptcha = usual;
    expect(asked).toHaveLength(2);
    await logic.pay();
    expect(asked, 'the third tap has succeeded').toHaveLength(2);
  },
);

test('if the user agrees to repeat an order and to its new price, but the server then refuses, the next retry needs a confirmation', async () => {
  [asked.length, answer] = [0, true];
  const price = { body: '{"code":-1,"qr":"880","msg":"溢价域名"}' };
  const refused = { body: '{"code":-1,"msg":"余额不足"}' };
  device.sandbox.injectFaults('reg/p_reg', { loseReply: true }, price, refused, good);
  await expect(registerDomain('', 0, 'thrice.com')).rejects.toThrow(NoResponse);
  const { logic, opened } = openPage(RegisterResultLogic, {
    domains: ['thrice.com'],
    couponKind: 0,
    fzid: '',
  });
  await opened;
  const { run } = logic;
  await run.retry(...run.outcomes);
  expect([asked.length, run.outcomes.map(outcomeText)]).toEqual([1, ['结果未知：余额不足']]);
  expect(itemsToRetry(run), '"批量重试" leaves the domain out').toEqual([]);
  await run.retry(...run.outcomes);
  expect([asked.length, run.succeeded.length]).toEqual([2, 1]);
  stack.close(() => true);
});

test('if the user agrees to repeat 25 renewals and leaves after 10, the other 15 still need a confirmation', async () => {
  const names = domainsOf(25, 'left');
  const { path } = renewDomains;
  device.sandbox.injectFaults(path, ...Array(3).fill({ loseReply: true }));
  await openRenewals(names).opened;
  stack.close(() => true);

  [asked.length, answer] = [0, true];
  const held = device.sandbox.holdReply(path, renewed(...names.slice(0, 10)));
  const { opened } = openRenewals(names);
  await held.done;
  stack.close(() => true);
  held.release();
  await opened;
  const marks = names.map((name, i) => [name, i < 10] as const);
  expect(await renewDomains.findUnconfirmed(names), 'the first 10 are known to be done').toEqual(
    new Map(marks),
  );
  answer = false;
  await openRenewals(names.slice(10)).opened;
  expect(asked).toHaveLength(2);
  stack.close(() => true);
});

test('if 20 of 23 renewals get no reply, and the user sends all 23 again, one question is about all of them', async () => {
  const names = domainsOf(23, 'most');
  const { path } = renewDomains;
  device.sandbox.injectFaults(path, { loseReply: true }, { loseReply: true }, renewed(...names.slice(20)));
  const { logic, opened } = openRenewals(names);
  await opened;
  expect([logic.run.unknown.length, logic.run.succeeded.length]).toEqual([20, 3]);
  stack.close(() => true);
  [asked.length, answer] = [0, false];
  const before = device.sandbox.formsOf(path).length;
  await openRenewals(names).opened;
  expect(asked).toEqual([expect.stringMatching(/已经成功.*most20.com.*most22.com.*结果未知.*等20个域名/)]);
  expect(device.sandbox.formsOf(path)).toHaveLength(before);
  stack.close(() => true);
});

test('if 60 purchases are sent again while they are running, the app asks one question, and buys nothing twice', async () => {
  const { sandbox } = device;
  [asked.length, answer] = [0, false];
  const { path } = buyListing;
  const items = domainsOf(60, 'many').map((ym, i) => ({ id: String(6000 + i), ym, qian: '10' }));
  const buyAll = () =>
    new BatchRun({
      items,
      send: perItem(({ id, qian }, options) => buyListing.with(options)(id, qian)),
      concurrency: 25,
      idempotentCall: buyListing,
    });
  const before = sandbox.formsOf(path).length;
  const [first, second] = [buyAll(), buyAll()];
  const held = sandbox.holdReply(path, good);
  sandbox.injectFaults(path, ...Array(59).fill(good));
  const sending = first.send();
  await held.done;
  const again = second.send();
  held.release();
  await Promise.all([sending, again]);
  const bought = sandbox.formsOf(path).slice(before);
  expect([bought.length, new Set(bought.map(({ id }) => id)).size, asked.length]).toEqual([60, 60, 1]);
  // If both batches send the same purchase at the same moment, it is one request, and both get its reply.
  const succeeded = [...first.succeeded, ...second.succeeded].map(({ item }) => item.id);
  expect(new Set(succeeded).size).toBe(60);
});

test('if another account signs in while a payment waits for its captcha, the payment is not sent', async () => {
  const usual = solveCaptcha;
  solveCaptcha = async () => {
    await signIn('trader_shop');
    return usual();
  };
  device.sandbox.injectFaults(payOffer.path, { refuse: '', code: -113 });
  const before = device.sandbox.formsOf(payOffer.path).length;
  await expect(payOffer('78')).rejects.toThrow('本次操作未提交');
  solveCaptcha = usual;
  expect(device.sandbox.formsOf(payOffer.path)).toHaveLength(before + 1);
  await signIn();
});

test('if the reply to an order has an answer for each item, only the successful items count as ordered', async () => {
  [asked.length, answer] = [0, false];
  const renew = call('user_ym/xufei_add', {
    idempotencyKey: ['ym'],
    fields: (ym: string) => ({ ym }),
    reply: (json) => parseBatchAnswer(json),
  });
  const done: unknown[] = [];
  operationsDone.subscribe(({ targets }) => done.push(...targets));
  const rows = '{"code":1,"ok":[{"code":1,"ym":"good.com"}],"err":[{"code":-1,"ym":"bad.com"}]}';
  device.sandbox.injectFaults(renew.path, { body: rows });
  await renew('good.com,bad.com');
  expect(done).toEqual(['good.com']);
});

test('for all unconfirmed items of a batch, the app asks a single question', async () => {
  const { sandbox } = device;
  const path = 'reg/p_reg';
  const lost = ['l1.com', 'l2.com', 'l3.com'];
  sandbox.injectFaults(path, ...lost.map(() => ({ loseReply: true })));
  await Promise.allSettled(lost.map((name) => registerDomain('', 0, name)));
  const names = () => sandbox.formsOf(path).map(({ ym }) => ym);
  const before = names().length;

  const all = { domains: ['new.com', ...lost, 'other.com'], couponKind: 0, fzid: '' };
  [asked.length, answer] = [0, undefined];
  await openPage(RegisterResultLogic, all).opened;
  expect([asked.length, names().length], 'closing the question sends nothing').toEqual([1, before]);

  [asked.length, answer] = [0, false];
  sandbox.injectFaults(path, good, good);
  const { logic, opened } = openPage(RegisterResultLogic, all);
  await opened;
  expect(asked).toEqual(['上次操作的结果未知，可能已经成功。确定要重新提交吗？<br>l1.com、l2.com、l3.com']);
  expect(names().slice(before)).toEqual(['new.com', 'other.com']);
  expect(logic.run.unknown.map(({ item }) => item)).toEqual(lost);

  [asked.length, answer] = [0, true];
  sandbox.injectFaults(path, { status: 403 });
  await logic.run.retry(...logic.run.unknown);
  expect([asked.length, logic.run.succeeded.length], 'the retry has registered no domain').toEqual([1, 2]);
  sandbox.injectFaults(path, good, good, good);
  await logic.run.retry(...logic.run.outcomes);
  expect([asked.length, logic.run.succeeded.length], 'the results are still unknown').toEqual([2, 5]);
  stack.close(() => true);
});

test.each<[string, boolean | undefined, readonly object[], Readonly<Record<string, string>>]>([
  [
    'if the user declines to repeat a registration, the app shows the result of the first request as unknown',
    false,
    [],
    { 'lost.com': '结果未知' },
  ],
  [
    'if the user declines to repeat a registration, the other domains in the form are still registered',
    false,
    [good],
    { 'lost.com': '结果未知', 'b.com': 'ok' },
  ],
  [
    'if the user closes the question whether to repeat a registration, no domain is registered',
    undefined,
    [],
    { 'lost.com': '结果未知', 'c.com': '未提交' },
  ],
  [
    'if the server refuses a repeated registration, the app still shows the result of the first request as unknown',
    true,
    [{ body: '{"code":-1,"msg":"域名已被注册"}' }],
    { 'lost.com': '结果未知：域名已被注册' },
  ],
])(
  'after a lost reply, the app asks whether to repeat a registration: %s',
  async (_, own, replies, texts) => {
    answer = true;
    device.sandbox.injectFaults('reg/p_reg', { loseReply: true }, ...replies);
    await expect(registerDomain('', 0, 'lost.com')).rejects.toThrow(NoResponse);
    answer = own;
    const { logic, opened } = openPage(RegisterResultLogic, {
      domains: Object.keys(texts),
      couponKind: 0,
      fzid: '',
    });
    await opened;
    const { run } = logic;
    expect(Object.fromEntries(run.outcomes.map((each) => [each.item, outcomeText(each)]))).toEqual(texts);
    expect([run.unknown.length, run.isUnsent]).toEqual([1, replies.length === 0]);
    stack.close(() => true);
  },
);

test('if the reply to a registration is lost after the user has solved a captcha, registering the domain again needs a confirmation', async () => {
  const { sandbox } = device;
  const path = 'reg/p_reg';
  const accepted = { body: '{"code":1,"msg":"ok"}' };
  sandbox.injectFaults(path, { refuse: '', code: -401 }, accepted, { loseReply: true });
  const { logic, opened } = openPage(RegisterResultLogic, {
    domains: ['captcha.com'],
    couponKind: 0,
    fzid: '',
  });
  await opened;
  expect(logic.run.unknown).toHaveLength(1);
  [asked.length, answer] = [0, false];
  await expect(registerDomain('', 0, 'captcha.com')).rejects.toThrow(Cancelled);
  expect(asked).toEqual(['上次操作的结果未知，可能已经成功。确定要重新提交吗？<br>captcha.com']);
  stack.close(() => true);
});

test('a second renewal of a domain needs no confirmation if the server has refused the first renewal', async () => {
  const { sandbox } = device;
  [asked.length, answer] = [0, false];
  const rows = { ok: [{ code: 1, ym: 'yes.com' }], err: [{ code: -1, ym: 'no.com', msg: '余额不足' }] };
  const held = sandbox.holdReply('user_ym/xufei_add', { body: JSON.stringify({ code: 1, ...rows }) });
  const first = renewDomains(['yes.com', 'no.com', 'left.com'], terms);
  const later = { ...terms, nian: '3' };
  const others = ['yes.com', 'no.com', 'left.com'].map((name) => renewDomains([name], later));
  await held.done;
  sandbox.injectFaults('user_ym/xufei_add', { body: '{"code":1,"ok":[{"code":1,"ym":"no.com"}]}' });
  held.release();
  await first;
  expect((await Promise.allSettled(others)).map(({ status }) => status)).toEqual([
    'rejected',
    'fulfilled',
    'rejected',
  ]);
  expect(asked).toEqual([
    '上次操作已经成功。确定要重新提交吗？<br>yes.com',
    '上次操作的结果未知，可能已经成功。确定要重新提交吗？<br>left.com',
  ]);

  sandbox.injectFaults('user_ym/xufei_add', { body: '{"code":1,"ok":[{"code":1,"ym":"yes.com"}]}' });
  await renewDomains(['yes.com'], later);
  expect(asked, 'the result of yes.com is known').toHaveLength(2);
});

test('if the page closes while a second bid waits for the reply to the first bid, the second bid is not sent', async () => {
  const { sandbox } = device;
  const bids = () => sandbox.formsOf('p/chujia').length;
  const before = bids();
  const page = new AbortController();
  const held = sandbox.holdReply('p/chujia', { refuse: '余额不足' });
  const both = [bid('90', '8000'), bid.with({ signal: page.signal })('90', '9000')];
  const ended = Promise.allSettled(both);
  await held.done;
  page.abort();
  held.release();
  expect((await ended)[1]).toMatchObject({ reason: { message: expect.stringContaining('本次操作未提交') } });
  expect(bids() - before).toBe(1);
});

test('if the page closes while its renewal waits for an earlier one, the app asks nothing, and says that nothing was sent', async () => {
  const [told, over] = [[] as BatchProgress[], new AbortController()];
  batchEndedInBackground.subscribe((progress) => told.push(progress), over.signal);
  [asked.length, answer] = [0, true];
  const held = device.sandbox.holdReply(renewDomains.path, renewed('slow.com'));
  const first = renewDomains(['slow.com'], terms);
  await held.done;
  const { opened } = openRenewals(['slow.com', 'other.com']);
  await flushTasks();
  stack.close(() => true);
  held.release();
  await Promise.all([first, opened]);
  over.abort();
  expect([asked, told]).toMatchObject([[], [{ done: [], unsent: [{ ym: 'other.com' }] }]]);
});

test('if the page closes while the app asks whether to repeat its order, the app says that nothing was sent', async () => {
  const page = new AbortController();
  device.sandbox.injectFaults(payOffer.path, { loseReply: true });
  await expect(payOffer('79')).rejects.toThrow(NoResponse);
  vi.spyOn(device.screen, 'showConfirm').mockImplementationOnce(async () => {
    page.abort();
    return undefined;
  });
  await expect(payOffer.with({ signal: page.signal })('79')).rejects.toThrow('本次操作未提交');
});

test('while a batch is running, repeating a successful item of this batch needs a confirmation', async () => {
  const { sandbox } = device;
  [asked.length, answer] = [0, false];
  const path = 'user_ym/xufei_add';
  const renewed = (...names: readonly string[]) => ({
    body: JSON.stringify({ code: 1, ok: names.map((ym) => ({ code: 1, ym })) }),
  });
  const names = Array.from({ length: 12 }, (_, i) => `run${i}.com`);
  const first = sandbox.holdReply(path, renewed(...names.slice(0, 10)));
  const list = names.map((ym) => ({ ym, yijia: '', qr: '' }));
  const { opened } = openPage(RenewResultLogic, { list, terms });
  await first.done;
  const held = sandbox.holdReply(path, renewed(...names.slice(10)));
  first.release();
  await held.done;
  await expect(renewDomains(['run0.com'], terms)).rejects.toThrow(Cancelled);
  expect(asked).toEqual(['上次操作已经成功。确定要重新提交吗？<br>run0.com']);
  const stored = new OrderJournal();
  await stored.read();
  expect(stored.all.size, 'the next run asks about these if the app is killed now').toBeGreaterThanOrEqual(
    12,
  );

  const resultOf = async (ym: string) => {
    const second = openPage(RenewResultLogic, { list: [{ ym, yijia: '', qr: '' }], terms });
    await second.opened;
    return outcomeText(second.logic.run.outcomes[0]!);
  };
  expect(await resultOf('run0.com')).toBe('上次操作已经成功');
  answer = true;
  sandbox.injectFaults(path, { refuse: '余额不足' }, { loseReply: true });
  expect(await resultOf('run0.com'), 'the first renewal is known to have succeeded').toBe('余额不足');
  await expect(renewDomains(['run1.com'], terms)).rejects.toThrow(NoResponse);

  held.release();
  await opened;
  [asked.length, answer] = [0, false];
  sandbox.injectFaults(path, renewed('run0.com'));
  await renewDomains(['run0.com'], terms);
  expect(asked).toEqual([]);
  await expect(renewDomains(['run1.com'], terms), 'its repetition has no reply').rejects.toThrow(Cancelled);
  stack.close(() => true);
});

test('if the user refuses several offers for one domain, each refusal succeeds, even if the replies contain only the domain', async () => {
  const yes = { body: '{"code":1,"msg":"ok","ym":"a.com"}' };
  device.sandbox.injectFaults('user_ym/kjzt', yes, yes, yes);
  const list = ['801', '802', '803'].map((id) => Offer.parse({ id, ym: 'a.com' }));
  const { logic, opened } = openPage(AnswerOffersResultLogic, { list, isAgree: false });
  await opened;
  expect(logic.run.succeeded.map(({ item }) => item.id)).toEqual(['801', '802', '803']);
  stack.close(() => true);
});

test('if a batch orders the same domain through two channels, the app sends both backorders without asking the user', async () => {
  [asked.length, answer] = [0, false];
  const { path } = placeBackorder;
  const placed = { body: '{"code":1,"ok":[{"code":1,"ym":"two.com"}]}' };
  device.sandbox.injectFaults(path, placed, placed);
  const run = new BatchRun({
    items: ['1', '3'].map((channelId) => ({ domain: 'two.com', channelId })),
    send: perItem(({ domain, channelId }, options) =>
      placeBackorder.with(options)([domain], { ...backorder, channelId }),
    ),
    idempotentCall: placeBackorder,
  });
  await run.send();
  expect([run.succeeded.length, asked]).toEqual([2, []]);
});

test('if two requests contain the same domain, the question before the second request names only this domain', async () => {
  const { sandbox } = device;
  [asked.length, answer] = [0, false];
  const held = sandbox.holdReply('user_ym/xufei_add', good);
  const first = renewDomains(['x.com', 'y.com'], terms);
  const second = renewDomains(['y.com', 'z.com'], terms);
  const refused = expect(second).rejects.toThrow(Cancelled);
  await held.done;
  held.release();
  await Promise.all([first, refused]);
  expect(asked).toEqual(['上次操作的结果未知，可能已经成功。确定要重新提交吗？<br>y.com']);
  await expect(renewDomains(['y.com'], terms)).rejects.toThrow(Cancelled);
  expect(asked).toHaveLength(2);
});

test('a running request of one account does not block the same request of another account', async () => {
  const { sandbox } = device;
  const path = 'user_ym/xufei_add';
  const renewed = { body: '{"code":1,"ok":[{"code":1,"ym":"own.com"}]}' };
  const held = sandbox.holdReply(path, renewed);
  const first = renewDomains(['own.com'], terms);
  await held.done;
  const uid = await currentAccount.uid();
  await currentAccount.update('2');
  accountChanged.publish();
  sandbox.injectFaults(path, renewed);
  await renewDomains(['own.com'], terms);
  const { logic: form } = openPage(RenewDomainLogic, ['own.com']);
  held.release();
  await first;
  expect(form.domains.text, 'an order of the previous account does not clear the form').toBe('own.com');
  stack.close(() => true);
  await currentAccount.update(uid);
  expect(sandbox.formsOf(path).filter((sent) => Object.values(sent).includes('own.com'))).toHaveLength(2);
});

const domains = ['a.com', 'b.com'];

/**
 * Forms for several domains. Each row contains a function that opens the form, the path of the API call, and a function
 * that sends the same request from outside the form.
 */
const FORMS: readonly (readonly [
  () => { readonly domains: { readonly text: string }; readonly consent?: { isGiven: boolean } },
  string,
  () => Promise<unknown>,
])[] = [
  [
    () => openPage(BatchRegisterLogic, { domains, isCartEnter: true }).logic,
    'reg/p_reg',
    () => registerDomain('', 0, 'a.com'),
  ],
  [() => openPage(RenewDomainLogic, domains).logic, 'user_ym/xufei_add', () => renewDomains(domains, terms)],
  [
    () => openPage(ChangeInterfaceLogic, domains).logic,
    'user_ym/zhuanjk_add',
    () => moveToInterface(domains, '', '1'),
  ],
  [
    () => openPage(BackorderDomainsLogic, domains).logic,
    'qiang/add',
    () => placeBackorder(domains, backorder),
  ],
  [
    () => typed(openPage(BackorderLinesLogic, undefined).logic),
    'qiang/add',
    () => placeBackorder(domains, backorder),
  ],
  [
    () => openPage(RegistrantChangeLogic, domains).logic,
    'user_ym/mb_gh',
    () => changeRegistrants(domains, '', '1'),
  ],
  [
    () => openPage(DomainExchangeLogic, domains).logic,
    'user_ym/jiaohuan',
    () => offerExchange('a.com', '', '', '7'),
  ],
  [
    () => openPage(DomainPushLogic, { ym: 'a.com,b.com', id: '' }).logic,
    'user_ym/push',
    () => pushDomains({ ...push, ymlb: 'a.com', qian: '5' }),
  ],
  [() => openPage(RefreshFactsLogic, domains).logic, 'user_ym/ykj_hjfgx', () => refreshListingFacts('a.com')],
  [
    () => openPage(RefreshDatesLogic, domains).logic,
    'user_ym/ykj_hjfgxsj',
    () => refreshListingDate('a.com', { usePoints: true }),
  ],
  [
    () => openPage(ReleaseDomainsLogic, { domains }).logic,
    'user_pm/pm_add',
    () => publishReleases([release, { ...release, ym: 'b.com' }]),
  ],
  [
    () => openPage(TransferOutLogic, { index: 0, domains }).logic,
    'user_ym/zhuanchu_add',
    () => sendTransfersOut(domains, '1', [], ''),
  ],
  [
    () => openPage(DomainEntryLogic, domains).logic,
    'user_rk/add',
    () => submitDomainEntry(['a.com'], '', ''),
  ],
  [
    () => openPage(BuyDomainsLogic, { list: domains, key: '' }).logic,
    'ykj/buy',
    () => buyListing('5', '100'),
  ],
];

const typed = <Logic extends { readonly domains: { text: string } }>(logic: Logic): Logic => {
  logic.domains.text = domains.join('\n');
  return logic;
};

test.each(FORMS)(
  'form %# of `FORMS`: a domain that another page has processed is removed from the form',
  async (open, path, send) => {
    const form = open();
    if (form.consent) form.consent.isGiven = true;
    expect(form.domains.text).toBe('a.com\nb.com');
    const ok = [{ code: 1, ym: 'A.com' }];
    const err = [{ code: -1, ym: 'b.com' }];
    answer = true;
    device.sandbox.injectFaults(path, { body: JSON.stringify({ code: 1, msg: 'ok', ym: 'a.com', ok, err }) });
    await send();
    expect([form.domains.text, form.consent?.isGiven ?? false]).toEqual(['b.com', false]);
    stack.close(() => true);
  },
);

test('if another page has completed an operation, the form for this operation is cleared', async () => {
  const { sandbox } = device;
  answer = true;
  const credit = openPage(BorrowCreditLogic, undefined).logic;
  const invoices = openPage(ApplyInvoiceLogic, '').logic;
  const transfer = openPage(TransferInLogic, { domains: ['a.com|code'] }).logic;
  [credit.amount, credit.reason, credit.consent.isGiven] = ['1000', '周转', true];
  invoices.money = '500';
  for (const path of ['user_main/p_xinyong', 'user_main/p_fapiao']) sandbox.injectFaults(path, good);
  sandbox.injectFaults('user_ym/zhuanru_add', { body: '{"code":1,"ok":[{"code":1,"ym":"a.com"}]}' });
  await borrow('1000', '周转', true);
  await applyForInvoice({ ...invoice, qian: '500' }, owner, '');
  await sendTransfersIn(['a.com|code'], '', ['']);
  expect([credit.amount, credit.reason, credit.consent.isGiven]).toEqual(['', '', false]);
  expect([invoices.money, transfer.domain, transfer.code]).toEqual(['', '', '']);
  stack.close(() => true);
});

test('on the page that checks domains before a renewal, "select all" skips domains whose last renewal got no reply', async () => {
  device.sandbox.world.add({ name: 'lost.com' });
  device.sandbox.world.add({ name: 'kept.com' });
  device.sandbox.injectFaults('user_ym/xufei_add', { loseRequest: true });
  await expect(renewDomains(['lost.com'], terms)).rejects.toThrow(NoResponse);
  const { logic, opened } = openPage(RenewCheckLogic, {
    isOut: false,
    nian: 1,
    domains: ['lost.com', 'kept.com'],
  });
  await opened;
  const { list } = logic.checks;
  const selected = () => logic.checks.selected.map(({ item }) => item);
  list.selection.toggleAll();
  expect([selected(), list.selection.isAllSelected]).toEqual([['kept.com'], true]);
  list.selection.toggle(list.rows[0]!);
  expect(selected()).toEqual(['lost.com', 'kept.com']);
  list.selection.toggleAll();
  expect(selected()).toEqual([]);
  stack.close(() => true);
});

test('on the page that checks domains before a renewal, a domain whose running renewal succeeds is marked as renewed, and no longer as unknown', async () => {
  device.sandbox.world.add({ name: 'runs.com' });
  const held = device.sandbox.holdReply('user_ym/xufei_add', {
    body: '{"code":1,"ok":[{"code":1,"ym":"runs.com"}]}',
  });
  const renewal = renewDomains(['runs.com'], terms);
  await held.done;
  const { logic, opened } = openPage(RenewCheckLogic, { isOut: false, nian: 1, domains: ['runs.com'] });
  await opened;
  const notes = () => [logic.checks.isDone(line!), logic.checks.isUnconfirmed(line!)];
  const [line] = logic.checks.list.rows;
  expect(notes()).toEqual([false, true]);
  held.release();
  await renewal;
  expect(notes()).toEqual([true, false]);
  stack.close(() => true);
});

test.each<[string, () => { readonly consent: { isGiven: boolean } }, string, () => Promise<unknown>]>([
  [
    'after a payment for a gold account, the app clears the consent checkbox in the order form',
    () => openPage(UpgradeGoldAccountLogic, '').logic,
    upgradeGoldAccount.path,
    () => upgradeGoldAccount(gold, { ktdl: '1', lx: '' }),
  ],
  [
    'after a payment for the right to add a markup to prices, the app clears the consent checkbox in the order form',
    () => openPage(FixedPriceMarkupOpenLogic, undefined).logic,
    openMarkupService.path,
    () => openMarkupService({ lx: '1' }),
  ],
  [
    'after a payment for a membership, the app clears the consent checkbox in the order form',
    () => openPage(UpgradeMembershipLogic, undefined).logic,
    buyMembership.path,
    () => buyMembership({ termId: '1' }),
  ],
  [
    'after a payment for a shop, the app clears the consent checkbox in the order form',
    () => openPage(ShopSignLogic, undefined).logic,
    signShopContract.path,
    () => signShopContract({ qylx: '1', yqm: '', isUpgrade: false }),
  ],
  [
    'after a payment for the upgrade to "big client", the app clears the consent checkbox in the order form',
    () => openPage(BigClientUpgradeLogic, undefined).logic,
    upgradeToBigClient.path,
    () => upgradeToBigClient({ qian1: '1', yqm: '' }),
  ],
])('each payment needs a new consent: %s', async (_, open, path, send) => {
  answer = true;
  const { consent } = open();
  consent.isGiven = true;
  device.sandbox.injectFaults(path, good);
  await send();
  expect(consent.isGiven).toBe(false);
  stack.close(() => true);
});

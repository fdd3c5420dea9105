import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { Entrustment } from '#/api/broker';
import type { Call } from '#/api/call';
import { DnsTemplateRecord } from '#/api/dns/templates';
import { Offer } from '#/api/offers';
import { isDomainName } from '#/base/formats';
import { sleep } from '#/base/sleep';
import { operationsDone } from '#/base/topics';
import { type Route, stack } from '#/navigation';
import type { Entry } from '#/navigation/stack';
import * as client from '#/network/client';
import { type ApiRequest, isOrder } from '#/network/request';
import type { ReleaseResultLogic } from '#/pages/auction_releases/release_result_page';
import type { DomainBrokerLogic } from '#/pages/broker/domain_broker_page';
import type { Entrustments } from '#/pages/broker/entrustments';
import type { CertificationAddLogic } from '#/pages/certification/certification_add_logic';
import type { CertificationOwnerUpdateLogic } from '#/pages/certification/certification_owner_update_page';
import type { DnsRecordEditLogic } from '#/pages/dns/dns_record_edit_page';
import type { DnsTemplateEditLogic } from '#/pages/dns/dns_template_edit_page';
import type { DomainDetailLogic } from '#/pages/domain/domain_detail_logic';
import * as registrantChange from '#/pages/domain/registrant_change';
import type { TicketAddLogic } from '#/pages/help/ticket_add_logic';
import type { ApplyInvoiceLogic } from '#/pages/invoices/apply_invoice_logic';
import type { InvoiceEntrustmentAddLogic } from '#/pages/invoices/invoice_entrustment_add_page';
import type { BatchOfferLogic } from '#/pages/offers/batch_offer_page';
import type { SalePageEditLogic } from '#/pages/promotion/sale_page_edit_page';
import type { DomainPushReceivedLogic } from '#/pages/push/received_pushes';
import type { RegistrantTemplateAddLogic } from '#/pages/registrants/registrant_template_add_logic';
import type { DomainEntryLogic } from '#/pages/transfers/domain_entry_page';
import { user } from '#/services/user';
import type { BatchRun, Checks, PagedList } from '#/state';
import { Loadable } from '#/state/loadable';
import { Consent } from '#/ui';
import { readSettings, withSandboxServers } from '../host/settings';
import { endpoints } from '../sandbox/endpoints';
import { releasesOf } from '../sandbox/endpoints/auction_releases';
import type { Fault } from '../sandbox/faults';
import type { Form } from '../sandbox/reply';
import { Sandbox } from '../sandbox/sandbox';
import { DAY } from '../sandbox/world';
import { callNames, ORDERS } from './call_names';
import { flushTasks, newFolder } from './desk';
import { openDevice, signIn } from './device';
import { mockDialogs } from './mock_dialogs';

// Each test sends an order from its page and also does something else, such as reloading the page. The table says how
// often the server gets the order, and how often the user is asked whether to send it again.

// --- The pages ---

type Logic = object;
/** The name of a method, or a function that gets the logic of the page. */
type Tap = string | ((logic: never) => unknown);

interface OrderPage {
  /** The brand of the app. By default "korvan". */
  readonly brand?: string;
  /** The name of the page, with the arguments in its address. */
  readonly page: string;
  /** The arguments of a page that has no address. */
  readonly args?: unknown;
  /** The values that the user types into the form. The test itself ticks the boxes with the terms. */
  readonly type?: object | ((logic: never) => unknown);
  /**
   * The taps that send the order. The first tap is on this page, and each later tap is on the page that the previous
   * tap has opened. By default, a single tap on "submit".
   */
  readonly taps?: readonly Tap[];
  /** How many validation requests with the same path are sent before the order. */
  readonly checks?: number;
  /** The user's answers to the questions of the pages. By default "yes". */
  readonly answers?: readonly unknown[];
}

const NAME = 'order.com';
const YES = Array<boolean>(9).fill(true);
const PICTURES = Array<string>(9).fill('album');
const SHOP = '100517';

/** Waits until the server has validated all lines, and submits the accepted lines. */
const submitChecks = async (logic: {
  readonly checks: Checks<never>;
  readonly submit: (selected: unknown) => unknown;
}) => {
  while (logic.checks.pendingCount > 0) await sleep(1);
  logic.checks.list.selection.add(logic.checks.list.rows);
  return logic.submit(logic.checks.selected);
};
const submitTable = async (logic: {
  readonly table: { readonly list: PagedList<{ readonly place: string }> };
  readonly submit: (selected: unknown) => unknown;
}) => logic.submit(logic.table.list.selection.selected);

const deal = Entrustment.parse({ id: '1', ym: NAME, mjqian: '500', bjqian: '500' });
const offer = Offer.parse({ id: '61', ym: NAME, qian: '100', wtqian: '100', wtqian2: '200' });
const ofBroker = (tab: number, tap: 'pay' | 'break' | 'sell') => (logic: DomainBrokerLogic) => {
  logic.tabs.choose(tab);
  return (logic.tabs.logic.content as Entrustments)[tap](deal);
};
const invoice = (logic: ApplyInvoiceLogic) => {
  logic.money = '500';
  logic.form.change({ emaildz: 'a@b.cn', dh: '13800000168', gssbh: '91' });
};
const row = { id: '1', ym: NAME, did: '7', qian: '100' };

const PAGES: Readonly<Record<string, OrderPage>> = {
  addCertification: {
    page: 'certificationAdd',
    type: async (logic: CertificationAddLogic) => {
      mockDialogs(...PICTURES);
      await logic.front.add();
      await logic.back.add();
      Object.assign(logic, { sjhm: '13800000168', code: '123456' });
    },
  },
  addDnsRecord: {
    page: 'dnsRecordEdit',
    args: { ym: NAME, isEdit: false },
    type: ({ record }: DnsRecordEditLogic) => (record.value = '1.2.3.4'),
  },
  addDnsTemplate: {
    page: 'dnsTemplateEdit',
    type: ({ template }: DnsTemplateEditLogic) =>
      template.change({
        jl: [DnsTemplateRecord.parse({ zjt: 'www', lx: 'A', jlz: '1.2.3.4', xl: '默认' })],
      }),
    taps: ['save'],
    answers: ['邮箱'],
  },
  addInvoiceEntrustment: {
    page: 'invoiceEntrustmentAdd',
    type: async (logic: InvoiceEntrustmentAddLogic) => {
      mockDialogs(...PICTURES);
      await logic.letter.add();
      await logic.licence.add();
      Object.assign(logic, {
        gsmc: '沙盒',
        gshm: '91',
        yinhang: '行',
        yinhangzh: '62',
        gsdizhi: '路',
        gsdh: '021',
      });
    },
  },
  addRegistrantTemplate: {
    page: 'registrantTemplateAdd',
    type: (logic: RegistrantTemplateAddLogic) => {
      Object.assign(logic, { gr: { id: '1' }, home: { province: { province: '北京' } } });
      Object.assign(logic, { mbmc: '沙盒公司', dizhi: '路', dianhua2: '010', dianhua3: '123', re_yzm: 'a' });
    },
  },
  addSalePage: {
    page: 'salePageEdit',
    answers: [false],
    type: ({ template }: SalePageEditLogic) => template.change({ mc: '简洁', nr: '{domain}' }),
  },
  addTicket: {
    page: `ticketAdd?data={"title":"域名问题","content":"${NAME}"}`,
    type: ({ draft }: TicketAddLogic) => Object.assign(draft, { title: '解析', description: '无法解析' }),
  },
  addTemplateCopy: {
    page: 'registrantTemplateDetail?data=1',
    taps: [
      (logic: { change: (...args: unknown[]) => unknown }) =>
        logic.change({ zcs: 'other', zt: 1003 }, { text: '', question: ['确定要添加吗？'], adds: true }),
    ],
  },
  agreeAsSeller: { page: 'domainBroker', taps: [ofBroker(2, 'sell')] },
  answerExchange: { page: 'domainExchangeDetail?data=9000' },
  answerOffer: { checks: 1, page: 'offersReceived', taps: [tap('agree', offer)], answers: ['我同意出售'] },
  answerTicket: { page: 'ticketAddComment?data=1', type: { text: '请看一下' } },
  applyForEntrustedInvoice: { page: 'applyInvoice?data=1', type: invoice },
  applyForInvoice: { page: 'applyInvoice', type: invoice },
  applyForSorviInvoice: { brand: 'sorvi', page: 'applyInvoice', type: invoice },
  bid: { page: 'auctionDetail?data=auction.com', taps: ['bid'] },
  borrow: { page: 'borrowCredit', type: { amount: '1000', reason: '周转' } },
  buyListing: {
    page: 'buyDomains?data={"list":["sale.example"],"key":"ym","mode":""}',
    taps: ['submit', 'buy'],
  },
  buyMembership: { page: 'upgradeMembership', taps: ['buy'] },
  buyRecommendedPlace: { page: 'recommendedPlaces', type: { domain: NAME } },
  changeOwner: {
    page: 'certificationOwnerUpdate',
    type: (logic: CertificationOwnerUpdateLogic) =>
      Object.assign(logic, { owner: logic.info.value!.data[1], reason: '转让' }),
  },
  changeRegistrant: {
    page: `domainDetail?data={"ym":"${NAME}"}`,
    taps: [
      (logic: DomainDetailLogic) => {
        const ask: typeof registrantChange.askRegistrantChange = async ({ transfer, templates }) => {
          await transfer(templates[0]!);
          return true;
        };
        vi.spyOn(registrantChange, 'askRegistrantChange').mockImplementation(ask);
        return logic.changeTemplate();
      },
    ],
  },
  changeRegistrants: { page: `registrantChange?data=${NAME}` },
  changeTransferOut: { page: 'transferOutList', taps: [tap('operate', row, 'cancel')] },
  confirmDelivery: { page: 'releases?type=ended', taps: [tap('confirmDelivery', row)] },
  confirmHandover: { page: 'domainEntryList', taps: [tap('confirmPush', row)] },
  endShop: { page: 'shopSetting', taps: ['closeShop'], answers: ['不再出售'] },
  enterAuction: {
    page: 'batchLateBid',
    args: { list: [{ ...row, cr_qian: '10' }], unuse_count: 0 },
    answers: ['我确认闯入竞价'],
  },
  entrustPurchase: {
    page: `entrustBuy?data=${NAME}`,
    type: ({ form }: { form: object }) =>
      Object.assign(form, { bjqian: '500', xm: '沙', sj: '13800000168', qq: '168' }),
    taps: [({ form }: { form: { submit: () => unknown } }) => form.submit()],
  },
  giveCoupon: { page: 'giveCoupon', type: { uid: SHOP, what: 'c20', code: 'abcd' } },
  giveMembership: { page: 'giveMembership', type: { uid: SHOP, what: '1', code: 'abcd' } },
  makeOffer: {
    page: 'offerForListing',
    args: { id: '61', domain: NAME, price: '1000', kjbl: '70', kjdjbl: '0.1' },
    type: { amount: '800' },
  },
  makeOffers: {
    page: 'buyDomains?data={"list":["sale.example"],"key":"ym","mode":"bargain"}',
    taps: [
      'submit',
      (logic: BatchOfferLogic) => {
        const { listings } = logic;
        for (const { id, qianlb } of listings.rows) if (qianlb !== '99') listings.patch(id, { qianlb: '99' });
        return logic.submit(listings.rows);
      },
    ],
  },
  moveToInterface: { page: `changeInterface?data=${NAME}`, type: { jk: '1' } },
  moveToSubAccount: { page: 'subAccount', taps: [tap('transfer', { uid: SHOP }, '余额')], answers: ['100'] },
  offerExchange: { page: `domainExchange?data=${NAME}`, type: { receiver: SHOP, email: 'a@b.cn' } },
  openMarkupService: { page: 'fixedPriceMarkupOpen', taps: ['submitUpgrade'] },
  payAsBuyer: { page: 'domainBroker', taps: [ofBroker(1, 'pay')] },
  payFee: { page: 'releases?type=ended', taps: [tap('payFee', { ym: 'owing.com' })] },
  payFeeAndPublish: {
    page: 'releaseDomains?domains=owing.com|100',
    taps: [
      'next',
      submitTable,
      async (logic: ReleaseResultLogic) => {
        while (logic.args.isRunning) await sleep(1);
        return logic.showAuctionFee(logic.args.outcomes[0]!);
      },
    ],
  },
  payForDomain: { page: 'domainDetail?data={"ym":"unpaid.com"}', taps: [tap('act', 'pay')] },
  payOffer: { page: 'offersMade', taps: [tap('pay', offer)] },
  placeBackorder: { page: `backorderDomains?data=${NAME}` },
  publishReleases: { page: `releaseDomains?domains=${NAME}|100`, taps: ['next', submitTable] },
  pushCoupons: {
    page: 'couponList',
    taps: [tap('transfer', [{ yhq: '1', id: '1' }])],
    answers: [true, false],
  },
  pushDomains: { page: `domainPush?data={"ym":"${NAME}","id":""}`, type: { receiver: SHOP, way: '0' } },
  receivePushes: {
    page: 'domainPushReceived',
    taps: [
      async (logic: DomainPushReceivedLogic) =>
        logic.accept(logic.pushes.rows.find(({ ymlb }) => ymlb.includes('gift4.com'))!),
    ],
    answers: ['清空(推荐)', ...YES],
  },
  refreshListingDate: {
    page: `refreshDates?data=${NAME}`,
    type: { usesPoints: true },
    taps: ['next', 'submit'],
  },
  refreshListingFacts: { page: `refreshFacts?data=${NAME}`, taps: ['next', 'submit'] },
  registerDomain: { page: 'batchRegister?data={"domains":["new-order.com"],"isCartEnter":true}' },
  renewDomains: { page: `renewDomain?data=${NAME}`, taps: ['submit', submitChecks] },
  repayLoan: { page: 'loanList', taps: [tap('giveBack', row)] },
  requestRefund: { page: 'fundsHistory', taps: [tap('applyRefund', row)] },
  retryRegistration: { page: `domainDetail?data={"ym":"${NAME}"}`, taps: [tap('act', 'retry')] },
  returnNewDomain: { checks: 1, page: `newDomainDelete?data=${NAME}`, taps: [submitChecks] },
  saveDnsTemplateRecords: { page: 'dnsTemplateEdit?data={"id":"1","name":"邮箱"}', taps: ['save'] },
  saveNameServerSet: { page: 'nameServerSetEdit', type: { servers: ['ns1.a.com', 'ns2.a.com'] } },
  sendTransfersIn: {
    page: 'transferIn?data={"domains":["in1.com|secret1"]}',
    taps: ['submit', submitChecks],
  },
  sendTransfersOut: {
    page: `transferOut?data={"index":1,"domains":["${NAME}"]}`,
    type: { reasons: ['不想要了'] },
    taps: ['submit', submitChecks],
  },
  settleOrders: {
    page: 'settlementCenter',
    type: { chosen: { orderIds: ['1', '2'], amountText: '' } },
    answers: ['我确认结算到余额'],
  },
  signShopContract: { page: 'shopSign', type: { yqm: '2139' } },
  submitDomainEntry: {
    page: 'domainEntry?data=entry.com',
    type: async (logic: DomainEntryLogic) => {
      await logic.choose(logic.registrars.value![2]!.value);
      logic.account = 'me';
    },
    taps: ['submit', submitChecks],
  },
  upgradeGoldAccount: { page: 'upgradeGoldAccount', taps: ['buy'] },
  upgradeToBigClient: { page: 'bigClientUpgrade', type: { yqm: 'kv100' } },
  withdrawAsBuyer: { page: 'domainBroker', taps: [ofBroker(1, 'break')], answers: ['资金不足'] },
};

function tap(name: string, ...args: readonly unknown[]) {
  return (logic: Readonly<Record<string, (...args: unknown[]) => unknown>>) => logic[name]!(...args);
}

// --- The device and the server ---

const api = import.meta.glob<Record<string, unknown>>(['../src/api/**/*.ts', '!**/*.test.ts'], {
  eager: true,
});
const calls = Object.assign({}, ...Object.values(api)) as Readonly<Record<string, Call<never, unknown>>>;
const tables = import.meta.glob<Record<string, Route<unknown>>>('../src/pages/*/routes.ts', { eager: true });
const pages = Object.assign({}, ...Object.values(tables)) as Readonly<Record<string, Route<unknown>>>;

const deployment = readSettings('korvan');
let sandbox: Sandbox;
let folder: string;
let questions = 0;

/** Starts the app. With the folder of an earlier device, it is the same device after a restart. */
async function start(brand = 'korvan', own = newFolder()): Promise<void> {
  folder = own;
  const { host } = await openDevice(withSandboxServers(readSettings(brand), sandbox.url), folder, {
    showConfirm: async () => {
      questions++;
      return false;
    },
    showCaptcha: async () => ({ code: '1', sessionId: '1' }),
  });
  host.pickImage = async () => ({ name: 'a.png', bytes: new Uint8Array([137]) });
  await signIn();
  user.isSignedIn = true;
}

/** The server accepts each order, but changes nothing. So the same order can be sent again. */
function accept(form: Form) {
  if (form.ymlb === 'owing.com')
    return {
      code: 1,
      msg: '',
      ok: [],
      err: [{ ym: 'owing.com', code: -33, msg: '请先支付流拍费', lpf: '10' }],
    };
  const names = Object.values(form)
    .flatMap((value) => value.split(/[\n,]/))
    .map((line) => line.split('|')[0]!)
    .filter(isDomainName);
  return {
    code: 1,
    msg: 'ok',
    ym: names[0] ?? 'sale.example',
    qian: '1',
    ok: names.map((ym) => ({ code: 1, ym })),
    err: [],
  };
}

beforeAll(async () => {
  sandbox = await new Sandbox(deployment).start();
  const { world } = sandbox;
  const owing = releasesOf(world).find(({ end, paidFee }) => end === 8 && !paidFee)!;
  Object.assign(owing, { domain: world.add({ name: 'owing.com' }).name });
  Object.assign([...world.auctions.values()][0]!, { domain: 'auction.com' });
  world.add({ name: 'unpaid.com', state: 100 });
  world.add({ name: NAME, registered: Date.now() - 99 * DAY });
  world.trader.balance = 1e10;
  const listing = [...world.listings.values()].find(
    ({ state, seller }) => state === 'on sale' && seller !== world.trader.uid,
  )!;
  Object.assign(listing, { domain: 'sale.example', hidden: false, price: 100 });
  world.add({ name: 'sale.example', owner: listing.seller });
  for (const name of Object.keys(PAGES))
    (endpoints as Record<string, unknown>)[calls[name]!.path] = (_: unknown, form: Form) => accept(form);
});
afterAll(() => sandbox.stop());

// --- One order ---

const logicOf = (entry: Entry | undefined): Logic | undefined =>
  (entry?.view() as { readonly props?: { readonly logic?: Logic } } | null)?.props?.logic;

/** Loads the data of a page, and gives all required consents. */
async function prepare(logic: Logic): Promise<void> {
  const { form } = logic as { readonly form?: Logic };
  for (const part of Object.values({ ...logic, ...form }) as unknown[]) {
    if (part instanceof Loadable) await part.refresh();
    if (part instanceof Consent) part.isGiven = true;
  }
}

class Visit {
  private constructor(
    private readonly order: OrderPage,
    readonly entry: Entry,
    readonly logic: Logic,
  ) {}

  /** Opens the page by its address, as a link or a reload does. Nothing is typed yet. */
  static async open(order: OrderPage, address?: string): Promise<Visit> {
    mockDialogs(...YES);
    const [name, query = ''] = order.page.split(/\?(.*)/s) as [string, string?];
    const { path, params, load } = pages[name]!;
    const at = address ?? (query ? `${path}?${query}` : path);
    const own = new URLSearchParams(at.split(/\?(.*)/s)[1] ?? '');
    const args = order.args ?? (await params?.read(own));
    const { default: make } = await load();
    let entry!: Entry;
    void stack.show(
      'page',
      (shown) => {
        entry = shown as Entry;
        entry.view = make(args, shown);
      },
      at,
    );
    const logic = logicOf(entry)!;
    await prepare(logic);
    return new Visit(order, entry, logic);
  }

  static async fill(order: OrderPage): Promise<Visit> {
    const visit = await Visit.open(order);
    const { type } = order;
    if (typeof type === 'function') await (type as (logic: Logic) => unknown)(visit.logic);
    else Object.assign(visit.logic, type);
    return visit;
  }

  /** Taps the buttons of the pages, and waits until nothing more happens. */
  async send(taps = 1): Promise<void> {
    mockDialogs(...(this.order.answers ?? YES));
    let { logic, entry }: { logic: Logic; entry: Entry | undefined } = this;
    const steps = this.order.taps ?? ['submit'];
    for (const [place, step] of steps.entries()) {
      const count = place === steps.length - 1 ? taps : 1;
      const next = await follow(entry, () =>
        Promise.all(Array.from({ length: count }, () => run(logic, step))),
      );
      if (!next) return;
      [entry, logic] = [next, logicOf(next)!];
      if (place < steps.length - 1) await prepare(logic);
    }
    const { run: own, args } = logic as { readonly run?: Running; readonly args?: Running };
    while (own?.isRunning || args?.isRunning) await sleep(1);
  }
}

type Running = Partial<BatchRun<never, never>>;

const run = (logic: Logic, each: Tap): unknown =>
  typeof each === 'string'
    ? (logic as Readonly<Record<string, () => unknown>>)[each]!()
    : (each as (logic: Logic) => unknown)(logic);

/** Runs a tap. Returns the page that opens, or undefined if no page opens. */
async function follow(before: Entry | undefined, act: () => unknown): Promise<Entry | undefined> {
  const over = new AbortController();
  void (async () => act())()
    .catch(() => undefined)
    .finally(() => over.abort());
  for (;;) {
    const { page } = stack;
    if (page !== before && page && logicOf(page)) return page;
    if (over.signal.aborted && (page === before || !page)) return undefined;
    await sleep(1);
  }
}

// --- What happens around the page ---

const leave = () => stack.close(() => true);

type Situation = (order: OrderPage, path: string) => Promise<unknown>;

/** Injects faults into the next orders, but not into the validation requests before them. */
const expectFaults = ({ checks = 0 }: OrderPage, path: string, ...faults: readonly Fault[]) =>
  sandbox.injectFaults(path, ...Array<Fault>(checks).fill({}), ...faults);

const CAPTCHA: Fault = { refuse: '', code: -113 };

/** The same order is typed and sent again, on a new page. */
const again: Situation = async (order) => {
  leave();
  await (await Visit.fill(order)).send();
};
const after =
  (...faults: readonly Fault[]): Situation =>
  async (order, path) => {
    const visit = await Visit.fill(order);
    expectFaults(order, path, ...faults);
    await visit.send();
    await again(order, path);
  };

/**
 * The columns of the table. Each function contains the steps of the test after the order, or while the order is
 * running.
 */
const SITUATIONS: Readonly<Record<string, Situation>> = {
  // `reload` and `back`: after a success, the user returns to the page, types nothing, and taps the button again.
  reload: async (order) => {
    const visit = await Visit.fill(order);
    await visit.send();
    const { address, closeSignal } = visit.entry;
    if (closeSignal.aborted || order.args) return;
    leave();
    await (await Visit.open(order, address)).send();
  },
  back: async (order) => {
    const visit = await Visit.fill(order);
    await visit.send();
    const { entry } = visit;
    stack.close((_, place) => place > stack.entries.indexOf(entry));
    if (!entry.closeSignal.aborted) await visit.send();
  },
  // The browser's forward key opens the closed page again by its address. Some pages forbid this.
  forward: async (order) => {
    const visit = await Visit.fill(order);
    const { address, ordersBefore = Infinity } = visit.entry;
    await visit.send();
    leave();
    if (ordersBefore >= operationsDone.count && !order.args) await (await Visit.open(order, address)).send();
  },
  // The same page is open in a second browser tab, and was filled in before the order was sent.
  tab: async (order) => {
    const other = await Visit.fill(order);
    await (await Visit.fill(order)).send();
    stack.close((entry) => entry !== other.entry);
    await other.send();
  },
  // The user taps the button three times quickly.
  taps: async (order) => {
    await (await Visit.fill(order)).send(3);
  },
  // The order waits for the reply to an earlier order. The user leaves the page, and then the server refuses the
  // earlier order.
  waiting: async (order, path) => {
    const first = await Visit.fill(order);
    expectFaults(order, path);
    const held = sandbox.holdReply(path, { refuse: '余额不足' });
    void first.send();
    await held.done;
    leave();
    const { send } = client;
    const other = await Visit.fill(order);
    const waiting = new Promise<void>((done) => {
      // With another amount, the second order waits for the first order, but doesn't share its reply.
      const sending = (request: ApiRequest) => {
        const isIt = request.path === path && isOrder(request);
        if (isIt) done();
        return send(isIt ? { ...request, fields: { ...request.fields, amount: '2' } } : request);
      };
      vi.spyOn(client as Record<string, unknown>, 'send', 'get').mockReturnValue(sending);
    });
    void other.send();
    await waiting;
    await flushTasks();
    leave();
    held.release();
    await flushTasks();
    vi.restoreAllMocks();
  },
  // The user leaves the page, and then the server demands a captcha.
  demanded: async (order, path) => {
    const visit = await Visit.fill(order);
    expectFaults(order, path);
    const held = sandbox.holdReply(path, CAPTCHA);
    void visit.send();
    await held.done;
    leave();
    held.release();
    await flushTasks();
  },
  // The user types and sends the same order again on purpose.
  success: after(),
  refusal: after({ refuse: '余额不足' }),
  captcha: after(CAPTCHA),
  lost: after({ loseReply: true }),
  // The app is killed before the reply comes.
  killed: async (order, path) => {
    await start(order.brand);
    const visit = await Visit.fill(order);
    expectFaults(order, path);
    const held = sandbox.holdReply(path);
    void visit.send();
    await held.done;
    leave();
    await start(order.brand, folder);
    questions = 0;
    await again(order, path);
    held.release();
  },
};

/** Whether the request is the order itself, and not a validation request with the same path. */
const isSent = (form: Form) =>
  form.yz !== '1' && Object.keys(form).some((field) => !/^(?:time|kv_app_\w+)$/.test(field));

/**
 * How often the server gets each order. A "?" means that the user was asked whether to send the order again, and
 * declined. After a captcha, the same order is sent once more with its proof.
 *
 * To add a new order, copy any other row and run the test: it prints the real numbers. Each 2 needs a reason, except in
 * the columns `success` and `refusal`.
 *
 * The reasons for a second order without a question:
 *
 * - `row`: the page shows a row or an item of the server, which still offers the order. Here the server changes nothing.
 * - `typed`: the user has typed the same order in two browser tabs.
 * - `continues`: the batch continues after its page is closed, and tells the user the result.
 * - `checked`: the page has found out that the bid didn't count.
 * - `renewal`: the page shows until when the service is paid, and sells a renewal.
 * - `empty`: the second request contains no text.
 * - `harmless`: the template is saved twice with the same records.
 */
const TABLE = `
                          reload  back  forward  tab  taps  waiting  demanded  success  refusal  captcha  lost  killed   reason
addCertification          1       1     1        2    1     1        1         2        2        3        1?    1?       typed
addDnsRecord              1       1     1        2    1     1        1         2        2        3        1?    1?       typed
addDnsTemplate            1       1     1        2    1     1        1         2        2        3        1?    1?       typed
addInvoiceEntrustment     1       1     1        2    1     1        1         2        2        3        1?    1?       typed
addRegistrantTemplate     1       1     1        1    1     1        1         2        2        3        1?    1?
addSalePage               1       1     1        2    1     1        1         2        2        3        1?    1?       typed
addTemplateCopy           2       2     2        2    1     1        1         2        2        3        1?    1?       row
addTicket                 1       1     1        2    1     1        1         2        2        3        1?    1?       typed
agreeAsSeller             2       2     2        2    1     1        1         2        2        3        1?    1?       row
answerExchange            2       2     2        2    1     1        1         2        2        3        1?    1?       row
answerOffer               2       2     2        2    1     1        1         2        2        3        1?    1?       row
answerTicket              1       1     2        2    1     1        1         2        2        3        1?    1?       typed, empty
applyForEntrustedInvoice  1       1     1        1    1     1        1         2        2        3        1?    1?
applyForInvoice           1       1     1        1    1     1        1         2        2        3        1?    1?
applyForSorviInvoice      1       1     1        1    1     1        1         2        2        3        1?    1?
bid                       2       2     2        2    1     1        1         2        2        3        2     1?       row, checked
borrow                    1       1     1        1    1     1        1         2        2        3        1?    1?
buyListing                1       1     1        1    1     2        2         2        2        3        1?    1?       continues
buyMembership             1       1     1        1    1     1        1         2        2        3        1?    1?
buyRecommendedPlace       1       1     1        1    1     1        1         2        2        3        1?    1?
changeOwner               1       1     1        2    1     1        1         2        2        3        1?    1?       typed
changeRegistrant          2       2     2        2    1     1        1         2        2        3        1?    1?       row
changeRegistrants         1       1     1        1    1     1        1         2        2        3        1?    1?
changeTransferOut         2       2     2        2    1     1        1         2        2        3        1?    1?       row
confirmDelivery           2       2     2        2    1     1        1         2        2        3        1?    1?       row
confirmHandover           2       2     2        2    1     1        1         2        2        3        1?    1?       row
endShop                   2       2     2        2    1     1        1         2        2        3        1?    1?       row
enterAuction              1       1     1        1    1     1        1         2        2        3        1?    1?
entrustPurchase           1       1     1        1    1     1        1         2        2        3        1?    1?
giveCoupon                1       1     1        1    1     1        1         2        2        3        1?    1?
giveMembership            1       1     1        1    1     1        1         2        2        3        1?    1?
makeOffer                 1       1     1        2    1     1        1         2        2        3        1?    1?       typed
makeOffers                1       1     1        1    1     2        2         2        2        3        1?    1?       continues
moveToInterface           1       1     1        1    1     1        1         2        2        3        1?    1?
moveToSubAccount          2       2     2        2    1     1        1         2        2        3        1?    1?       row
offerExchange             1       1     1        1    1     1        1         2        2        3        1?    1?
openMarkupService         2       1     1        1    1     1        1         2        2        3        1?    1?       renewal
payAsBuyer                2       2     2        2    1     1        1         2        2        3        1?    1?       row
payFee                    2       2     2        2    1     1        1         2        2        3        1?    1?       row
payFeeAndPublish          1       1     1        1    1     1        1         2        2        3        1?    1?
payForDomain              2       2     2        2    1     1        1         2        2        3        1?    1?       row
payOffer                  2       2     2        2    1     1        1         2        2        3        1?    1?       row
placeBackorder            1       1     1        1    1     2        2         2        2        3        1?    1?       continues
publishReleases           1       1     1        1    1     1        1         2        2        3        1?    1?
pushCoupons               2       2     2        2    1     1        1         2        2        3        1?    1?       row
pushDomains               1       1     1        1    1     1        1         2        2        3        1?    1?
receivePushes             2       2     2        2    1     1        1         2        2        3        1?    1?       row
refreshListingDate        1       1     1        1    1     2        2         2        2        3        1?    1?       continues
refreshListingFacts       1       1     1        1    1     2        2         2        2        3        1?    1?       continues
registerDomain            1       1     1        1    1     1        1         2        2        3        1?    1?
renewDomains              1       1     1        1    1     1        1         2        2        3        1?    1?
repayLoan                 2       2     2        2    1     1        1         2        2        3        1?    1?       row
requestRefund             2       2     2        2    1     1        1         2        2        3        1?    1?       row
retryRegistration         2       2     2        2    1     1        1         2        2        3        1?    1?       row
returnNewDomain           1       1     1        1    1     1        1         2        2        3        1?    1?
saveDnsTemplateRecords    1       1     2        2    1     1        1         2        2        3        1?    1?       harmless
saveNameServerSet         1       1     1        2    1     1        1         2        2        3        1?    1?       typed
sendTransfersIn           1       1     1        1    1     1        1         2        2        3        1?    1?
sendTransfersOut          1       1     1        1    1     1        1         2        2        3        1?    1?
settleOrders              1       1     1        1    1     1        1         2        2        3        1?    1?
signShopContract          1       1     1        1    1     1        1         2        2        3        1?    1?
submitDomainEntry         1       1     1        1    1     1        1         2        2        3        1?    1?
upgradeGoldAccount        1       1     1        1    1     1        1         2        2        3        1?    1?
upgradeToBigClient        1       1     1        1    1     1        1         2        2        3        1?    1?
withdrawAsBuyer           2       2     2        2    1     1        1         2        2        3        1?    1?       row`;
const [heads = [], ...lines] = TABLE.trim()
  .split('\n')
  .map((line) => line.trim().split(/\s+/));

test('every call that sends an order has a row in `TABLE` and an entry in `PAGES`', () => {
  expect(lines.map(([name = '']) => name).toSorted(), 'add each new order to `TABLE`').toEqual(
    callNames(ORDERS),
  );
  expect(Object.keys(PAGES).toSorted(), 'add each new order to `PAGES`').toEqual(callNames(ORDERS));
});

test.each(lines.map(([name = '', ...cells]) => [name, cells] as const))(
  'in each situation of `TABLE`, %s is sent as often as the table says',
  async (name, cells) => {
    const order = PAGES[name]!;
    const { path } = calls[name]!;
    const sent = () => sandbox.formsOf(path).filter(isSent).length;
    const found: string[] = [];
    await start(order.brand);
    for (const act of Object.values(SITUATIONS)) {
      const before = sent();
      questions = 0;
      await act(order, path);
      leave();
      found.push(`${sent() - before}${'?'.repeat(questions)}`);
    }
    const named = (all: readonly string[]) => found.map((_, i) => `${heads[i]}: ${all[i]}`);
    expect(named(found)).toEqual(named(cells));
  },
);

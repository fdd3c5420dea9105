import { readdirSync, readFileSync } from 'node:fs';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { SubAccount } from '#/api/account/sub_accounts';
import { Release } from '#/api/auction_releases/releases';
import { Entrustment } from '#/api/broker';
import type { Call } from '#/api/call';
import { DnsTemplateRecord } from '#/api/dns/templates';
import { Coupon } from '#/api/funds/coupons';
import { Loan } from '#/api/funds/credit';
import { Offer } from '#/api/offers';
import { TemplateCopy, CertifiedHolder } from '#/api/registrants';
import { DomainEntry } from '#/api/transfers/entry';
import { cancelTransferOut, confirmTransferOut, resendTransferCode, TransferOut } from '#/api/transfers/out';
import { Cancelled } from '#/base/failure';
import { isDomainName } from '#/base/formats';
import { loadLanguage, t } from '#/base/i18n';
import { sleep } from '#/base/sleep';
import { batchEndedInBackground } from '#/base/topics';
import { type Route, stack } from '#/navigation';
import type { Entry } from '#/navigation/stack';
import * as client from '#/network/client';
import { type ApiRequest, isOrder, type Reply, type Send } from '#/network/request';
import type { SubAccountLogic } from '#/pages/account/sub_account_page';
import type { UpgradeMembershipLogic } from '#/pages/account/upgrade_membership_page';
import type { FixedPriceMarkupOpenLogic } from '#/pages/agents/fixed_price_markup_open_page';
import type { GiveCouponLogic } from '#/pages/agents/give_coupon_page';
import type { GiveMembershipLogic } from '#/pages/agents/give_membership_page';
import type { UpgradeGoldAccountLogic } from '#/pages/agents/upgrade_gold_account_page';
import type { BigClientUpgradeLogic } from '#/pages/auction_releases/big_client_upgrade_page';
import type { EndedReleasesLogic } from '#/pages/auction_releases/ended_releases_page';
import type { ReleaseDomainsLogic } from '#/pages/auction_releases/release_domains_page';
import type { ReleaseResultLogic } from '#/pages/auction_releases/release_result_page';
import type { AuctionDetailLogic } from '#/pages/auctions/auction_detail_logic';
import type { DomainBrokerLogic } from '#/pages/broker/domain_broker_page';
import type { EntrustForm } from '#/pages/broker/entrust_form';
import type { Entrustments } from '#/pages/broker/entrustments';
import type { CertificationAddLogic } from '#/pages/certification/certification_add_logic';
import type { CertificationOwnerUpdateLogic } from '#/pages/certification/certification_owner_update_page';
import type { DnsRecordEditLogic } from '#/pages/dns/dns_record_edit_page';
import type { DnsTemplateEditLogic } from '#/pages/dns/dns_template_edit_page';
import type { NameServerSetEditLogic } from '#/pages/dns/name_server_set_edit_page';
import type { ChangeInterfaceLogic } from '#/pages/domain/change_interface_page';
import type { DomainDetailLogic } from '#/pages/domain/domain_detail_logic';
import * as registrantChange from '#/pages/domain/registrant_change';
import type { BorrowCreditLogic } from '#/pages/funds/borrow_credit_page';
import type { CouponListLogic } from '#/pages/funds/coupon_list_page';
import type { FundsHistoryLogic } from '#/pages/funds/funds_history_page';
import type { LoanListLogic } from '#/pages/funds/loan_list_page';
import type { TicketAddCommentLogic } from '#/pages/help/ticket_add_comment_page';
import type { TicketAddLogic } from '#/pages/help/ticket_add_logic';
import type { ApplyInvoiceLogic } from '#/pages/invoices/apply_invoice_logic';
import type { InvoiceEntrustmentAddLogic } from '#/pages/invoices/invoice_entrustment_add_page';
import type { BuyConfirmLogic } from '#/pages/market/buy_confirm_logic';
import type { BatchOfferLogic } from '#/pages/offers/batch_offer_page';
import type { OfferForListingLogic } from '#/pages/offers/offer_for_listing_page';
import type { OffersMadeLogic } from '#/pages/offers/offers_made_page';
import type { OffersReceivedLogic } from '#/pages/offers/offers_received_page';
import type { RecommendedPlacesLogic } from '#/pages/promotion/recommended_places_page';
import type { SalePageEditLogic } from '#/pages/promotion/sale_page_edit_page';
import type { DomainExchangeLogic } from '#/pages/push/domain_exchange_page';
import type { DomainPushLogic } from '#/pages/push/domain_push_logic';
import type { DomainPushReceivedLogic } from '#/pages/push/received_pushes';
import type { RegistrantTemplateAddLogic } from '#/pages/registrants/registrant_template_add_logic';
import type { RegistrantTemplateDetailLogic } from '#/pages/registrants/registrant_template_detail_page';
import type { RefreshDatesLogic } from '#/pages/selling/refresh_dates_page';
import type { RefreshFactsLogic } from '#/pages/selling/refresh_facts_page';
import type { SettlementCenterLogic } from '#/pages/settlement/settlement_center_logic';
import type { ShopSettingLogic } from '#/pages/shops/shop_setting_logic';
import type { ShopSignLogic } from '#/pages/shops/shop_sign_page';
import type { DomainEntryListLogic } from '#/pages/transfers/domain_entry_list_page';
import type { DomainEntryLogic } from '#/pages/transfers/domain_entry_page';
import type { TransferOutListLogic } from '#/pages/transfers/transfer_out_list_page';
import type { TransferOutLogic } from '#/pages/transfers/transfer_out_page';
import { user } from '#/services/user';
import { type BatchRun, type Checks, type PagedList, Tap } from '#/state';
import { Loadable } from '#/state/loadable';
import { AddressProvince, Consent } from '#/ui';
import { readSettings, withSandboxServers } from '../host/settings';
import { endpoints } from '../sandbox/endpoints';
import { releasesOf } from '../sandbox/endpoints/auction_releases';
import type { Fault, HeldReply } from '../sandbox/faults';
import type { Form } from '../sandbox/reply';
import { Sandbox } from '../sandbox/sandbox';
import { DAY } from '../sandbox/world';
import { flushTasks, newFolder } from './desk';
import { openDevice, signIn } from './device';
import { mockDialogs } from './mock_dialogs';

// Each test sends an order from its page and also does something else, such as reloading the page. It checks how often
// the server gets the order, and how often the user is asked whether to send it again.

/**
 * The usual result of each situation in `SITUATIONS`: how often the server gets the order, with a "?" for each question
 * whether to send it again. The user declines the first question and agrees to the second one. After a captcha, the same
 * order is sent once more with its proof.
 */
const USUAL = {
  reload: '1',
  back: '1',
  below: '1',
  taps: '1',
  waiting: '1',
  waitingDone: '1',
  demanded: '1',
  question: '1?',
  success: '2',
  refusal: '2',
  captcha: '3',
  terms: '2??',
  lost: '1?',
  killed: '1?',
};
type Results = Readonly<typeof USUAL>;

// --- The orders ---

type Logic = object;
/** A function that gets the logic of the page. */
type Step = (logic: never) => unknown;

interface OrderPage {
  /** The brand of the app. By default "korvan". */
  readonly brand?: string;
  /** The name of the page, with the arguments in its address. */
  readonly page: string;
  /** The arguments of a page that has no address. */
  readonly args?: unknown;
  /** Fills in the form. The test itself ticks the boxes with the terms. */
  readonly type?: Step;
  /**
   * The taps that send the order. The first tap is on this page, and each later tap is on the page that the previous
   * tap has opened. By default, a single tap on "submit".
   */
  readonly taps?: readonly Step[];
  /** How many validation requests with the same path are sent before the order. */
  readonly checks?: number;
  /** The user's answers to the questions of the pages. By default "yes". */
  readonly answers?: readonly unknown[];
  /** The results that differ from `USUAL`. Each needs a reason why the order is sent again without a question. */
  readonly exceptions?: Partial<Results>;
}

/** The page shows a row or an item of the server, which still offers the order. Here the server changes nothing. */
const STILL_OFFERED = { reload: '2', back: '2', below: '2' };
/** The user has typed the same order on two pages. Only for orders that cost nothing: a payment must empty its form. */
const TYPED_TWICE = { below: '2' };
/** After its first request, the batch continues even if its page is closed. It then tells the user the result. */
const CONTINUES = { demanded: '2' };

const NAME = 'order.com';
const YES = Array<boolean>(9).fill(true);
const PICTURES = Array<string>(9).fill('album');
const SHOP = '100517';

/** Like `Object.assign`, but the compiler checks the names and types of the values. */
const set = <Target extends object>(target: Target, values: Partial<NoInfer<Target>>) =>
  Object.assign(target, values);

const submit = (logic: { readonly submit: () => unknown }) => logic.submit();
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

const row = { id: '1', ym: NAME, did: '7', qian: '100' };
const deal = Entrustment.parse({ id: '1', ym: NAME, mjqian: '500', bjqian: '500' });
const offer = Offer.parse({ id: '61', ym: NAME, qian: '100', wtqian: '100', wtqian2: '200' });
const ofBroker = (tab: number, tap: 'pay' | 'break' | 'sell') => (logic: DomainBrokerLogic) => {
  logic.tabs.choose(tab);
  return (logic.tabs.logic.content as Entrustments)[tap](deal);
};
const ofTransferOut = (change: typeof cancelTransferOut): OrderPage => ({
  page: 'transferOutList',
  taps: [(logic: TransferOutListLogic) => logic.change(TransferOut.parse(row), change)],
  exceptions: STILL_OFFERED,
});
const ofSubAccount = (what: '余额' | '积分'): OrderPage => ({
  page: 'subAccount',
  taps: [(logic: SubAccountLogic) => logic.transfer(SubAccount.parse({ uid: SHOP }), what)],
  answers: ['100'],
  exceptions: STILL_OFFERED,
});
const invoice = (logic: ApplyInvoiceLogic) => {
  logic.money = '500';
  logic.form.change({ emaildz: 'a@b.cn', dh: '13800000168', gssbh: '91' });
};

/** All orders. To add a new order, copy a similar one and run the test: it prints the results that differ. */
const ORDERS: Readonly<Record<string, OrderPage>> = {
  addCertification: {
    page: 'certificationAdd',
    type: async (logic: CertificationAddLogic) => {
      mockDialogs(...PICTURES);
      await logic.front.add();
      await logic.back.add();
      set(logic, { sjhm: '13800000168', code: '123456' });
    },
    exceptions: TYPED_TWICE,
  },
  addDnsRecord: {
    page: 'dnsRecordEdit',
    args: { ym: NAME, isEdit: false },
    type: ({ record }: DnsRecordEditLogic) => set(record, { value: '1.2.3.4' }),
    exceptions: TYPED_TWICE,
  },
  addDnsTemplate: {
    page: 'dnsTemplateEdit',
    type: ({ template }: DnsTemplateEditLogic) =>
      template.change({
        jl: [DnsTemplateRecord.parse({ zjt: 'www', lx: 'A', jlz: '1.2.3.4', xl: '默认' })],
      }),
    taps: [(logic: DnsTemplateEditLogic) => logic.save()],
    answers: ['邮箱'],
    exceptions: TYPED_TWICE,
  },
  addInvoiceEntrustment: {
    page: 'invoiceEntrustmentAdd',
    type: async (logic: InvoiceEntrustmentAddLogic) => {
      mockDialogs(...PICTURES);
      await logic.letter.add();
      await logic.licence.add();
      set(logic, { gsmc: '沙盒', gshm: '91', yinhang: '行', yinhangzh: '62', gsdizhi: '路', gsdh: '021' });
    },
    exceptions: TYPED_TWICE,
  },
  addRegistrantTemplate: {
    page: 'registrantTemplateAdd',
    type: (logic: RegistrantTemplateAddLogic) =>
      set(logic, {
        gr: CertifiedHolder.parse({ id: '1' }),
        home: { province: AddressProvince.parse({ province: '北京' }) },
        mbmc: '沙盒公司',
        dizhi: '路',
        dianhua2: '010',
        dianhua3: '123',
        re_yzm: 'a',
      }),
  },
  addSalePage: {
    page: 'salePageEdit',
    answers: [false],
    type: ({ template }: SalePageEditLogic) => template.change({ mc: '简洁', nr: '{domain}' }),
    exceptions: TYPED_TWICE,
  },
  addTemplateCopy: {
    page: 'registrantTemplateDetail?data=1',
    taps: [
      (logic: RegistrantTemplateDetailLogic) =>
        logic.change(TemplateCopy.parse({ zcs: 'other', zt: 1003 }), {
          text: '',
          question: ['确定要添加吗？'],
          adds: true,
        }),
    ],
    exceptions: STILL_OFFERED,
  },
  addTicket: {
    page: `ticketAdd?data={"title":"域名问题","content":"${NAME}"}`,
    type: ({ draft }: TicketAddLogic) => set(draft, { title: '解析', description: '无法解析' }),
    exceptions: TYPED_TWICE,
  },
  agreeAsSeller: { page: 'domainBroker', taps: [ofBroker(2, 'sell')], exceptions: STILL_OFFERED },
  answerExchange: { page: 'domainExchangeDetail?data=9000', exceptions: STILL_OFFERED },
  answerOffer: {
    page: 'offersReceived',
    taps: [(logic: OffersReceivedLogic) => logic.agree(offer)],
    checks: 1,
    answers: ['我同意出售'],
    exceptions: STILL_OFFERED,
  },
  answerTicket: {
    page: 'ticketAddComment?data=1',
    type: (logic: TicketAddCommentLogic) => set(logic, { text: '请看一下' }),
    exceptions: TYPED_TWICE,
  },
  applyForEntrustedInvoice: { page: 'applyInvoice?data=1', type: invoice },
  applyForInvoice: { page: 'applyInvoice', type: invoice },
  applyForSorviInvoice: { brand: 'sorvi', page: 'applyInvoice', type: invoice },
  bid: {
    page: 'auctionDetail?data=auction.com',
    taps: [(logic: AuctionDetailLogic) => logic.bid()],
    // The page shows whether an earlier bid has counted.
    exceptions: { ...STILL_OFFERED, lost: '2', killed: '2' },
  },
  borrow: {
    page: 'borrowCredit',
    type: (logic: BorrowCreditLogic) => set(logic, { amount: '1000', reason: '周转' }),
  },
  buyListing: {
    page: 'buyDomains?data={"list":["sale.example"],"key":"ym","mode":""}',
    taps: [submit, (logic: BuyConfirmLogic) => logic.buy()],
    exceptions: CONTINUES,
  },
  buyMembership: { page: 'upgradeMembership', taps: [(logic: UpgradeMembershipLogic) => logic.buy()] },
  buyRecommendedPlace: {
    page: 'recommendedPlaces',
    type: (logic: RecommendedPlacesLogic) => set(logic, { domain: NAME }),
    // The domain stays in the field, and the next payment buys the next place.
    exceptions: { back: '2', below: '2' },
  },
  cancelTransferOut: ofTransferOut(cancelTransferOut),
  changeOwner: {
    page: 'certificationOwnerUpdate',
    type: (logic: CertificationOwnerUpdateLogic) =>
      set(logic, { owner: logic.info.value!.data[1], reason: '转让' }),
    exceptions: TYPED_TWICE,
  },
  changeRegistrant: {
    page: `domainDetail?data={"ym":"${NAME}"}`,
    taps: [
      (logic: DomainDetailLogic) => {
        const ask: typeof registrantChange.askRegistrantChange = async ({ change, templates }) => {
          await change(templates[0]!);
          return true;
        };
        vi.spyOn(registrantChange, 'askRegistrantChange').mockImplementation(ask);
        return logic.changeTemplate();
      },
    ],
    exceptions: STILL_OFFERED,
  },
  changeRegistrants: { page: `registrantChange?data=${NAME}` },
  confirmDelivery: {
    page: 'releases?type=ended',
    taps: [(logic: EndedReleasesLogic) => logic.confirmDelivery(Release.parse(row))],
    exceptions: STILL_OFFERED,
  },
  confirmHandover: {
    page: 'domainEntryList',
    taps: [(logic: DomainEntryListLogic) => logic.confirmPush(DomainEntry.parse(row))],
    exceptions: STILL_OFFERED,
  },
  confirmTransferOut: ofTransferOut(confirmTransferOut),
  endShop: {
    page: 'shopSetting',
    taps: [(logic: ShopSettingLogic) => logic.closeShop()],
    answers: ['不再出售'],
    exceptions: STILL_OFFERED,
  },
  enterAuction: {
    page: 'batchLateBid',
    args: { list: [{ ...row, cr_qian: '10' }], unuse_count: 0 },
    get answers() {
      return [t('我确认闯入竞价')]; // the user types this text in the language of the app
    },
  },
  entrustPurchase: {
    page: `entrustBuy?data=${NAME}`,
    type: ({ form }: { readonly form: EntrustForm }) =>
      set(form, { bjqian: '500', xm: '沙', sj: '13800000168', qq: '168' }),
    taps: [({ form }: { readonly form: EntrustForm }) => form.submit()],
  },
  giveCoupon: {
    page: 'giveCoupon',
    type: (logic: GiveCouponLogic) => set(logic, { uid: SHOP, what: 'c20', code: 'abcd' }),
  },
  giveMembership: {
    page: 'giveMembership',
    type: (logic: GiveMembershipLogic) => set(logic, { uid: SHOP, what: '1', code: 'abcd' }),
  },
  makeOffer: {
    page: 'offerForListing',
    args: { id: '61', domain: NAME, price: '1000', kjbl: '70', kjdjbl: '0.1' },
    type: (logic: OfferForListingLogic) => set(logic, { amount: '800' }),
    exceptions: TYPED_TWICE,
  },
  makeOffers: {
    page: 'buyDomains?data={"list":["sale.example"],"key":"ym","mode":"bargain"}',
    taps: [
      submit,
      (logic: BatchOfferLogic) => {
        const { listings } = logic;
        for (const { id, qianlb } of listings.rows) if (qianlb !== '99') listings.patch(id, { qianlb: '99' });
        return logic.submit(listings.rows);
      },
    ],
    exceptions: CONTINUES,
  },
  moveMoneyToSubAccount: ofSubAccount('余额'),
  movePointsToSubAccount: ofSubAccount('积分'),
  moveToInterface: {
    page: `changeInterface?data=${NAME}`,
    type: (logic: ChangeInterfaceLogic) => set(logic, { jk: '1' }),
  },
  offerExchange: {
    page: `domainExchange?data=${NAME}`,
    type: (logic: DomainExchangeLogic) => set(logic, { receiver: SHOP, email: 'a@b.cn' }),
  },
  openMarkupService: {
    page: 'fixedPriceMarkupOpen',
    taps: [(logic: FixedPriceMarkupOpenLogic) => logic.submitUpgrade()],
    // The page shows until when the service is paid, and sells a renewal.
    exceptions: { reload: '2' },
  },
  payAsBuyer: { page: 'domainBroker', taps: [ofBroker(1, 'pay')], exceptions: STILL_OFFERED },
  payFee: {
    page: 'releases?type=ended',
    taps: [(logic: EndedReleasesLogic) => logic.payFee(Release.parse({ ym: 'owing.com' }))],
    exceptions: STILL_OFFERED,
  },
  payFeeAndPublish: {
    page: 'releaseDomains?domains=owing.com|100',
    taps: [
      (logic: ReleaseDomainsLogic) => logic.next(),
      submitTable,
      async (logic: ReleaseResultLogic) => {
        while (logic.run.isRunning) await sleep(1);
        return logic.showAuctionFee(logic.run.outcomes[0]!);
      },
    ],
  },
  payForDomain: {
    page: 'domainDetail?data={"ym":"unpaid.com"}',
    taps: [(logic: DomainDetailLogic) => logic.act('pay')],
    exceptions: STILL_OFFERED,
  },
  payOffer: {
    page: 'offersMade',
    taps: [(logic: OffersMadeLogic) => logic.pay(offer)],
    exceptions: STILL_OFFERED,
  },
  placeBackorder: { page: `backorderDomains?data=${NAME}`, exceptions: CONTINUES },
  publishReleases: {
    page: `releaseDomains?domains=${NAME}|100`,
    taps: [(logic: ReleaseDomainsLogic) => logic.next(), submitTable],
  },
  pushCoupons: {
    page: 'couponList',
    taps: [(logic: CouponListLogic) => logic.transfer([Coupon.parse({ yhq: '1', id: '1' })])],
    answers: [true, false],
    exceptions: STILL_OFFERED,
  },
  pushDomains: {
    page: `domainPush?data={"ym":"${NAME}","id":""}`,
    type: (logic: DomainPushLogic) => set(logic, { receiver: SHOP, way: '0' }),
  },
  receivePushes: {
    page: 'domainPushReceived',
    taps: [
      async (logic: DomainPushReceivedLogic) =>
        logic.accept(logic.pushes.rows.find(({ ymlb }) => ymlb.includes('gift4.com'))!),
    ],
    answers: ['清空(推荐)', ...YES],
    exceptions: STILL_OFFERED,
  },
  refreshListingDate: {
    page: `refreshDates?data=${NAME}`,
    type: (logic: RefreshDatesLogic) => set(logic, { usesPoints: true }),
    taps: [(logic: RefreshDatesLogic) => logic.next(), submit],
    exceptions: CONTINUES,
  },
  refreshListingFacts: {
    page: `refreshFacts?data=${NAME}`,
    taps: [(logic: RefreshFactsLogic) => logic.next(), submit],
    exceptions: CONTINUES,
  },
  registerDomain: { page: 'batchRegister?data={"domains":["new-order.com"],"isCartEnter":true}' },
  renewDomains: { page: `renewDomain?data=${NAME}`, taps: [submit, submitChecks] },
  repayLoan: {
    page: 'loanList',
    taps: [(logic: LoanListLogic) => logic.giveBack(Loan.parse(row))],
    exceptions: STILL_OFFERED,
  },
  requestRefund: {
    page: 'fundsHistory',
    taps: [(logic: FundsHistoryLogic) => logic.applyRefund(row)],
    exceptions: STILL_OFFERED,
  },
  resendTransferCode: ofTransferOut(resendTransferCode),
  resendTransferCodeInBatch: {
    page: 'transferOutList',
    taps: [(logic: TransferOutListLogic) => logic.changeSelected([TransferOut.parse(row)])],
    answers: ['批量重发转移码'],
    exceptions: STILL_OFFERED,
  },
  retryRegistration: {
    page: `domainDetail?data={"ym":"${NAME}"}`,
    taps: [(logic: DomainDetailLogic) => logic.act('retry')],
    exceptions: STILL_OFFERED,
  },
  returnNewDomain: { page: `newDomainDelete?data=${NAME}`, taps: [submitChecks], checks: 1 },
  saveDnsTemplateRecords: {
    page: 'dnsTemplateEdit?data={"id":"1","name":"邮箱"}',
    taps: [(logic: DnsTemplateEditLogic) => logic.save()],
    // The template is saved twice with the same records, which does no harm.
    exceptions: TYPED_TWICE,
  },
  saveNameServerSet: {
    page: 'nameServerSetEdit',
    type: (logic: NameServerSetEditLogic) => set(logic, { servers: ['ns1.a.com', 'ns2.a.com'] }),
    exceptions: TYPED_TWICE,
  },
  sendTransfersIn: {
    page: 'transferIn?data={"domains":["in1.com|secret1"]}',
    taps: [submit, submitChecks],
  },
  sendTransfersOut: {
    page: `transferOut?data={"index":1,"domains":["${NAME}"]}`,
    type: (logic: TransferOutLogic) => set(logic, { reasons: ['功能不够'] }),
    taps: [submit, submitChecks],
  },
  settleOrders: {
    page: 'settlementCenter',
    type: (logic: SettlementCenterLogic) => set(logic, { chosen: { orderIds: ['1', '2'], amountText: '' } }),
    get answers() {
      return [t('我确认结算到余额')]; // the user types this text in the language of the app
    },
  },
  signShopContract: { page: 'shopSign', type: (logic: ShopSignLogic) => set(logic, { yqm: '2139' }) },
  submitDomainEntry: {
    page: 'domainEntry?data=entry.com',
    type: async (logic: DomainEntryLogic) => {
      await logic.choose(logic.registrars.value![2]!.value);
      logic.account = 'me';
    },
    taps: [submit, submitChecks],
  },
  upgradeGoldAccount: {
    page: 'upgradeGoldAccount',
    taps: [(logic: UpgradeGoldAccountLogic) => logic.buy()],
  },
  upgradeToBigClient: {
    page: 'bigClientUpgrade',
    type: (logic: BigClientUpgradeLogic) => set(logic, { yqm: 'kv100' }),
  },
  withdrawAsBuyer: {
    page: 'domainBroker',
    taps: [ofBroker(1, 'break')],
    answers: ['资金不足'],
    exceptions: STILL_OFFERED,
  },
};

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
/** The questions whether to send an order again. */
const questions: string[] = [];

/** Starts the app. With the folder of an earlier device, it is the same device after a restart. */
async function start(brand = 'korvan', own = newFolder()): Promise<void> {
  folder = own;
  const { host } = await openDevice(withSandboxServers(readSettings(brand), sandbox.url), folder, {
    showConfirm: async (text) => questions.push(text) > 1, // declines only the first question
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
  set(owing, { domain: world.add({ name: 'owing.com' }).name });
  set([...world.auctions.values()][0]!, { domain: 'auction.com' });
  world.add({ name: 'unpaid.com', state: 100 });
  world.add({ name: NAME, registered: Date.now() - 99 * DAY });
  world.trader.balance = 1e10;
  const listing = [...world.listings.values()].find(
    ({ state, seller }) => state === 'on sale' && seller !== world.trader.uid,
  )!;
  set(listing, { domain: 'sale.example', hidden: false, price: 100 });
  world.add({ name: 'sale.example', owner: listing.seller });
  for (const name of Object.keys(ORDERS))
    (endpoints as Record<string, unknown>)[calls[name]!.path] = (_: unknown, form: Form) => accept(form);
});
afterEach(() => {
  leave();
  vi.restoreAllMocks();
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
  /** The texts that the app has shown since the taps. */
  said: string[] = [];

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
        entry = shown;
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
    await order.type?.(visit.logic as never);
    return visit;
  }

  /** Taps the buttons of the pages, and waits until nothing more happens. */
  async send(taps = 1): Promise<void> {
    this.said = mockDialogs(...(this.order.answers ?? YES));
    let { logic, entry }: { logic: Logic; entry: Entry | undefined } = this;
    const steps = this.order.taps ?? [submit];
    for (const [place, step] of steps.entries()) {
      const count = place === steps.length - 1 ? taps : 1;
      const act = async () => Promise.all(Array.from({ length: count }, () => step(logic as never)));
      const next = await follow(entry, () => act().catch((error: unknown) => this.said.push(String(error))));
      if (!next) return;
      [entry, logic] = [next, logicOf(next)!];
      if (place < steps.length - 1) await prepare(logic);
    }
    const { run: own, args } = logic as { readonly run?: Running; readonly args?: Running };
    while (own?.isRunning || args?.isRunning) await sleep(1);
  }

  /** Taps the buttons, and waits for `event`. Throws if the taps end before it, because then they have sent no order. */
  async sendUntil(event: Promise<void>): Promise<void> {
    const ended = this.send().then(() => {
      throw new Error(`The taps have sent no order. The app has shown: ${this.said.join(' / ')}`);
    });
    await Promise.race([event, ended]);
  }

  /** Taps the buttons, and waits until the server has handled the order. Its reply waits until the test releases it. */
  async sendHeld(path: string, fault?: Fault): Promise<HeldReply> {
    expectFaults(this.order, path);
    const held = sandbox.holdReply(path, fault);
    await this.sendUntil(held.done);
    return held;
  }
}

type Running = Partial<BatchRun<never, never>>;

/** Runs a tap. Returns the page that opens, or undefined if no page opens. */
async function follow(before: Entry | undefined, act: () => Promise<unknown>): Promise<Entry | undefined> {
  const over = new AbortController();
  void act().finally(() => over.abort());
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

/**
 * The request fields with prices, terms and remarks. They never identify an order, so an `idempotencyKey` must not
 * contain them.
 */
const TERMS = 'bjqian fzid jg nian qian qianlb qkjx qr sm syyhq tongyi ty zffs'.split(' ');

/** Returns an order for the same item, with other terms and in upper case. */
function withOtherTerms(request: ApiRequest): ApiRequest {
  const fields = Object.entries(request.fields).map(([name, value]) => [
    name,
    typeof value === 'string' ? value.toUpperCase() : value,
  ]);
  const terms = TERMS.map((name) => [name, '2']);
  return { ...request, fields: Object.fromEntries([...fields, ...terms]) };
}

/** From now on, `replace` handles the orders that pages send to `path`. Ends with `vi.restoreAllMocks()`. */
function replaceOrders(path: string, replace: (request: ApiRequest, send: Send) => Promise<Reply>): void {
  const { send } = client;
  const sending: Send = (request) =>
    request.path === path && isOrder(request) ? replace(request, send) : send(request);
  vi.spyOn(client as Record<string, unknown>, 'send', 'get').mockReturnValue(sending);
}

/**
 * Calls `act` when a page begins to send an order to `path`. A batch first waits for the running orders for its items.
 */
async function whenOrdered(path: string, act: () => void): Promise<void> {
  replaceOrders(path, (request, send) => {
    act();
    return send(request);
  });
  const guard = await client.orderGuard();
  const confirmRepeats = guard.confirmRepeats.bind(guard);
  vi.spyOn(guard, 'confirmRepeats').mockImplementation((...args) => {
    act();
    return confirmRepeats(...args);
  });
}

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

/** The user leaves a page whose order waits for the reply to an earlier order. */
const leaveWaiting =
  (reply?: Fault): Situation =>
  async (order, path) => {
    const held = await (await Visit.fill(order)).sendHeld(path, reply);
    leave();
    const other = await Visit.fill(order);
    const waiting = new Promise<void>((done) => void whenOrdered(path, done));
    await other.sendUntil(waiting);
    await flushTasks();
    leave();
    held.release();
    await flushTasks();
    vi.restoreAllMocks();
  };

/** The steps of each situation: after the order, or while the order is running. `USUAL` has their results. */
const SITUATIONS: Readonly<Record<keyof Results, Situation>> = {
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
  // The same page is open twice, and both were filled in before the order was sent.
  below: async (order) => {
    const other = await Visit.fill(order);
    await (await Visit.fill(order)).send();
    stack.close((entry) => entry !== other.entry);
    await other.send();
  },
  // The user taps the button three times quickly.
  taps: async (order) => {
    await (await Visit.fill(order)).send(3);
  },
  // The order waits for the reply to an earlier order. The user leaves the page, and then the server refuses the earlier
  // order, or accepts it.
  waiting: leaveWaiting({ refuse: '余额不足' }),
  waitingDone: leaveWaiting(),
  // The user leaves the page, and then the server demands a captcha.
  demanded: async (order, path) => {
    const held = await (await Visit.fill(order)).sendHeld(path, CAPTCHA);
    leave();
    held.release();
    await flushTasks();
  },
  // The user leaves the page of a running order, and starts the same order again. The reply to the first order arrives
  // while the question of the second one is open. Then another dialog opens above the page.
  question: async (order, path) => {
    const held = await (await Visit.fill(order)).sendHeld(path);
    leave();
    const afterReply = (answer: unknown) => async () => {
      held.release();
      await flushTasks();
      void stack.show('dialog', () => undefined);
      return answer;
    };
    const other = await Visit.fill({ ...order, answers: (order.answers ?? YES).map(afterReply) });
    // Pages without a question send the second order while the first one is running.
    await whenOrdered(path, () => void flushTasks().then(held.release));
    await other.send();
    vi.restoreAllMocks();
  },
  // The user types and sends the same order again on purpose.
  success: after(),
  refusal: after({ refuse: '余额不足' }),
  captcha: after(CAPTCHA),
  // The reply to an order is lost. Then another page sends an order for the same item, but with other terms and another
  // spelling. The user declines. Then they try again, and agree.
  terms: async (order, path) => {
    const visit = await Visit.fill(order);
    let sendOther!: () => Promise<unknown>;
    replaceOrders(path, (request, send) => {
      sendOther = () => send({ ...withOtherTerms(request), tap: new Tap(), signal: undefined });
      return send(request);
    });
    const held = await visit.sendHeld(path, { loseReply: true });
    leave();
    held.release();
    await flushTasks();
    await expect(sendOther()).rejects.toThrow(Cancelled);
    await sendOther();
    expect(questions).toEqual(Array(2).fill(expect.stringContaining('可能已经成功')));
    vi.restoreAllMocks();
  },
  // The reply is lost. Then the user changes the language, and types and sends the same order again.
  lost: async (order, path) => {
    const visit = await Visit.fill(order);
    expectFaults(order, path, { loseReply: true });
    await visit.send();
    await loadLanguage('zh-HK');
    await again(order, path).finally(() => loadLanguage('zh-CN'));
  },
  // The app is killed before the reply comes.
  killed: async (order, path) => {
    await start(order.brand);
    const held = await (await Visit.fill(order)).sendHeld(path);
    leave();
    await start(order.brand, folder);
    questions.length = 0;
    await again(order, path);
    held.release();
  },
};

/** Whether the request is the order itself, and not a validation request with the same path. */
const isSent = (form: Form) =>
  form.yz !== '1' && Object.keys(form).some((field) => !/^(?:time|kv_app_\w+)$/.test(field));

test.each(Object.entries(ORDERS))(
  'in each situation, %s is sent only as often as `USUAL` and its `exceptions` say',
  async (name, order) => {
    const { path } = calls[name]!;
    const sent = () => sandbox.formsOf(path).filter(isSent).length;
    const found: Record<string, string> = {};
    await start(order.brand);
    for (const [situation, act] of Object.entries(SITUATIONS)) {
      const before = sent();
      questions.length = 0;
      await act(order, path);
      leave();
      found[situation] = `${sent() - before}${'?'.repeat(questions.length)}`;
    }
    expect(found).toEqual({ ...USUAL, ...order.exceptions });
  },
);

test.each(Object.entries(ORDERS))(
  'if the user leaves the page before the reply to %s, the app still says that the order is done',
  async (name, order) => {
    await start(order.brand);
    const visit = await Visit.fill(order);
    const held = await visit.sendHeld(calls[name]!.path);
    const before = visit.said.length;
    let isBatchReported = false;
    batchEndedInBackground.subscribe(() => (isBatchReported = true));
    leave();
    void stack.show('page', () => undefined); // the app always shows a page
    held.release();
    const isSaid = () => visit.said.slice(before).some((text) => text !== String(new Cancelled()));
    await expect.poll(() => isBatchReported || isSaid()).toBe(true);
  },
);

// --- The rules for new calls ---

/**
 * Returns the names of all calls in `src/api` whose source code matches `which`. The source code of a call begins with
 * its name.
 */
function callNames(which: RegExp): readonly string[] {
  const files = readdirSync('src/api', { recursive: true, encoding: 'utf8' });
  const sources = files.filter((name) => /(?<!\.test)\.ts$/.test(name));
  const code = sources.map((name) => readFileSync(`src/api/${name}`, 'utf8')).join('\n');
  const calls = code.split(/^(?:export )?const /m);
  return calls
    .filter((each) => which.test(each))
    .map((each) => /^\w+/.exec(each)![0])
    .sort();
}

/**
 * The names of calls that need no `idempotencyKey`: they only read, check or upload something, or send a verification
 * code.
 */
const READ_ONLY = /^(?:get|find|filter|check|is|download|upload|verify)[A-Z]|^send\w+(?:Code|Proof)$/;
/**
 * Other calls without an `idempotencyKey`. Some prove who the user is, and some report something that may be reported
 * twice. `openSorviOrder` only opens the page on which the user pays.
 */
const OTHERS =
  'beginFaceCheck endFaceCheck openSorviOrder prepareKey reportInstallation reportRemoval signInByKey';

test('every call that changes something has an `idempotencyKey`, and each order is in `ORDERS`', () => {
  const orders = callNames(/= call\([^]*idempotencyKey: \[/); // the key of an order is a list of fields
  expect(orders, 'add each new order to `ORDERS`').toEqual(Object.keys(ORDERS).sort());
  const silent = callNames(/^\w+ = call\((?![^]*\bidempotencyKey: )/);
  expect(
    silent.filter((name) => !READ_ONLY.test(name)),
    'a call that changes something needs an `idempotencyKey`, and any other call a name that matches `READ_ONLY`',
  ).toEqual(OTHERS.split(' '));
});

import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { int, type JsonObject, text } from '#/base/record';
import { recordsChanged } from '#/base/topics';
import { stack } from '#/navigation';
import * as client from '#/network/client';
import type { ApiRequest, Reply } from '#/network/request';
import { EndedReleasesLogic } from '#/pages/auction_releases/ended_releases_page';
import { RunningReleasesLogic } from '#/pages/auction_releases/running_releases_page';
import { WaitingReleasesLogic } from '#/pages/auction_releases/waiting_releases_page';
import { AllAuctionsLogic } from '#/pages/auctions/all_auctions_page';
import { AllDropsLogic } from '#/pages/backorders/all_drops_page';
import { CollectedDropsLogic } from '#/pages/backorders/collected_drops_page';
import { MyBackordersTabLogic } from '#/pages/backorders/my_backorders_tab';
import { ReminderListLogic } from '#/pages/backorders/reminder_list_page';
import { MyBidsLogic } from '#/pages/bids/my_bids_page';
import { DnsTemplateManageLogic } from '#/pages/dns/dns_template_manage_page';
import { DomainRecordsLogic } from '#/pages/dns/domain_records_tab';
import { NameServerSetListLogic } from '#/pages/dns/name_server_set_list_page';
import { CouponListLogic } from '#/pages/funds/coupon_list_page';
import { AllListingsLogic } from '#/pages/market/all_listings_page';
import { OffersMadeLogic } from '#/pages/offers/offers_made_page';
import { OffersReceivedLogic } from '#/pages/offers/offers_received_page';
import { CollectedDomainsLogic } from '#/pages/portfolio/collected_domains_page';
import { FollowedListingsLogic } from '#/pages/portfolio/followed_listings_page';
import { GroupManageLogic } from '#/pages/portfolio/group_manage_page';
import { MyDomainsLogic } from '#/pages/portfolio/my_domains_page';
import { RemarkManageLogic } from '#/pages/portfolio/remark_manage_page';
import { DomainPushReceivedLogic } from '#/pages/push/received_pushes';
import { RegistrantTemplateManageLogic } from '#/pages/registrants/registrant_template_manage_page';
import { SavedSearchManageLogic } from '#/pages/search/saved_search_manage_page';
import { MyListingsLogic } from '#/pages/selling/my_listings_page';
import { SettlementListLogic } from '#/pages/settlement/settlement_list_page';
import { SettlementOrderSelectLogic } from '#/pages/settlement/settlement_order_select_page';
import { CollectedShopListLogic } from '#/pages/shops/collected_shop_list_page';
import { TransferInListLogic } from '#/pages/transfers/transfer_in_list_page';
import { TransferOutListLogic } from '#/pages/transfers/transfer_out_list_page';
import { isForeground } from '#/platform/device';
import type { PagedList } from '#/state';
import { readSettings } from '../host/settings';
import { openDevice } from './device';
import { openPage, PAGE } from './open_page';

// Tests whether each list keeps its selected rows, typed amounts and scroll position when it reloads.

const COUNT = 1000;
/** The index of the row that the user changes. */
const CHANGED = 900;

/** Every list shows at least one of these values in its rows. */
const CHANGE: JsonObject = {
  bz: 'new',
  sj: 'new',
  scsj: 'new',
  mc: 'new',
  name: 'new',
  sm: 'new',
  zjt: 'new',
  jg: '7',
  qian: '7',
};

/** A server on which all lists have the same 1,000 rows. */
class Server {
  private rows: readonly JsonObject[] = [];

  constructor(own: JsonObject = {}) {
    this.rows = Array.from({ length: COUNT }, (_, i) => this.row(i, own));
    const module: { readonly send: unknown } = client;
    vi.spyOn(module, 'send', 'get').mockReturnValue((request: ApiRequest) => this.send(request));
  }

  private row(i: number, own: JsonObject): JsonObject {
    const ym = `${i}.example`;
    return { id: `${i + 5000}`, ym, ymlb: ym, yhq: `c${i}`, uid: `${i + 5000}`, qian: '0', push: 1, ...own };
  }

  private async send({ fields }: ApiRequest): Promise<Reply> {
    const size = int(fields.limit ?? fields.psize) || COUNT;
    const start = ((int(fields.page) || 1) - 1) * size;
    const json = { code: 1, count: this.rows.length, data: this.rows.slice(start, start + size) };
    return { code: 1, msg: '', json, headers: [] };
  }

  change(i: number, change: JsonObject): void {
    this.rows = this.rows.map((row, at) => (at === i ? { ...row, ...change } : row));
  }
}

type AnyLogic = ReturnType<typeof openPage>['logic'];
type Row = Readonly<Record<string, unknown>>;

/** Returns a function that opens `Page`, and returns the list that `read` takes from the page's logic. */
const on =
  <Args, Logic extends AnyLogic>(
    Page: new (args: Args, entry: never) => Logic,
    args: Args,
    read: (logic: Logic) => unknown,
  ) =>
  () =>
    read(openPage<Args, Logic>(Page as never, args).logic) as PagedList<Row, unknown>;

beforeAll(async () => {
  await openDevice(readSettings('korvan'));
});
afterEach(() => {
  stack.close(() => true);
  vi.restoreAllMocks();
});

const BACKORDERS = { status: '', title: '', hasBudgets: () => false };

/** The lists, and the values that their rows need so that they can be selected. */
const LISTS: [string, () => PagedList<Row, unknown>, JsonObject?][] = [
  ['my domains', on(MyDomainsLogic, 0, ({ tabs }) => tabs.logic.domains)],
  ['my listings', on(MyListingsLogic, { data: 0 }, ({ tabs }) => tabs.logic.sales)],
  ['my backorders', () => new MyBackordersTabLogic(BACKORDERS, PAGE).orders as never],
  ['my auctions', on(MyBidsLogic, 0, ({ tabs }) => tabs.logic.auctions)],
  ['all drops', on(AllDropsLogic, undefined, ({ drops }) => drops)],
  ['all auctions', on(AllAuctionsLogic, undefined, ({ auctions }) => auctions)],
  ['all listings', on(AllListingsLogic, {}, ({ listings }) => listings)],
  ['reminders', on(ReminderListLogic, undefined, ({ reminders }) => reminders)],
  ['collected domains', on(CollectedDomainsLogic, undefined, ({ domains }) => domains)],
  ['collected drops', on(CollectedDropsLogic, undefined, ({ domains }) => domains)],
  ['followed listings', on(FollowedListingsLogic, undefined, ({ listings }) => listings)],
  ['received offers', on(OffersReceivedLogic, undefined, ({ offers }) => offers)],
  ['sent offers', on(OffersMadeLogic, undefined, ({ offers }) => offers)],
  ['received pushes', on(DomainPushReceivedLogic, undefined, ({ pushes }) => pushes)],
  ['transfers in', on(TransferInListLogic, undefined, ({ transfers }) => transfers)],
  ['transfers out', on(TransferOutListLogic, undefined, ({ requests }) => requests), { qxok: 1 }],
  ['waiting releases', on(WaitingReleasesLogic, undefined, ({ releases }) => releases)],
  ['running releases', on(RunningReleasesLogic, undefined, ({ releases }) => releases)],
  ['ended releases', on(EndedReleasesLogic, {}, ({ releases }) => releases)],
  ['orders to settle', on(SettlementListLogic, {}, ({ orders }) => orders), { jstd: '0' }],
  [
    'orders for a payout',
    on(SettlementOrderSelectLogic, { jsyebt: '', method: '', huilv: '' }, ({ orders }) => orders),
    { jstd: '0' },
  ],
  ['coupons', on(CouponListLogic, undefined, ({ tabs }) => tabs.logic.coupons)],
  ['collected shops', on(CollectedShopListLogic, undefined, ({ shops }) => shops)],
  ['groups', on(GroupManageLogic, undefined, ({ groups }) => groups)],
  ['remarks', on(RemarkManageLogic, undefined, ({ remarks }) => remarks)],
  ['saved searches', on(SavedSearchManageLogic, undefined, ({ searches }) => searches)],
  ['registrant templates', on(RegistrantTemplateManageLogic, undefined, ({ templates }) => templates)],
  ['DNS records', on(DomainRecordsLogic, 'a.example', ({ records }) => records)],
  ['DNS templates', on(DnsTemplateManageLogic, undefined, ({ templates }) => templates)],
  ['name servers', on(NameServerSetListLogic, undefined, ({ sets }) => sets)],
];
/** The lists that keep the selection after pull-to-refresh. */
const KEPT = ['collected drops', 'DNS templates', 'name servers'];

test.each(LISTS)(
  'the list "%s": only pull-to-refresh clears the selection and the typed amounts, and goes back to the first page',
  async (name, open, own) => {
    const server = new Server(own);
    const list = open();
    const leave = list.observe(() => true);
    await expect.poll(() => list.rows.length).toBeGreaterThan(0);
    while (list.hasMore) await list.loadMore();
    const last = list.rows.at(-1)!;
    list.selection.toggleAll();
    list.selection.type('5000', last);
    const state = () => [list.rows.length, list.selection.selected.length, list.selection.amountOf(last)];
    expect(state()).toEqual([COUNT, COUNT, '5000']);

    isForeground.value = false;
    isForeground.value = true;
    await list.refresh();
    expect(state(), 'after the return from another app').toEqual([COUNT, COUNT, '5000']);

    recordsChanged.publish({ targets: new Set(), isFinal: true });
    await list.refresh();
    expect(state(), 'after a refusal').toEqual([COUNT, COUNT, '5000']);

    const before = list.rows[CHANGED]!;
    const target = text(before.yhq || before.uid || before.id || before.ym);
    server.change(CHANGED, CHANGE);
    recordsChanged.publish({ targets: new Set([target]), isFinal: true });
    await list.refresh();
    expect(state(), 'after an order for one row').toEqual([COUNT, COUNT - 1, '5000']);
    expect(list.rows[CHANGED], 'the changed row was loaded again').not.toEqual(before);

    await list.pull();
    if (KEPT.includes(name)) expect(state(), 'after pull-to-refresh').toEqual([COUNT, COUNT - 1, '5000']);
    else
      expect([list.rows.length <= 50, ...state().slice(1)], 'after pull-to-refresh').toEqual([
        true,
        0,
        undefined,
      ]);
    leave();
  },
);

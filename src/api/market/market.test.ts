/*
 * Pins down the requests of the market calls and the way listing data is read. `captureRequests`
 * runs a call and returns its request as one line, the path followed by the fields, so a changed
 * name, value or field order fails the comparison. The tests of the predicates parse raw data with
 * `Listing` or `ListingDetail` first, so they cover the parsing and the rule together.
 */
import { expect, test, vi } from 'vitest';
import { savedSearchesChanged } from '#/base/topics';
import { captureRequests } from '../../../tests/capture_requests';
import { buyListing, getListingsForOffers, getListingsToBuy } from './buying';
import {
  canAskBroker,
  canMakeOffer,
  hasExpectedPrice,
  isOfferOpen,
  isOfferRefused,
  ListingDetail,
  offeredAmount,
} from './details';
import { getListings, Listing, saveListingSearch, takesOffers } from './listings';

// In the first row, the filter is spread after the defaults of `getListings`: its `fs` replaces
// "app" but keeps the third place, and `gjz_cha` is added at the end.
test.each([
  [
    () => getListings({ page: 1, limit: 15 }, { gjz_cha: 'a', fs: 'x' }),
    'ykj/get_list_app page=1 psize=15 fs=x gjz_cha=a',
  ],
  [() => getListingsToBuy(['a.cn', 'a.cn'], 'ym'), 'ykj/get_buyinfo ym[0]=a.cn ym[1]=a.cn'],
  [() => buyListing('7', '80'), 'ykj/buy id=7 jg=80'],
  [() => buyListing('7', '80', 0), 'ykj/buy id=7 jg=80 tongyi=0'],
  [() => getListingsForOffers(['a.cn', 'b.cn|30']), 'ykj/pl_kj gjz_cha=a.cn\nb.cn|30 gmfs=2 psize=2'],
])('the call %s sends the request %s', async (run, sent) => {
  expect(await captureRequests(run)).toBe(sent);
});

// The subscription comes before the call, so that a publication during the call is counted.
test('saving a search publishes savedSearchesChanged', async () => {
  const news = vi.fn();
  savedSearchesChanged.subscribe(news);
  expect(await captureRequests(() => saveListingSearch({ mc: '短' }))).toBe('ykj/diy_add mc=短');
  expect(news).toHaveBeenCalledOnce();
});

test("a stored listing is read unchanged, except that an empty public seller id (`mjid`) is replaced by the seller's account id (`sid`)", () => {
  const stored = {
    mjid: '31',
    sid: '20',
    dpurl: 'd',
    pg_clt: '',
    dx_fs: '1',
    jj: '3数字',
    cd: 3,
    gz: 1,
    ym: '123.cn',
    mj_sj: '',
    dqsj: '2027-01-31',
    id: 7,
    lx: 2,
    jg: '1200',
    lxtxt: '数字',
    jj_icon2: ['bd'],
  };
  // Comparing JSON text also compares the order of the keys, so `stored` lists its fields in the
  // order of the `Listing` record.
  expect(JSON.stringify(Listing.parse(stored))).toBe(JSON.stringify(stored));
  expect(Listing.parse({ ...stored, mjid: '' }).mjid).toBe('20');
});

// 20 is the lowest price that takes offers. A price without a number takes none, and "10,000.00"
// is read as ten thousand despite the comma. For the guarantee "3", `takesOffers` and
// `canMakeOffer` differ.
test.each([
  // Each row has the price, the guarantee `dx_fs`, and the results of `takesOffers`, `canMakeOffer` and `canAskBroker`.
  ['20', '1', [true, false, false]],
  ['20.50', '0', [true, true, false]],
  ['100.00', '2', [false, false, false]],
  ['100.00', '3', [false, true, false]],
  ['12.5', '0', [false, false, false]],
  ['保密', '0', [false, false, false]],
  ['10,000.00', '0', [true, true, true]],
])(
  'takesOffers(), canMakeOffer() and canAskBroker() for the price %s and the guarantee %s return %j',
  (price, dx_fs, can) => {
    // The same price goes into `qian` here and into `jg` for `Listing`, because the two records
    // name it differently.
    const details = ListingDetail.parse({ qian: price, dx_fs, zt: '0', ym: 'a.cn' });
    expect([
      takesOffers(Listing.parse({ jg: price, dx_fs })),
      canMakeOffer(details),
      canAskBroker(details),
    ]).toEqual(can);
  },
);

// The state only counts in a reply with code 1, but the amount "30" is read even with code 0. An
// expected price of 0.50 doesn't count as one, while 50.00 does.
test.each([
  [undefined, [false, false, false, '']],
  [{ code: 0, data: { zt: '0', qian: '30' } }, [false, false, false, '30']],
  [{ code: 1, data: { zt: 0, qian: 30 } }, [true, false, false, '30']],
  [{ code: 1, data: { zt: '1', jyzt: '6', qian: '30', mj_yxqian: '0.50' } }, [false, true, false, '30']],
  [{ code: 1, data: { zt: '1', jyzt: '6', qian: '30', mj_yxqian: '50.00' } }, [false, true, true, '30']],
  [{ code: 1, data: [] }, [false, false, false, '']],
])('for the user’s offer %j, the state and the amount are read as %j', (kanjia, found) => {
  const details = ListingDetail.parse({ kanjia });
  expect([
    isOfferOpen(details),
    isOfferRefused(details),
    hasExpectedPrice(details),
    offeredAmount(details),
  ]).toEqual(found);
});

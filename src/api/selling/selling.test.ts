/*
 * Checks how the calls for listings, purchases, shops, offers and collected domains turn typed
 * arguments into request fields, and how drafts and shops are parsed. The drafts in `rows` and the
 * parsed `shop` are built once and shared, so tests copy them instead of changing them. The table
 * compares complete request texts, and the later tests cover rules that a request text doesn't
 * show.
 */
import { expect, test } from 'vitest';
import { captureRequests } from '../../../tests/capture_requests';
import { entrustPurchase } from '../broker';
import { setOfferSettings } from '../offers';
import { clearCollectedDomains, uncollectDomains } from '../portfolio/collection';
import { OwnShop, signShopContract, updateShop } from '../shops/own_shop';
import { HiddenFacts } from '../shops/seller_credit';
import {
  getListingDrafts,
  ListingDraft,
  LONG_SELL,
  mustKeepGuarantee,
  publishListings,
  updateListings,
} from './publish';
import { getBoughtDomains, getMyListings } from './sales';

const paging = { page: 2, limit: 20 };
const ymlb = ['a.cn', 'b.cn'];
/**
 * The two drafts fill different fields, so that each column is also tested with a gap. Parsing
 * turns the numeric ids into texts and the group ids "3,4" into "3|4".
 */
const rows = [
  { id: 7, ym: 'a.cn', qian: '1,200', jj: '好,短', period: LONG_SELL, dx_fs: '2', bjsj: '2027-01-31' },
  { id: 8, ym: 'b.cn', qian: '80.5', zu: '9', zuid: '3,4', sxf_cd: ' 1', dx_uid: '0' },
].map(ListingDraft.parse);
/**
 * Each field is a column with one entry per draft, separated by ",", and a gap keeps its place:
 * `cbqian=,9` means that only the second draft has a cost. Commas inside values therefore have to
 * go: the price "1,200" becomes 1200, and the description gets a full-width comma. A missing
 * `dx_fs` is sent as 0, and " 1" is trimmed.
 */
const published =
  'chkagreement=1 ym=a.cn,b.cn qian=1200,80.5 jssj=9999, jj=好，短, cbqian=,9 dx_uid=,0 sxf_cd=,1 dx_fs=2,0 bjsj=2027-01-31, zuid=,3|4';
const applicant = { xm: '李', xb: '1', sj: '138', qq: '', sm: '' };
const shop = OwnShop.parse({
  dpmc: '店',
  dpgg: '公告',
  csjl: 1,
  dpycsz: { dpid: '1', mjid: 1, mjxy: 0 },
  gluid: '1|2 3，4',
});

// Auction drafts with `pmlx` "tessly" send the domains as one text with line breaks, other drafts
// as indexed fields. In the rows for `getMyListings`, empty search words are still sent as
// `gjz_cha=`, but omitted ones are not. Sorting sold listings by price uses `wtqian` instead of
// `qian`.
test.each([
  [
    () => getListingDrafts({ xgfs: '1', czfs: '1', fzid: '5', csfs: '2', ymlb, dx_uid: '9' }),
    'user_ym/ykj_fabu_yz xgfs=1 czfs=1 fzid=5 csfs=2 ymlb[0]=a.cn ymlb[1]=b.cn dx_uid=9',
  ],
  [
    () => getListingDrafts({ xgfs: '1', czfs: '1', csfs: '3', ymlb, pmlx: 'tessly' }),
    'user_ym/ykj_fabu_yz xgfs=1 czfs=1 csfs=3 ymlb=a.cn\nb.cn pmlx=tessly',
  ],
  [
    () => getListingDrafts({ xgfs: '2', czfs: '2', ids: ['7'] }),
    'user_ym/ykj_fabu_yz xgfs=2 czfs=2 ids[0]=7',
  ],
  [() => publishListings(rows), `user_ym/ykj_add ${published}`],
  [() => updateListings(rows, { isSynPut: false }), `user_ym/ykj_edit ${published} id=7,8`],
  [() => updateListings(rows, { isSynPut: true }), `user_ym/ykj_edit ${published} id=7,8 fabu=1`],
  [() => getMyListings(paging, { status: 'ON_SOLD_OUT' }), 'user_ym/ykj_list page=2 limit=20 fs=2'],
  [
    () => getMyListings(paging, { status: 'ON_SOLDED', words: '', filter: { ymcd: 3 }, ascending: false }),
    'user_ym/ykj_list page=2 limit=20 fs=1 gjz_cha= ymcd=3 order=desc field=wtqian',
  ],
  [
    () => getBoughtDomains(paging, { sou: 'a' }),
    'user_ym/ykj_oklist page=2 limit=20 sou=a field=mj_sj order=',
  ],
  [
    () => updateShop({ ...shop, dpycsz: shop.dpycsz! }),
    'user_ym/dianpu_edit dpmc=店 dplogo= dpjj=公告 csjl=1 sfkf=0 gluid=1|2 3，4 dxtx= px=0 jgbl= kjbl= chkagreement=1 kjzuidj= szyc[2]=3 szyc[5]=6',
  ],
  [
    () => signShopContract({ qylx: '1', yqm: '', isUpgrade: true }),
    'user_main/sq_ktdp qylx=1 yqm= chkagreement=1 shengji=1',
  ],
  [
    () => signShopContract({ qylx: '1', yqm: 'K', isUpgrade: false, jiekuan: '0' }),
    'user_main/sq_ktdp qylx=1 yqm=K chkagreement=1 jiekuan=0',
  ],
  [() => setOfferSettings({ kjbl: '80' }), 'user_ym/dianpu_xgset kjbl=80'],
  [
    () => entrustPurchase({ ...applicant, ym: 'a.cn', bjqian: '500', sfyy: false, sflx: true }),
    'user_ym/zj_add ym=a.cn bjqian=500 sfyy=0 sflx=1 xm=李 xb=1 sj=138 qq= sm= chkagreement=1',
  ],
  [() => uncollectDomains(['a.cn']), 'user_main/mysc_qing ym[0]=a.cn'],
  [() => clearCollectedDomains(), 'user_main/mysc_qing'],
])('the call %s sends the request %s', async (run, sent) => {
  expect(await captureRequests(run)).toBe(sent);
});

// `clearCollectedDomains` sends the same path without any `ym`. A request with an empty list of
// names would look exactly like it, so `uncollectDomains` must send nothing, even if the names are
// only blanks.
test('uncollectDomains() with no domain names sends no request', async () => {
  expect(await captureRequests(() => uncollectDomains([]))).toBe('');
  expect(await captureRequests(() => uncollectDomains(['', ' ']))).toBe('');
});

test('if the user changes the price in a listing draft, the draft stores both the new and the original price', () => {
  const [row] = rows;
  // The copy carries `originalPrice` "1,200" from the first parse. `ListingDraft` prefers that
  // stored value to `qian`, so parsing again with "900" doesn't overwrite it.
  const changed = { ...row, qian: '900', jj: '', originalDescription: '' };
  expect(ListingDraft.parse(changed)).toMatchObject({
    qian: '900',
    originalPrice: '1,200',
    originalDescription: '',
  });
});

test('a new price guarantee can be removed from a listing draft, but not a guarantee that the listing already has', () => {
  // Code "3" without the flag is an existing guarantee and stays locked. Code 2 is a guarantee
  // too, but `isNewGuarantee` unlocks it. Code "0" is no guarantee, so there is nothing to keep.
  const lock = (row: object) => mustKeepGuarantee(ListingDraft.parse({ ...row }));
  expect([{ dx_fs: '3' }, { dx_fs: 2, isNewGuarantee: true }, { dx_fs: '0' }].map(lock)).toEqual([
    true,
    false,
    false,
  ]);
});

test("if the list of a shop's hidden facts is empty, the shop hides nothing", () => {
  // An empty array in place of the object has to give the same result as an object without fields.
  expect(OwnShop.parse({ dpycsz: [] }).dpycsz).toEqual(HiddenFacts.parse({}));
});

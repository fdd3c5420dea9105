/*
 * Checks both directions of the offer calls: how arguments become request fields, and how the
 * codes of a parsed `Offer` decide which actions, remaining times and colours the user sees. The
 * requests are compared as text, so a field that must be left out may not appear even with an
 * empty value.
 */
import { expect, test } from 'vitest';
import { offerTone } from '#/pages/offers/offer_list';
import { captureRequests } from '../../tests/capture_requests';
import {
  answerOffer,
  canBeAnswered,
  canBePaid,
  getReceivedOffers,
  hasReason,
  makeOffer,
  makeOffers,
  Offer,
  timeToAnswer,
  timeToPay,
} from './offers';
import { getFollowedListings } from './portfolio/follows';

const paging = { page: 1, limit: 20 };
/**
 * The batch request joins each column with commas, so commas inside a value would shift the
 * entries. "1,200" is therefore sent as 1200, and "a,b" with a full-width comma. The empty second
 * remark still leaves its separator, which keeps the columns equally long.
 */
const offers = [
  { id: '7', ym: 'a.cn', qian: '1,200', sm: 'a,b' },
  { id: '8', ym: 'b.cn', qian: '30', sm: '' },
];

test.each([
  [() => makeOffer('7', '30'), 'ykj/addkj tongyi=1 id=7 jg=30'],
  [() => makeOffer('7', '30', '2'), 'ykj/addkj tongyi=1 id=7 jg=30 ty=2'],
  [() => makeOffers(offers), 'ykj/pl_addkj idlb=7,8 qianlb=1200,30 ymlb=a.cn,b.cn smlb=a，b,'],
  [() => answerOffer('7', { tongyi: '1' }), 'user_ym/kjzt id=7 tongyi=1'],
  [() => answerOffer('7', { yxqian: '' }), 'user_ym/kjzt id=7'],
  [
    () => getReceivedOffers(paging, { jyzt: '3', from: '2026-03-01', to: '2026-03-09', sou: '' }),
    'user_ym/mylist page=1 limit=20 jyzt=3 sj=2026-03-01_2026-03-09',
  ],
  [() => getFollowedListings(paging, { sou: 'a', zt: '0' }), 'user_ym/ykj_gzlist page=1 limit=20 sou=a zt=0'],
  [
    () => getFollowedListings(paging, { sou: '', zt: '', order: 'asc' }),
    'user_ym/ykj_gzlist page=1 limit=20 zt= order=asc field=qian',
  ],
])('the call %s sends the request %s', async (run, sent) => {
  expect(await captureRequests(run)).toBe(sent);
});

// Missing codes are read as 0, so an empty offer can be answered. With `zt` 1 the offer has ended,
// and `jyzt` 0 no longer allows an answer.
test.each([
  [{}, 'can be answered, link'],
  [{ zt: '1', jyzt: '0' }, 'link'],
  [{ zt: '0', jyzt: '3', czxs: '1', fudqsj: '5天' }, 'to be paid (5天), link'],
  [{ zt: '0', jyzt: '3', czxs: '1' }, 'to be paid, link'],
  [{ zt: 1, jyzt: 6 }, 'refused, content'],
  [{ zt: '1', jyzt: '4' }, 'success'],
])('for an offer with %j, the possible actions and the colour are: %s', (json, says) => {
  const offer = Offer.parse(json);
  // `trim` removes the space that is left when `timeToPay` returns an empty text.
  const found = [
    canBeAnswered(offer) && 'can be answered',
    canBePaid(offer) && `to be paid ${timeToPay(offer)}`.trim(),
    hasReason(offer) && 'refused',
    offerTone(offer),
  ];
  expect(found.filter(Boolean).join(', ')).toBe(says);
});

test('timeToAnswer() returns the remaining time only while the offer is unanswered', () => {
  const left = (jyzt: string) => timeToAnswer(Offer.parse({ jyzt, tydqsj: '2小时' }));
  // Both offers have the same `tydqsj`, so only the state decides whether it is shown.
  expect(['0', '3'].map(left)).toEqual(['2小时', '--']);
});

import { expect, test } from 'vitest';
import { GoldAccountOfferAnswer, levelText } from './membership';

test.each([
  [1, '2099-12-31 23:59:59', ['高级会员', '永久']],
  [1, '2027-01-01 00:00:00', ['高级会员', '到期时间：2027-01-01 00:00:00']],
  [2, '2020-01-01 00:00:00', ['高级会员', '已到期']],
  [3, '', ['普通会员', '']],
])('levelText() for the membership state %i and the expiry date "%s" returns %j', (hy, hqdqsj, shown) => {
  expect(levelText({ hy, hqdqsj })).toEqual(shown);
});

test('if "data" is empty, the prices of a gold account are read from the top level of the reply', () => {
  const offer = { yqm: 'K8', dllx: [['1', 588, '10年'], ['2']] };
  const read = {
    yqm: 'K8',
    dllx: [
      { lx: '1', qian: '588', time: '10年' },
      { lx: '2', qian: '', time: '' },
    ],
  };
  expect(GoldAccountOfferAnswer.parse({ code: 1, data: offer }).data).toMatchObject(read);
  expect(GoldAccountOfferAnswer.parse({ code: 1, data: null, ...offer }).data).toMatchObject(read);
});

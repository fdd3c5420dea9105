import { expect, test } from 'vitest';
import { sentBy } from '../../tests/sent';
import {
  doBatchKanjia,
  doKanjia,
  doKanjiaRecv,
  endPayTime,
  getMyKanjiaRecvList,
  hasReason,
  hasRecvOperator,
  hasSendPay,
  jyStatusColor,
  MyKanjiaListData,
  restConfirmTime,
} from './offers';
import { getFollowDomainLs } from './portfolio/follows';

const paging = { page: 1, limit: 20 };
const offers = [
  { id: '7', ym: 'a.cn', qian: '1,200', sm: 'a,b' },
  { id: '8', ym: 'b.cn', qian: '30', sm: '' },
];

test.each([
  [() => doKanjia('7', '30'), 'ykj/addkj tongyi=1 id=7 jg=30'],
  [() => doKanjia('7', '30', '2'), 'ykj/addkj tongyi=1 id=7 jg=30 ty=2'],
  [() => doBatchKanjia(offers), 'ykj/pl_addkj idlb=7,8 qianlb=1200,30 ymlb=a.cn,b.cn smlb=a，b,'],
  [() => doKanjiaRecv('7', { tongyi: '1' }), 'user_ym/kjzt id=7 tongyi=1'],
  [() => doKanjiaRecv('7', { yxqian: '' }), 'user_ym/kjzt id=7'],
  [
    () => getMyKanjiaRecvList(paging, { jyzt: '3', from: '2026-03-01', to: '2026-03-09', sou: '' }),
    'user_ym/mylist page=1 limit=20 jyzt=3 sj=2026-03-01_2026-03-09',
  ],
  [
    () => getFollowDomainLs(paging, { sou: 'a', filter: { zt: '0', sou: 'b' } }),
    'user_ym/ykj_gzlist page=1 limit=20 sou=b zt=0',
  ],
])('%s', async (run, sent) => {
  expect(await sentBy(run)).toBe(sent);
});

test.each([
  [{}, 'can be answered, link'],
  [{ zt: '1', jyzt: '0' }, 'link'],
  [{ zt: '0', jyzt: '3', czxs: '1', fudqsj: '5天' }, 'to be paid (5天), link'],
  [{ zt: 1, jyzt: 6 }, 'refused, content'],
  [{ zt: '1', jyzt: '4' }, 'success'],
])('an offer with %j: %s', (json, says) => {
  const offer = MyKanjiaListData.of(json);
  const found = [
    hasRecvOperator(offer) && 'can be answered',
    hasSendPay(offer) && `to be paid ${endPayTime(offer)}`,
    hasReason(offer) && 'refused',
    jyStatusColor(offer),
  ];
  expect(found.filter(Boolean).join(', ')).toBe(says);
});

test('only an offer that waits has time left', () => {
  const left = (jyzt: string) => restConfirmTime(MyKanjiaListData.of({ jyzt, tydqsj: '2小时' }));
  expect(['0', '3'].map(left)).toEqual(['2小时', '--']);
});

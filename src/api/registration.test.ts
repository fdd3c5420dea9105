import { expect, test } from 'vitest';
import { sentBy } from '../../tests/sent';
import { doRegDomain, price as priceOfNew, RespDomainStatusModel } from './registration';
import { price, renewSubmit, RespDomainOutRenewVerifyModel } from './renewal';

const terms = { fzid: '', nian: '2', jk: '3' };

test.each([
  [() => doRegDomain('7', 0, 'a.cn'), 'reg/p_reg ym=a.cn syyhq=0 fzid=7'],
  [() => doRegDomain('7', 1, 'a.cn', { qr: '80' }), 'reg/p_reg ym=a.cn syyhq=1 fzid=7 qr=80'],
  [() => renewSubmit(['a.cn'], terms), 'user_ym/xufei_add fzid= nian=2 jk=3 ym[0]=a.cn'],
  [
    () => renewSubmit(['a.cn', 'b.cn'], terms, { qr: ['', '80'] }),
    'user_ym/xufei_add fzid= nian=2 jk=3 ym[0]=a.cn ym[1]=b.cn qr[0]= qr[1]=80',
  ],
])('%s', async (run, sent) => {
  expect(await sentBy(run)).toBe(sent);
});

test('prices keep their decimals, and no price is none', () => {
  expect(priceOfNew(RespDomainStatusModel.of({ jg: '¥1,200.50' }))).toBe(1200.5);
  expect([12.5, '--', undefined].map((qian) => price(RespDomainOutRenewVerifyModel.of({ qian })))).toEqual([
    12.5,
    undefined,
    undefined,
  ]);
});

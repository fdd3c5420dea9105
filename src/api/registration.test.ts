import { expect, test } from 'vitest';
import { captureRequests } from '../../tests/capture_requests';
import { Availability, registerDomain, registrationPrice as priceOfNew } from './registration';
import { RenewalCheck, renewalPrice, renewDomains } from './renewal';

const terms = { fzid: '', nian: '2', jk: '3' };

test.each([
  [() => registerDomain('7', 0, 'a.cn'), 'reg/p_reg ym=a.cn syyhq=0 fzid=7'],
  [() => registerDomain('7', 1, 'a.cn', { qr: '80' }), 'reg/p_reg ym=a.cn syyhq=1 fzid=7 qr=80'],
  [() => renewDomains(['a.cn'], terms), 'user_ym/xufei_add fzid= nian=2 jk=3 ym[0]=a.cn'],
  [
    () => renewDomains(['a.cn', 'b.cn'], terms, { qr: ['', '80'] }),
    'user_ym/xufei_add fzid= nian=2 jk=3 ym[0]=a.cn ym[1]=b.cn qr[0]= qr[1]=80',
  ],
])('the call %s sends the request %s', async (run, sent) => {
  expect(await captureRequests(run)).toBe(sent);
});

test('priceOfNew() and renewalPrice() keep the decimals of a price', () => {
  expect(priceOfNew(Availability.parse({ jg: '¥1,200.50' }))).toBe(1200.5);
  expect([12.5, '--', undefined].map((qian) => renewalPrice(RenewalCheck.parse({ qian })))).toEqual([
    12.5,
    undefined,
    undefined,
  ]);
});

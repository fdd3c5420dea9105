/*
 * Pins down the exact requests that the calls for accounts, security and site content send, and
 * how a few replies are read. The table runs each call through `captureRequests` and compares the
 * resulting text: the path, then the fields in order. `readReply` covers the other direction, from
 * a given reply to the value that the call returns. The remaining tests check effects beyond the
 * request text: a published address, a refused URL and a lookup in a parsed record.
 */
import { expect, test, vi } from 'vitest';
import { loadSettings, type Settings } from '#/base/settings';
import { signedUp } from '#/base/topics';
import { captureRequests, readReply } from '../../../tests/capture_requests';
import { getMarketChoices, getQuestions, getRegistrationDiscount } from '../contents';
import { checkScannedLink, getNotices } from '../home';
import { registerAccount, resetPassword, sendSmsCode } from '../sign_in/sign_up';
import { bindWechat, fingerprintBinding, SecurityFactors, setSignInCheck } from './factors';
import { requestRemovalAid, setSecurityQuestion } from './protection';

const page = { page: 2, limit: 20 };

// `toBe` compares the whole text, so a renamed, added or reordered field fails its row. An omitted
// argument can leave its field out (`fsfs`, `key`) or send it empty (`re_mm=`), and the rows keep
// the two apart. In the last row, `url` is the Base64 form of the UTF-8 bytes of the address,
// which is why a non-ASCII domain is used.
test.each([
  [
    () => registerAccount({ re_yx: 'a@b.cn', token: 'T', zctongyi: 'on' }),
    'user_zh/p_reg token=T zctongyi=on re_yx=a@b.cn re_mm= re_mm2= re_qq= re_sj= tghm= whatsapp= sjyx=1',
  ],
  [
    () => resetPassword({ step: '1', re_yzm: '8', re_yx: 'a@b.cn' }),
    'user_zh/p_getpass re_yx=a@b.cn re_zhyzm= re_yzm=8 re_mm= re_mm2= step=1',
  ],
  [() => sendSmsCode('138'), 'user_zh/getyzm shouji=138'],
  [() => sendSmsCode('138', '200'), 'user_zh/getyzm shouji=138 fsfs=200'],
  [() => setSignInCheck(true), 'user_zh/jia_dlyz fs=1'],
  [
    () => setSecurityQuestion('谁？', '我', { isOwn: true }),
    'user_main/sz_mbwtda mmbhwt=qt mmbhwt2=谁？ mmbhda=我',
  ],
  [
    () => setSecurityQuestion('谁？', '我', { isOwn: false }),
    'user_main/sz_mbwtda mmbhwt=谁？ mmbhwt2= mmbhda=我',
  ],
  [() => setSignInCheck(false), 'user_zh/jia_dlyz fs=0'],
  [() => bindWechat('1234', { isChange: false }), 'user_wxrz/renzhengqt_ok lx=weixin code=1234 fs='],
  [() => getQuestions(page), 'help/list page=2 limit=20 app=1'],
  [() => getQuestions(page, '转出'), 'help/list page=2 limit=20 app=1 key=转出'],
  [() => getMarketChoices('PX_YKJ'), 'app/get_formjson type=px_ykj'],
  [() => getNotices(), 'news/news_list page=1 limit=4'],
  [() => checkScannedLink('http://国.cn'), 'user_zh/app_ewm_sy url=aHR0cDovL+WbvS5jbg=='],
])('the call %s sends the request %s', async (run, sent) => {
  expect(await captureRequests(run)).toBe(sent);
});

test('after a successful sign-up, registerAccount() publishes the email address of the new account', async () => {
  const news = vi.fn();
  signedUp.subscribe(news);
  // The subscription has to exist before this call, because `news` records only what is published
  // while it is subscribed.
  await captureRequests(() => registerAccount({ re_yx: 'a@b.cn' }), { code: 1 });
  expect(news.mock.calls).toEqual([['a@b.cn']]);
});

test('getRegistrationDiscount() returns 0 if the server sends no number', async () => {
  const discounts: number[] = [];
  // A numeric text and a number both count, while a missing value and a text without a number
  // become 0.
  for (const data of ['0.85', 0.9, undefined, '暂无'])
    discounts.push(await readReply(getRegistrationDiscount, { data }));
  expect(discounts).toEqual([0.85, 0.9, 0, 0]);
});

test('requestRemovalAid() requests the SMS code for unlocking an account, but refuses an address outside of the API server', async () => {
  // The proxy answers every setting with the same address, so the test doesn't depend on which
  // setting holds the API server.
  loadSettings(new Proxy({}, { get: () => 'https://api.example/' }) as Settings);
  expect(
    await captureRequests(() => requestRemovalAid('https://api.example/user_baohu/send_yzm', { fs: 1 })),
  ).toBe('user_baohu/send_yzm fs=1');
  await expect(requestRemovalAid('https://elsewhere.example/user_baohu/send_yzm')).rejects.toThrow(
    'Not a path',
  );
});

test('a fingerprint counts as bound only if its binding has an id', () => {
  // The WeChat binding comes first and has an id of its own, so a lookup that ignored `pt` would
  // find "3" instead of "12". The id "0" stands for "not bound".
  const config = (id: string) =>
    SecurityFactors.parse({
      sf: [
        { pt: 'weixin', id: '3' },
        { pt: 'zhiwen', id },
      ],
    });
  expect(fingerprintBinding(config('12'))?.id).toBe('12');
  expect(fingerprintBinding(config('0'))).toBeUndefined();
  expect(fingerprintBinding(SecurityFactors.parse({}))).toBeUndefined();
});

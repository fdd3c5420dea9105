/*
 * Checks which addresses the app lets a web page open, and which headers and cookies a page gets.
 * The setup stores an account and two session cookies, then the tests call the rules directly,
 * without a web view. They share this signed-in state. The last test ends it, so a test added
 * below it would start signed out.
 */
import { beforeAll, expect, test } from 'vitest';
import { loadSettings } from '#/base/settings';
import { session } from '#/network/client';
import { user } from '#/services/user';
import { currentAccount, knownAccounts } from '#/storage';
import { readSettings } from '../../../host/settings';
import { openSignedInDevice } from '../../../tests/device';
import { cookiesFor, decide, headersFor, secured } from './web_rules';

const API_URL = 'https://api.korvan.example/';

beforeAll(async () => {
  const { sandbox } = await openSignedInDevice();
  sandbox.stop();
  // `cookiesFor` asks the session for the cookies of `settings.API_URL`, so this must be the
  // address under which the cookies are stored below.
  loadSettings({ ...readSettings('korvan'), API_URL });
  // The first cookie has no Domain, so it belongs to the API's host alone. The rules must widen it
  // before a page on m.korvan.example can get it.
  await session.add(API_URL, ['session=7; Path=/; HttpOnly', 'wide=8; Domain=korvan.example; Path=/']);
  await knownAccounts.add({ userId: '7', email: '', appMsgToken: '', suid: '', kfappid: '' });
  await currentAccount.update('7');
  user.isSignedIn = true;
});

test('decide() lets links open web pages and apps, but never scripts, local files or pages written by users', () => {
  // The columns are the address, where it opens, and the address that is then opened. Spaces
  // separate them, so no column may contain one. A row without a third column expects a result
  // without `address`.
  const ways = `
    https://evil.example/?a=http://b.cn     page https://evil.example/?a=http://b.cn
    http://evil.example/                    page http://evil.example/
    http://m.korvan.example/?to=http://b.cn page https://m.korvan.example/?to=http://b.cn
    HTTP://sorvi.example                    page https://sorvi.example
    http://history.example/                 page http://history.example/
    korvan://app/app/shop                   app korvan://app/app/shop
    SORVI://app/app/shop                    app SORVI://app/app/shop
    tel:10086                               system tel:10086
    weixin://dl                             system weixin://dl
    javascript:alert(1)                     nowhere
    JaVaScRiPt:alert(1)                     nowhere
    data:text/html,x                        nowhere
    file:///etc/hosts                       nowhere
    content://media/1                       nowhere
    intent://a#Intent;scheme=http;end       nowhere
    blob:https://korvan.example/1           nowhere
    //evil.example                          nowhere
    https://m.korvan.example/a/csy%5Fdemo?id=1 nowhere
    https://m.korvan.example/csy%5Fdemo/%ff nowhere
    http://                                 nowhere
  `;
  for (const line of ways.trim().split(/\n */)) {
    const [address, to, target] = line.split(/ +/);
    expect([address, decide(address!)]).toEqual([address, target ? { to, address: target } : { to }]);
  }
});

test('only the registrar’s own pages get device headers and cookies, whatever the link requests', async () => {
  const both = { setheader: true, setcookie: true };
  const gets = async (address: string, wishes = {}) => {
    const url = secured(address);
    const [headers, cookies] = await Promise.all([headersFor(url, wishes), cookiesFor(url, wishes)]);
    return [headers.length > 5 && 'headers', cookies.length > 0 && 'cookies'].filter(Boolean).join(' and ');
  };
  expect(await gets('http://m.korvan.example/')).toBe('headers and cookies');
  expect(await gets('https://www.sorvi.example/', both)).toBe('headers and cookies');
  expect(await gets('https://www.sorvi.example/help/1.htm')).toBe('cookies');
  expect(await gets('https://m.korvan.example/help/1.htm')).toBe('headers and cookies');
  // `setcookie` is true by default only if `setheader` is absent, so this one option turns off
  // both.
  expect(await gets('https://m.korvan.example/', { setheader: false })).toBe('');
  expect(await gets('http://history.example/', both), 'the connection is not encrypted').toBe('');
  // The brand's domain appears here as a prefix, as the user name before "@", and without a dot in
  // front. None of these makes the host the registrar's.
  for (const foreign of [
    'evil.example',
    'korvan.example.evil.example',
    'korvan.example@evil.example',
    'xkorvan.example',
  ])
    expect(await gets(`https://${foreign}/`, both)).toBe('');

  const cookies = await cookiesFor('https://m.korvan.example/', {});
  // Expires depends on the clock, so its value is cut out. Only the cookies copied from the
  // session have one; the two marks that follow them don't.
  expect(cookies.map(({ cookie }) => cookie.replace(/Expires=[^;]+/, 'Expires'))).toEqual([
    'session=7; Path=/; Domain=.korvan.example; Expires; HttpOnly; Secure; SameSite=Lax',
    'wide=8; Path=/; Domain=.korvan.example; Expires; Secure; SameSite=Lax',
    'korvan_uidx=7; Path=/; Domain=.korvan.example; Secure; SameSite=Lax',
    'Korvan_isapp=0; Path=/; Domain=.korvan.example; HttpOnly; Secure; SameSite=Lax',
  ]);
  const [pay] = await headersFor('https://wechatpay.example/x', {});
  expect(pay).toEqual(['Referer', 'http://m.korvan.example']);
  // The session still holds its cookies. The missing sign-in alone must keep them back, even if
  // the link asks for them.
  user.isSignedIn = false;
  expect(await cookiesFor('https://m.korvan.example/', both)).toEqual([]);
});

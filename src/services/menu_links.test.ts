import { expect, test } from 'vitest';
import { AccountOverview } from '#/api/account/account';
import { loadSettings } from '#/base/settings';
import { stack } from '#/navigation';
import { readSettings } from '../../host/settings';
import { stubPages } from '../../tests/stub_pages';
import { openMenuItem } from './menu_links';
import { user } from './user';

const SHOP = '/app/user/shop/setting';

test.each([
  ['korvan', {}, '/app/user/account/settlement_list', '/app/user/account/settlement_list'],
  ['sorvi', {}, '/app/user/account/settlement_list', '/app/user/account/sv_settlement_center'],
  [
    'korvan',
    {},
    '/app/user/domain/out?data=2',
    '/app/user/domain/out?data=%7B%22index%22%3A2%2C%22domains%22%3A%5B%5D%7D',
  ],
  ['korvan', undefined, SHOP, '/app/sign_in'],
  ['korvan', { rz: 1 }, SHOP, 'question'],
  ['korvan', { sj: '138****0168' }, SHOP, 'question'],
  ['korvan', { sj: '138****0168', rz: 1 }, SHOP, SHOP],
  ['sorvi', {}, SHOP, 'question'],
  ['sorvi', { rz: 1 }, SHOP, SHOP],
])('in the brand %s with the account %j, the menu entry %s opens %s', async (brand, account, link, seen) => {
  loadSettings(readSettings(brand));
  stubPages();
  user.isSignedIn = account !== undefined;
  user.overview = account && AccountOverview.parse(account);
  void openMenuItem({ link }).catch(() => undefined);
  await new Promise((done) => setTimeout(done));
  const top = stack.entries.at(-1)!;
  expect(top.kind === 'page' ? top.address : 'question').toBe(seen);
  stack.close(() => true);
});

import { expect, test } from 'vitest';
import { Availability } from '#/api/registration';
import { preferences } from '#/storage';
import { openSandboxDevice } from '../../../tests/device';
import { registerCart } from './registration_cart';

const free = (ym: string, jg = '', zt = 1) => Availability.parse({ ym, jg, zt });
const KEY = 'cache_key_domain_register_cart';
const stored = () => {
  const cart = JSON.parse(decodeURIComponent(preferences.getString(KEY))) as { list: { ym: string }[] };
  return cart.list.map(({ ym }) => ym).join(' ');
};

test('a new name does not replace the other names in the stored cart', async () => {
  const { sandbox } = await openSandboxDevice();
  sandbox.stop();
  const before = [
    free('中文.example', '9'),
    free('xn--fiq228c.example', '￥55'),
    free('taken.example', '90', 2),
  ];
  await preferences.setString(KEY, encodeURIComponent(JSON.stringify({ list: before })));

  const cart = registerCart();
  await cart.add(free('a.example', '55'));
  await cart.add(free('A.example', '69'));
  expect(stored()).toBe('xn--fiq228c.example taken.example A.example');
  expect([cart.has('中文.example'), cart.has('b.example')]).toEqual([true, false]);

  cart.domains.selection.toggleAll();
  expect([cart.domains.selection.isAllSelected, cart.selectedPrice]).toEqual([true, 124]);
  await cart.remove('中文.EXAMPLE', 'a.example');
  expect([stored(), cart.selectedPrice]).toEqual(['taken.example', 0]);
});

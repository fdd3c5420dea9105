import { expect, test } from 'vitest';
import { removeCondition } from './linked_conditions';

test.each([
  ['jgpx', 'jgpx=4 jgpx2=1 ymlx=2', 'ymlx=2'],
  ['jgpx2', 'jgpx=4 jgpx2=1 ymlx=2', 'jgpx=3 ymlx=2'],
  ['jznl', 'jznl_1=2 jznl_2=5 jzjl=1', 'jzjl=1'],
  ['jzls', 'jzls=1 jznl_1=2 jzjl_2=3 nrjc=1 ymcd_1=3', 'ymcd_1=3'],
  ['sfba_1', 'sfba_1=1 baxz=2 sfba_2=1', 'sfba_2=1'],
  ['gjz_cha', 'gjz_cha=a gjz_wz1=1 gjz_chab=b', 'gjz_chab=b'],
  ['gjz', 'gjz_wz1=1', 'gjz_wz1=1'],
  ['ymlx', 'ymlx=2 ymly_1=30', ''],
  ['constructor', 'constructor=1 ymlx=2', 'ymlx=2'], // the key comes from a link, so it can be any word
])('removing the condition "%s" from the search "%s" leaves "%s"', (key, search, left) => {
  const map = Object.fromEntries(search.split(' ').map((entry) => entry.split('=')));
  const rest = Object.entries(removeCondition(map, key));
  expect(rest.map((entry) => entry.join('=')).join(' ')).toBe(left);
});

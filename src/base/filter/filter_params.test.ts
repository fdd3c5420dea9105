import { expect, test } from 'vitest';
import { fromWords, MarketListParams } from './filter_params';

test('fromWords() replaces the old search words by the new words, and adds a chip that shows the new words', () => {
  const search = fromWords(' a.cn \n b.cn，', { map: { gjz_cha: 'before', tao: '1' } });
  expect(search).toEqual({
    returnParams: {
      map: { gjz_cha: 'a.cn,b.cn', tao: '1' },
      list: [{ key: 'gjz_cha', value: 'a.cn,b.cn', text1: '域名包含', text2: '”a.cn,b.cn“' }],
    },
    isFilter: false,
  });
  expect(MarketListParams.parse(JSON.parse(JSON.stringify(search)))).toEqual(search);
});

test('fromWords() without words adds no chip', () => {
  expect(fromWords(' \n').returnParams).toEqual({ map: { gjz_cha: '' }, list: [] });
});

import { expect, test } from 'vitest';
import { formatChips } from './filter_chips';

const chip = (key: string, value: string, text1: string, text2: string) => ({ key, value, text1, text2 });
const source = chip('ymlx', '2', '域名来源', '转入');

test.each([
  ['a range of days', [chip('dqsj', '', '到期时间', '“30-60”')], ['到期时间:30天-60天']],
  ['at least', [chip('bazxsj', '', '备案注销', '≥7')], ['备案注销:≥7天']],
  ['has its unit', [chip('dqsj', '', '到期时间', '“15天”')], ['到期时间:15天']],
  ['no days', [chip('dqsj', '', '到期时间', '“本月”')], ['到期时间:“本月”']],
  ['others stay', [chip('ymcd', '', '长度', '“30-60”')], ['长度:“30-60”']],
  [
    'source and time',
    [source, chip('a', '', 'a', 'b'), chip('ymly', '30_', '', '≥30')],
    ['域名来源:转入≥30天', 'a:b'],
  ],
  ['the time first', [chip('ymly', '10_20', '', ''), source], ['域名来源:转入10天-20天']],
  ['the time alone', [chip('ymly', '_60', '时间', '')], ['域名来源:≤60天']],
  ['the time in words', [chip('ymly', '5', '时间', '“10-20”')], ['域名来源:10天-20天']],
  ['an open range in words', [chip('ymly', '5', '时间', '“10-”')], ['域名来源:10-']],
  ['another title', [chip('ymlx', '2', '类型', '转入')], ['类型:转入']],
])('%s', (_, chips, shown) => {
  expect(formatChips(chips).map(({ text1, text2 }) => `${text1}:${text2}`)).toEqual(shown);
});

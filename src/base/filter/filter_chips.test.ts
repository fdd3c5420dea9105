import { expect, test } from 'vitest';
import { formatChips } from './filter_chips';

const chip = (key: string, value: string, text1: string, text2: string) => ({ key, value, text1, text2 });
const source = chip('ymlx', '2', '域名来源', '转入');

test.each([
  [
    'adds "天" (days) to both limits of a range, such as "30-60"',
    [chip('dqsj', '', '到期时间', '“30-60”')],
    ['到期时间:30天-60天'],
  ],
  ['adds "天" (days) to a minimum number of days', [chip('bazxsj', '', '备案注销', '≥7')], ['备案注销:≥7天']],
  [
    'doesn\'t add "天" (days) if the text already contains it',
    [chip('dqsj', '', '到期时间', '“15天”')],
    ['到期时间:15天'],
  ],
  [
    "doesn't change a text without a number of days",
    [chip('dqsj', '', '到期时间', '“本月”')],
    ['到期时间:“本月”'],
  ],
  [
    'doesn\'t add "天" (days) to a range that isn\'t a number of days, such as the length of a domain',
    [chip('ymcd', '', '长度', '“30-60”')],
    ['长度:“30-60”'],
  ],
  [
    'shows the source of a domain and the number of days since then in one chip',
    [source, chip('a', '', 'a', 'b'), chip('ymly', '30_', '', '≥30')],
    ['域名来源:转入≥30天', 'a:b'],
  ],
  [
    'shows the source of a domain and the days in one chip, even if the days come first',
    [chip('ymly', '10_20', '', ''), source],
    ['域名来源:转入10天-20天'],
  ],
  [
    'if the source of a domain is missing, the chip with the days gets the title "域名来源" (source)',
    [chip('ymly', '_60', '时间', '')],
    ['域名来源:≤60天'],
  ],
  [
    'reads the number of days from the text of the chip if its value is not a range',
    [chip('ymly', '5', '时间', '“10-20”')],
    ['域名来源:10天-20天'],
  ],
  [
    'doesn\'t add "天" (days) to a text with only one limit, such as "10-"',
    [chip('ymly', '5', '时间', '“10-”')],
    ['域名来源:10-'],
  ],
  [
    'doesn\'t change a chip with the key "ymlx" if its title isn\'t "域名来源" (source)',
    [chip('ymlx', '2', '类型', '转入')],
    ['类型:转入'],
  ],
])('formatChips(): %s', (_, chips, shown) => {
  expect(formatChips(chips).map(({ text1, text2 }) => `${text1}:${text2}`)).toEqual(shown);
});

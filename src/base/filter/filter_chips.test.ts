import { expect, test } from 'vitest';
import { formatChips } from './filter_chips';

const chip = (key: string, value: string, text1: string, text2: string) => ({ key, value, text1, text2 });
const source = chip('ymlx', '2', '域名来源', '转入');

test.each([
  [
    'formatChips() adds "天" (days) to both limits of a range, such as "30-60"',
    [chip('dqsj', '', '到期时间', '“30-60”')],
    ['到期时间:30天-60天'],
  ],
  [
    'formatChips() adds "天" (days) to a minimum number of days',
    [chip('bazxsj', '', '备案注销', '≥7')],
    ['备案注销:≥7天'],
  ],
  [
    'if a text already contains "天" (days), formatChips() doesn\'t add it again',
    [chip('dqsj', '', '到期时间', '“15天”')],
    ['到期时间:15天'],
  ],
  [
    'formatChips() does not add "天" (days) to a text without a number, such as "本月" (this month)',
    [chip('dqsj', '', '到期时间', '“本月”')],
    ['到期时间:“本月”'],
  ],
  [
    'formatChips() doesn\'t add "天" (days) to a range that isn\'t a number of days, such as the length of a domain',
    [chip('ymcd', '', '长度', '“30-60”')],
    ['长度:“30-60”'],
  ],
  [
    'formatChips() joins the chips "转入" (transferred in) and "≥30天" (at least 30 days ago) into one chip',
    [source, chip('a', '', 'a', 'b'), chip('ymly', '30_', '', '≥30')],
    ['域名来源:转入≥30天', 'a:b'],
  ],
  [
    'formatChips() joins the chips "转入" (transferred in) and "10天-20天" (10 to 20 days ago), even if the days come first',
    [chip('ymly', '10_20', '', ''), source],
    ['域名来源:转入10天-20天'],
  ],
  [
    'if the user filters only by the days since a transfer, the chip gets the title "域名来源" (source of the domain)',
    [chip('ymly', '_60', '时间', '')],
    ['域名来源:≤60天'],
  ],
  [
    "if the value of a chip doesn't contain the range of days, formatChips() reads the range from the text of the chip",
    [chip('ymly', '5', '时间', '“10-20”')],
    ['域名来源:10天-20天'],
  ],
  [
    'formatChips() doesn\'t add "天" (days) to a text with only one limit, such as "10-"',
    [chip('ymly', '5', '时间', '“10-”')],
    ['域名来源:10-'],
  ],
  [
    'formatChips() does not change the chip "类型:转入" (type: transferred in)',
    [chip('ymlx', '2', '类型', '转入')],
    ['类型:转入'],
  ],
])('the texts of filter chips: %s', (_, chips, shown) => {
  expect(formatChips(chips).map(({ text1, text2 }) => `${text1}:${text2}`)).toEqual(shown);
});

/*
 * Checks both kinds of result of `readBackorderLine`: an error text, or the five fields in the
 * order of the expected array.
 */
import { expect, test } from 'vitest';
import { readBackorderLine } from './backorder_line';

test.each([
  ['a.com', false, ['a.com', '', '', '', '']],
  ['a.com | 3 |备注| 组 ', false, ['a.com', '3', '备注', '组', '']],
  ['a.com|3|||0', true, ['a.com', '3', '', '', '0']],
  ['a.com|3|||500', false, '请输入正确的格式！'],
  ['a.com|3|||500|', true, '请输入正确的格式！'],
  ['a|3', false, '请输入正确格式的域名！'],
  ['a.com|3|||', true, '预算金额格式不正确，请重新输入！'],
  ['a.com|3|||1,000', true, '预算金额格式不正确，请重新输入！'],
])('readBackorderLine() reads "%s" (user is an agent: %s) as %j', (line, isAgent, read) => {
  const order = readBackorderLine(line, isAgent);
  // For an error text, these are all undefined, and the comparison below uses the text itself.
  const { domain, channel, remark, group, budget } = order as Exclude<typeof order, string>;
  expect(typeof order === 'string' ? order : [domain, channel, remark, group, budget]).toEqual(read);
});

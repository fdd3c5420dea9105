import { expect, test } from 'vitest';
import { readOfflineLine } from './offline_bid_lines';

test.each([
  ['A.com', 'a.com -1'],
  ['a.com\t888', 'a.com 888'],
  ['a.com | 8 88 | 9', 'a.com 888'],
  ['a.com|', 'a.com -1'],
  ['a.com|88x', '最高预算金额格式不正确，请重新输入'],
  // The space must not be removed. Otherwise, the line would be read as the single domain "a.comb.com".
  ['a.com b.com', '请输入正确格式的域名'],
  ['a.com 888 999', '请输入正确格式的域名'],
  ['abc', '请输入正确格式的域名'],
])('readOfflineLine() reads "%s" as "%s"', (line, read) => {
  const found = readOfflineLine(line);
  expect(typeof found === 'string' ? found : `${found.ym} ${found.ys}`).toBe(read);
});

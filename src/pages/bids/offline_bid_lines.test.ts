import { expect, test } from 'vitest';
import { offlineBidLine, readOfflineLine } from './offline_bid_lines';

test.each([
  ['A.com', 'a.com -1'],
  ['a.com\t888', 'a.com 888'],
  ['a.com | 8 88 | 9', 'a.com 888'],
  ['a.com|', 'a.com -1'],
  ['a.com|88x', '最高预算金额格式不正确，请重新输入'],
  // Put together they would be another domain.
  ['a.com b.com', '请输入正确格式的域名'],
  ['a.com 888 999', '请输入正确格式的域名'],
  ['abc', '请输入正确格式的域名'],
])('the line "%s"', (line, read) => {
  const found = readOfflineLine(line);
  expect(typeof found === 'string' ? found : `${found.ym} ${found.ys}`).toBe(read);
});

test('of the explanation, the formats are copied', () => {
  const html = '<p>说明</p><div>格式 1 ：域名&nbsp; a</div>例如：x<br/>格式2:域名|预算';
  expect(offlineBidLine(html)).toBe('格式 1 ：域名 a\n格式2:域名|预算');
  expect(offlineBidLine('')).toBe('格式1：域名\n格式2：域名|最高预算\n格式3：域名 最高预算');
});

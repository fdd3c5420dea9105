import { expect, test } from 'vitest';
import { exampleLines, offerLine } from './offer_lines';

const OWN = '格式1：域名\n格式2：域名|砍价价格\n格式3：域名|砍价价格|备注';

test.each([
  [exampleLines(), OWN],
  ['', OWN],
  [
    '<p>格式1&nbsp;:  域名</p><div>例如：a.cn</div>说明<BR />格式 2：<b>域名</b>|报价',
    '格式1 : 域名\n格式 2：域名|报价',
  ],
  ['只需输入域名', OWN],
])('of "%s" the formats are copied', (shown, copied) => {
  expect(offerLine(shown)).toBe(copied);
});

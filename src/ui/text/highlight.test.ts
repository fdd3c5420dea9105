import { expect, test } from 'vitest';
import { cutAtMarks } from './highlight';

test.each([
  ['每一处', '同意《协议》和《协议》', ['《协议》'], '同意|*《协议》|和|*《协议》'],
  ['Latin words as a whole', 'abc abcd abc-d', ['abc'], '*abc| abcd |*abc|-d'],
  ['Chinese anywhere', '共3个域名', ['3个'], '共|*3个|域名'],
  ['signs as they stand', 'pay ¥1.50 (now)', ['(now)', '1.50', '1x50'], 'pay ¥|*1.50| |*(now)'],
  ['of two that overlap the first', '一口价域名', ['价域名', '一口价'], '*一口价|域名'],
  ['no empty mark', 'a', [''], 'a'],
])('marks %s', (_, text, marks, cut) => {
  const parts = cutAtMarks(
    text,
    marks.map((mark) => ({ text: mark })),
  );
  expect(parts.map(([part, mark]) => (mark ? `*${part}` : part)).join('|')).toBe(cut);
});

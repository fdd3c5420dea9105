import { expect, test } from 'vitest';
import { cutAtMarks } from './highlight';

test.each([
  [
    'highlights every occurrence of a given text',
    '同意《协议》和《协议》',
    ['《协议》'],
    '同意|*《协议》|和|*《协议》',
  ],
  ['highlights Latin text only if it is a whole word', 'abc abcd abc-d', ['abc'], '*abc| abcd |*abc|-d'],
  ['highlights Chinese text even inside a longer text', '共3个域名', ['3个'], '共|*3个|域名'],
  [
    'highlights texts that contain special characters of regular expressions',
    'pay ¥1.50 (now)',
    ['(now)', '1.50', '1x50'],
    'pay ¥|*1.50| |*(now)',
  ],
  [
    'if two given texts overlap, highlights only the first',
    '一口价域名',
    ['价域名', '一口价'],
    '*一口价|域名',
  ],
  ['if the given text is empty, highlights nothing', 'a', [''], 'a'],
])('cutAtMarks() %s', (_, text, marks, cut) => {
  const parts = cutAtMarks(
    text,
    marks.map((mark) => ({ text: mark })),
  );
  expect(parts.map(([part, mark]) => (mark ? `*${part}` : part)).join('|')).toBe(cut);
});

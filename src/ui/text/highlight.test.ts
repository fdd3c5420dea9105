import { expect, test } from 'vitest';
import { cutAtMarks } from './highlight';

test.each([
  [
    'every occurrence of a given text is highlighted',
    '同意《协议》和《协议》',
    ['《协议》'],
    '同意|*《协议》|和|*《协议》',
  ],
  [
    'a Latin text is highlighted only if it is a whole word',
    'abc abcd abc-d',
    ['abc'],
    '*abc| abcd |*abc|-d',
  ],
  ['a Chinese text is highlighted even inside a longer text', '共3个域名', ['3个'], '共|*3个|域名'],
  [
    'a text is highlighted even if it contains special characters of regular expressions',
    'pay ¥1.50 (now)',
    ['(now)', '1.50', '1x50'],
    'pay ¥|*1.50| |*(now)',
  ],
  [
    'if two texts that should be highlighted overlap, only the text that begins earlier is highlighted',
    '一口价域名',
    ['价域名', '一口价'],
    '*一口价|域名',
  ],
  ['if the text to highlight is empty, nothing is highlighted', 'a', [''], 'a'],
])('cutAtMarks(): %s', (_, text, marks, cut) => {
  const parts = cutAtMarks(
    text,
    marks.map((mark) => ({ text: mark })),
  );
  expect(parts.map(([part, mark]) => (mark ? `*${part}` : part)).join('|')).toBe(cut);
});

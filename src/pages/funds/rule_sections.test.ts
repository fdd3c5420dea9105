import { expect, test } from 'vitest';
import { ruleSections } from './rule_sections';

test.each<[string, string, string]>([
  [
    'either colon ends a title',
    '前言<font color=red>一 申请：</font>甲<FONT>二:</FONT>乙',
    '一申请=甲 二=乙',
  ],
  [
    'other colours belong to the text',
    '<font>一：</font>甲<font color="red">注意</font>乙',
    '一=甲<font color="red">注意</font>乙',
  ],
  ['breaks around a text go', '<font>一：</font><br> <br/>甲<br>乙&nbsp;<BR>', '一=甲<br>乙'],
  ['a title without a text is none', '<font>一：</font><br> <br>&nbsp;<font>二：</font>乙', '二=乙'],
  ['no titles, no sections', '甲<br>乙', ''],
])('%s', (_, html, expected) => {
  expect(
    ruleSections(html)
      .map(({ title, body }) => `${title}=${body}`)
      .join(' '),
  ).toBe(expected);
});

import { expect, test } from 'vitest';
import { ruleSections } from './rule_sections';

test.each<[string, string, string]>([
  [
    'a <font> tag is read as a title if its text ends with a Chinese or a Latin colon',
    '前言<font color=red>一 申请：</font>甲<FONT>二:</FONT>乙',
    '一申请=甲 二=乙',
  ],
  [
    'a <font> tag without a colon is part of the text, not a title',
    '<font>一：</font>甲<font color="red">注意</font>乙',
    '一=甲<font color="red">注意</font>乙',
  ],
  [
    'line breaks and spaces before and after a text are removed',
    '<font>一：</font><br> <br/>甲<br>乙&nbsp;<BR>',
    '一=甲<br>乙',
  ],
  ['a title without a text is left out', '<font>一：</font><br> <br>&nbsp;<font>二：</font>乙', '二=乙'],
  ['rules without a title have no sections', '甲<br>乙', ''],
])('ruleSections(): %s', (_, html, expected) => {
  expect(
    ruleSections(html)
      .map(({ title, body }) => `${title}=${body}`)
      .join(' '),
  ).toBe(expected);
});

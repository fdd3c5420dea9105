/*
 * Checks where `keepTogether` forbids line breaks, by turning its output into one readable string
 * per case. Angle brackets surround a part that came back as an element, "~" marks an inserted
 * word joiner and "_" a no-break space, so these otherwise invisible characters show up in a
 * failed comparison.
 */
import type { VNode } from 'preact';
import { expect, test } from 'vitest';
import { keepTogether } from './keep_together';

/** Returns the text with brackets around each part that no line break may split. */
const shown = (text: string): string =>
  (keepTogether(text) as (string | VNode<{ children: string }>)[])
    .map((part) => (typeof part === 'string' ? part : `<${part.props.children}>`))
    .join('')
    .replaceAll('\u2060', '~')
    .replaceAll('\u00a0', '_');

// In "共1,234.50元，省 5 元" the first unit touches its digit and gets a joiner, while the second has a
// space, which is replaced. IP addresses stay bare because a domain's ending can't start with a
// digit.
test.each([
  [
    'a line break does not split the domains in a list',
    'my-a.com,360.cn,xn--fiqs8s.cn',
    '<my-a.com,><360.cn,><xn--fiqs8s.cn>',
  ],
  ['a line break does not split Chinese domains in a list', '中文.com,新闻网.cn', '<中文.com,><新闻网.cn>'],
  [
    'a line break does not split domains that mix Chinese and Latin letters',
    '5g手机.com,88元.com,www.中文.com',
    '<5g手机.com,><88元.com,><www.中文.com>',
  ],
  [
    'a line break does not split domains with accents or with a Chinese ending',
    'bücher.de,新闻网.中国',
    '<bücher.de,><新闻网.中国>',
  ],
  [
    'a line break does not split a domain in a sentence',
    '您确定“a-b.com.cn”要违约吗？',
    '您确定<“a-b.com.cn”>要违约吗？',
  ],
  [
    'a line break does not split a domain before a Latin question mark',
    '拒绝该交易a-b.com? 一旦确定',
    '拒绝该交易<a-b.com?> 一旦确定',
  ],
  [
    'a line break does not split a domain that directly follows Chinese words',
    '我要赎回a-b.com的域名',
    '我要赎回<a-b.com>的域名',
  ],
  [
    'a line break does not separate an amount from its unit "元"',
    '共1,234.50元，省 5 元',
    '共1,234.50~元，省 5_元',
  ],
  [
    'keepTogether() does not change numbers and IP addresses',
    '1.5%，10.0.0.1,10.0.0.2',
    '1.5%，10.0.0.1,10.0.0.2',
  ],
])('keepTogether(): %s', (_, text, parts) => {
  expect(shown(text)).toBe(parts);
});

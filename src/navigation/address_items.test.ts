import { expect, test } from 'vitest';
import { withoutTargets } from './address_items';

const twice = (text: string) => encodeURIComponent(encodeURIComponent(text));

// Old links and links from other apps write the same arguments in different ways. Each row is one of these ways.
test.each([
  ['a list', 'data=a.com,B.com,c.com', 'a.com,c.com'],
  ['a list with commas and line breaks', 'data=a.com,b.com%0Ac.com', 'a.com,c.com'],
  ['a list with a "+" for each space', 'data=a.com,+b.com', 'a.com'],
  ['a list with an unencoded "="', 'data=b.com,a.com|x=1', 'a.com|x=1'],
  ['an address that contains only a list', 'data=b.com', null],
  ['a record', 'data={"index":1,"domains":["a.com","b.com|888"]}', '{"index":1,"domains":["a.com"]}'],
  ['a record with a fullwidth bar', 'data={"domains":["a.com","b.com｜888"]}', '{"domains":["a.com"]}'],
  ['a record that is encoded twice', `data=${twice('{"list":["a.com","b.com"]}')}`, '{"list":["a.com"]}'],
  ['a text in a record', 'data={"ym":"a.com,b.com","id":"7"}', '{"ym":"a.com","id":"7"}'],
])('withoutTargets() removes a domain from %s', (_, query, left) => {
  const address = withoutTargets(`/app/form?${query}&type=1`, new Set(['b.com']));
  const found = new URLSearchParams(address.slice('/app/form?'.length));
  expect([found.get('data'), found.get('type')]).toEqual([left, '1']);
});

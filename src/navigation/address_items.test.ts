/*
 * Runs `withoutTargets` on one address per row and compares the decoded arguments that remain.
 * Each row removes b.com from `data`, while `type=1` beside it must survive.
 */
import { expect, test } from 'vitest';
import { withoutTargets } from './address_items';

/**
 * `URLSearchParams` undoes one encoding, so `parseJsonArgument` gets text that is still encoded
 * once and has to decode it again. The changed JSON is written back encoded only once.
 */
const twice = (text: string) => encodeURIComponent(encodeURIComponent(text));

// Old links and links from other apps write the same arguments in different ways. Each row is one of these ways.
test.each([
  ['withoutTargets() removes a domain from a list', 'data=a.com,B.com,c.com', 'a.com,c.com'],
  [
    'withoutTargets() removes a domain from a list with commas and line breaks',
    'data=a.com,b.com%0Ac.com',
    'a.com,c.com',
  ],
  [
    'withoutTargets() removes a domain from a list such as "a.com,+b.com", in which "+" stands for a space',
    'data=a.com,+b.com',
    'a.com',
  ],
  [
    'withoutTargets() removes a domain from a list that contains an unencoded "="',
    'data=b.com,a.com|x=1',
    'a.com|x=1',
  ],
  ['if a list contains only the removed domain, withoutTargets() removes the whole list', 'data=b.com', null],
  [
    'withoutTargets() removes a domain from a list in a JSON object',
    'data={"index":1,"domains":["a.com","b.com|888"]}',
    '{"index":1,"domains":["a.com"]}',
  ],
  [
    'withoutTargets() removes a domain from a list in a JSON object, even if a full-width bar "｜" follows the domain',
    'data={"domains":["a.com","b.com｜888"]}',
    '{"domains":["a.com"]}',
  ],
  [
    'withoutTargets() removes a domain from a JSON object that is encoded twice',
    `data=${twice('{"list":["a.com","b.com"]}')}`,
    '{"list":["a.com"]}',
  ],
  [
    'withoutTargets() removes a domain from a JSON field with several domains, such as "a.com,b.com"',
    'data={"ym":"a.com,b.com","id":"7"}',
    '{"ym":"a.com","id":"7"}',
  ],
])('removing a domain from the address of a page: %s', (_, query, left) => {
  const address = withoutTargets(`/app/form?${query}&type=1`, new Set(['b.com']));
  // `type` keeps the query from becoming empty, so the prefix with its "?" is still there to cut
  // off when `data` is gone.
  const found = new URLSearchParams(address.slice('/app/form?'.length));
  // `get` returns null only for a missing key, so the row with null shows that the key is deleted,
  // not left empty.
  expect([found.get('data'), found.get('type')]).toEqual([left, '1']);
});

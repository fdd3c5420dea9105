import { expect, test } from 'vitest';
import { record, text } from '#/base/record';
import { PagedList } from '#/state';
import { AmbiguousAnswers } from '#/state/ambiguous_answers';
import { type Answered, dataOf, matchAnswers, needsMoney, pageOf, parseBatchAnswer } from './replies';

/**
 * Writes the answer to each item as a short text:
 *
 * - `A`: the message of the answer.
 * - `-`: the item has no answer.
 * - `(A+B)`: the answer is ambiguous. It can be A or B.
 * - `A!`: the answer A refuses the item, but another answer says that the item is done.
 */
const said = (answers: readonly Answered[]) =>
  answers.map((answer) => {
    if (!(answer instanceof AmbiguousAnswers)) return answer?.msg ?? '-';
    const { answers: some, refusal, message } = answer;
    return refusal ? `${refusal.msg}!` : `(${message || some.map(({ msg }) => msg).join('+')})`;
  });

/**
 * Creates a reply from answers such as `ok a.cn A 7, err * B`. Each answer has these parts:
 *
 * - the list of the reply that contains it: `ok`, `err` or `x`
 * - its domain, or `*` if it names no domain
 * - its message
 * - its id, which can be left out
 */
function replyWith(named: string) {
  const json: Record<string, object[]> = {};
  for (const answer of named.split(', ')) {
    const [list = '', ym, msg, id] = answer.split(' ');
    (json[list] ??= []).push({ ym: ym === '*' ? '' : ym, msg, id, code: list === 'ok' ? 1 : -1 });
  }
  return parseBatchAnswer(json);
}

const SAME = [
  { id: '7', ym: 'a.cn' },
  { id: '8', ym: 'a.cn' },
];

test.each([
  [
    'an answer can name only the domain, or repeat the whole line that was sent for it',
    ['a.cn|1', 'a.cn|2', '中.cn', 'x.cn'],
    'ok xn--fiq.cn A, ok a.cn|2 B, x a.cn C',
    'C B A -',
  ],
  [
    'two failures for two lines with the same domain are assigned to these lines in order',
    ['a.cn|1', 'a.cn|2'],
    'err a.cn A, err a.cn B',
    'A B',
  ],
  [
    'if two lines with the same domain get one success and one failure, both results are ambiguous',
    ['a.cn|1', 'a.cn|2', 'b.cn'],
    'ok a.cn A, ok b.cn B, err a.cn C',
    '(A+C) (A+C) B',
  ],
  [
    'if the reply has a single answer for a domain, the answer applies to all lines with this domain',
    ['a.cn|1', 'a.cn|2'],
    'ok a.cn A',
    'A A',
  ],
  [
    'if the same line was sent twice, the first answer belongs to the first line, and the second answer to the second line',
    ['a.cn', 'A.cn '],
    'ok a.cn A, err a.cn B',
    'A B',
  ],
  [
    'if the reply has both a success and a failure for a line, the line counts as failed',
    ['a.cn', 'b.cn'],
    'ok a.cn A, ok b.cn B, err a.cn C',
    'C! B',
  ],
  [
    'the only line of a batch counts as failed if the reply has both a success and a failure',
    ['a.cn|1'],
    'ok a.cn|1 A, err a.cn B',
    'B!',
  ],
  [
    'if several rows have the same domain, each row gets the answer that contains its id',
    SAME,
    'ok a.cn A 8, err a.cn B 7',
    'B A',
  ],
  [
    'if the id and the domain in an answer belong to different rows, the row with this domain gets the answer',
    [
      { id: '7', ym: 'a.cn' },
      { id: '8', ym: 'b.cn' },
    ],
    'ok b.cn B 7, err a.cn A 8',
    'A B',
  ],
  [
    'if the domains are partly hidden, such as "a***.cn", each row gets the answer that contains its id',
    [
      { id: '7', ym: 'a***.cn' },
      { id: '8', ym: 'a***.cn' },
    ],
    'ok ab.cn B 8, err * A 7',
    'A B',
  ],
  [
    'if an answer names a domain that is not in the request, the row id in this answer is ignored',
    SAME.slice(0, 1).concat({ id: '8', ym: 'b.cn' }),
    'ok c.cn C 8',
    '(C) (C)',
  ],
  [
    'if two rows with the same domain get one success and one failure without ids, both results are ambiguous',
    SAME,
    'ok a.cn A, err a.cn B',
    '(A+B) (A+B)',
  ],
  [
    'answers without domain names are assigned to the rows in order, if there is one answer for each row',
    SAME,
    'err * A, err * B',
    'A B',
  ],
  [
    'if a reply contains one success and one failure, both without a domain name, the results are ambiguous',
    ['a.cn', 'b.cn', 'c.cn'],
    'ok * A, ok b.cn B, err * C',
    '(A+C) B (A+C)',
  ],
  [
    'answers without domain names are ambiguous if there are fewer answers than rows',
    ['a.cn', 'b.cn', 'c.cn'],
    'ok * A, ok * B',
    '(A+B) (A+B) (A+B)',
  ],
])('matchAnswers(): %s', (_, sent, named, expected) => {
  expect(said(matchAnswers(sent, replyWith(named), { ofDomains: true }))).toEqual(expected.split(' '));
});

test('parseBatchAnswer() counts an answer in the list "ok" as a success, even if it has no code', () => {
  const { ok, err } = parseBatchAnswer({ ok: [{ ym: 'a.cn' }], x: [{ ym: 'b.cn' }] });
  expect([...ok, ...err].map(({ code }) => code)).toEqual([1, 0]);
});

test('by default, matchAnswers() returns an ambiguous result if two rows with the same domain get only one answer', () => {
  expect(said(matchAnswers(SAME, replyWith('ok a.cn A')))).toEqual(['(A)', '(A)']);
});

test.each([
  ['a refusal of the whole batch counts as the answer for each item', { code: -1, cz: 'cz' }, true],
  [
    'if the reply only says that the batch has succeeded, the result of each item is ambiguous',
    { code: 1 },
    undefined,
  ],
])('a batch reply without answers for single items: %s', (_, reply, expected) => {
  const answers = matchAnswers(['a.cn', 'b.cn'], parseBatchAnswer({ msg: '余额不足', ym: 'a.cn', ...reply }));
  const word = expected ? '余额不足' : '(余额不足)';
  expect(said(answers)).toEqual([word, word]);
  const wants = answers.map((answer) =>
    answer instanceof AmbiguousAnswers ? undefined : needsMoney(answer!),
  );
  expect(wants).toEqual([expected, expected]);
});

const Item = record({ id: text });

test.each([
  ['a list with 45 rows loads all pages, even if the reply has no total (`count`)', undefined],
  ['a list with 45 rows loads all pages, even if the total (`count`) in the reply is null', null],
  ['a list with 45 rows loads all pages, even if the total (`count`) in the reply is an empty text', ''],
  ['a list with 45 rows loads all pages, even if the total (`count`) in the reply is "1,234"', '1,234'],
  ['a list with 45 rows loads all pages, even if the total (`count`) in the reply is "45.0"', '45.0'],
  ['a list with 45 rows loads all pages, even if the total (`count`) in the reply is only 7', 7],
  ['a list with 45 rows loads all pages, even if the total (`count`) in the reply is only 25', 25],
  ['a list with 45 rows loads all pages if the total (`count`) in the reply is 45', '45'],
])('after all pages of a list have loaded, the user can select all rows: %s', async (_, count) => {
  const ids = Array.from({ length: 45 }, (_, id) => ({ id }));
  const list = new PagedList({
    load: async ({ page, limit }) =>
      pageOf(Item)({ count, data: ids.slice((page - 1) * limit, page * limit) }),
    key: ({ id }) => id,
    pageSize: 20,
  });
  await list.refresh();
  while (list.hasMore) await list.loadMore();
  list.selection.toggleAll();
  expect([list.selection.selected.length, list.total]).toEqual([45, 45]);
});

test.each([
  [{ data: { id: 7 } }, true],
  [{ data: '{"id":7}' }, true],
  [{}, false],
  [{ data: null }, false],
  [{ data: [] }, false],
  [{ data: '' }, false],
])('dataOf(): for the reply %j, isComplete() returns %s', (json, isComplete) => {
  expect(dataOf(Item).isComplete(json)).toBe(isComplete);
});

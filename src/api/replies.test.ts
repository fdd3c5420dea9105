import { expect, test } from 'vitest';
import { AmbiguousAnswers } from '#/state/ambiguous_answers';
import { type Answered, matchAnswers, needsMoney, parseBatchAnswer } from './replies';

/** The message of each answer; "-" is none, "(A+B)" is A or B, and "A!" counts although another answer says it is done. */
const said = (answers: readonly Answered[]) =>
  answers.map((answer) => {
    if (!(answer instanceof AmbiguousAnswers)) return answer?.msg ?? '-';
    const { answers: some, refusal, message } = answer;
    return refusal ? `${refusal.msg}!` : `(${message || some.map(({ msg }) => msg).join('+')})`;
  });

/** "ok a.cn A 7": that one went well, its message is A and its id 7; "*" names no domain. */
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
    'whole lines, or their domains',
    ['a.cn|1', 'a.cn|2', '中.cn', 'x.cn'],
    'ok xn--fiq.cn A, ok a.cn|2 B, x a.cn C',
    'C B A -',
  ],
  ['one domain for lines that ended alike', ['a.cn|1', 'a.cn|2'], 'err a.cn A, err a.cn B', 'A B'],
  [
    'one domain for lines that ended differently',
    ['a.cn|1', 'a.cn|2', 'b.cn'],
    'ok a.cn A, ok b.cn B, err a.cn C',
    '(A+C) (A+C) B',
  ],
  ['one domain for some of its lines', ['a.cn|1', 'a.cn|2'], 'ok a.cn A', 'A A'],
  ['a line that was sent twice', ['a.cn', 'A.cn '], 'ok a.cn A, err a.cn B', 'A B'],
  ['a line both as done and as refused', ['a.cn', 'b.cn'], 'ok a.cn A, ok b.cn B, err a.cn C', 'C! B'],
  ['the only line so', ['a.cn|1'], 'ok a.cn|1 A, err a.cn B', 'B!'],
  ['rows of one domain', SAME, 'ok a.cn A 8, err a.cn B 7', 'B A'],
  [
    'rows by ids that mean something else',
    [
      { id: '7', ym: 'a.cn' },
      { id: '8', ym: 'b.cn' },
    ],
    'ok b.cn B 7, err a.cn A 8',
    'A B',
  ],
  [
    'hidden ones by their ids',
    [
      { id: '7', ym: 'a***.cn' },
      { id: '8', ym: 'a***.cn' },
    ],
    'ok ab.cn B 8, err * A 7',
    'A B',
  ],
  [
    'none of the rows, with the id of one',
    SAME.slice(0, 1).concat({ id: '8', ym: 'b.cn' }),
    'ok c.cn C 8',
    '(C) (C)',
  ],
  ['rows of one domain without their ids', SAME, 'ok a.cn A, err a.cn B', '(A+B) (A+B)'],
  ['nothing, one for each', SAME, 'err * A, err * B', 'A B'],
  ['nothing, in two lists', ['a.cn', 'b.cn', 'c.cn'], 'ok * A, ok b.cn B, err * C', '(A+C) B (A+C)'],
  ['nothing, too few', ['a.cn', 'b.cn', 'c.cn'], 'ok * A, ok * B', '(A+B) (A+B) (A+B)'],
])('answers name %s', (_, sent, named, expected) => {
  expect(said(matchAnswers(sent, replyWith(named), { ofDomains: true }))).toEqual(expected.split(' '));
});

test('what stands under "ok" has gone well, also without a code of its own', () => {
  const { ok, err } = parseBatchAnswer({ ok: [{ ym: 'a.cn' }], x: [{ ym: 'b.cn' }] });
  expect([...ok, ...err].map(({ code }) => code)).toEqual([1, 0]);
});

test('rows that only share a domain don’t share its answer', () => {
  expect(said(matchAnswers(SAME, replyWith('ok a.cn A')))).toEqual(['(A)', '(A)']);
});

test.each([
  ['a refusal is everybody’s, with what the server wants first', { code: -1, cz: 'cz' }, true],
  ['a word that leaves open what became of each', { code: 1 }, undefined],
])('without lists: %s', (_, reply, expected) => {
  const answers = matchAnswers(['a.cn', 'b.cn'], parseBatchAnswer({ msg: '余额不足', ym: 'a.cn', ...reply }));
  const word = expected ? '余额不足' : '(余额不足)';
  expect(said(answers)).toEqual([word, word]);
  const wants = answers.map((answer) =>
    answer instanceof AmbiguousAnswers ? undefined : needsMoney(answer!),
  );
  expect(wants).toEqual([expected, expected]);
});

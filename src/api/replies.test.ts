import { expect, test } from 'vitest';
import { answersTo, needsMoney, results } from './replies';

// Who gets which of these answers, by their messages; "-" gets none.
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
    '- - B',
  ],
  ['one domain for some of its lines', ['a.cn|1', 'a.cn|2'], 'ok a.cn A', '- -'],
  ['a line that was sent twice', ['a.cn', 'A.cn '], 'ok a.cn A, err a.cn B', 'A B'],
  [
    'rows of one domain',
    [
      { id: '7', ym: 'a.cn' },
      { id: '8', ym: 'a.cn' },
    ],
    'ok a.cn A 8, err a.cn B 7',
    'B A',
  ],
])('answers name %s', (_, sent, named, expected) => {
  const json: Record<string, object[]> = {};
  for (const answer of named.split(', ')) {
    const [list = '', ym, msg, id] = answer.split(' ');
    (json[list] ??= []).push({ ym, msg, id, code: list === 'ok' ? 1 : -1 });
  }
  expect(answersTo(sent, results(json)).map((answer) => answer?.msg ?? '-')).toEqual(expected.split(' '));
});

test('each item shares the refusal of all, with what the server wants first', () => {
  const refusal = results({ code: -1, msg: '余额不足', cz: 'cz', ym: 'a.cn' });
  const answers = answersTo(['a.cn', 'b.cn'], refusal);
  expect(answers.map((answer) => [answer?.ym, answer?.msg, answer && needsMoney(answer)])).toEqual([
    ['', '余额不足', true],
    ['', '余额不足', true],
  ]);
});

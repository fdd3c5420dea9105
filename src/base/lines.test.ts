import { expect, test } from 'vitest';
import { insertLines } from './lines';

/** Returns the text and the caret, which is written as "^". */
function withCaret(text: string): [text: string, caret: number] {
  return [text.replace('^', ''), text.indexOf('^')];
}

test.each<[rule: string, before: string, typed: string, kept: string]>([
  [
    'pressing Enter behind the last line of a full list adds a blank line',
    'a|1\nb|2',
    'a|1\nb|2\n^',
    'a|1\nb|2\n^',
  ],
  ['text on a new line of a full list is refused', 'a|1\nb|2\n', 'a|1\nb|2\nc^', 'a|1\nb|2\n^'],
  ['text in a line of a full list is inserted', 'a\nb', 'ax^\nb', 'ax^\nb'],
  ['pasted lines replace a blank line as far as they fit', 'a\n', 'a\nx\ny\nz^', 'a\nx\n^'],
  ['a pasted line that fits does not become a part of the next line', 'ab', 'ac\nad\n^ab', 'ac\n^ab'],
  ['lines pasted above a full list are refused', 'a\nb', 'x\n^a\nb', '^a\nb'],
  ['lines pasted into the middle of a line are refused', 'a\nb.com', 'a\nbx\ny^.com', 'a\nb^.com'],
  ['pasted lines can replace selected lines', 'a\nb', 'x\ny\nz^', 'x\ny\n^'],
  ['deleting a line of a list that is too long changes no other line', 'a\nb\nc\nd', 'a\n^c\nd', 'a\n^c\nd'],
  ['the text of a line can be replaced in a list that is too long', 'a\nb\nc', 'a\nx^\nc', 'a\nx^\nc'],
  ['pasted lines that replace a list that is too long are limited', 'a\nb\nc\nd', 'w\nx\ny^', 'w\nx\n^'],
  ['a list that is too long gets no further line', 'a\nb\nc', 'a\nx\n^b\nc', 'a\n^b\nc'],
])('`insertLines()` with a limit of 2 lines: %s', (_, before, typed, kept) => {
  const [text, caret] = withCaret(typed);
  const fitting = insertLines(text, before, caret, 2);
  expect([fitting, fitting.length - (text.length - caret)]).toEqual(withCaret(kept));
});

/*
 * Checks that `noticeOf` can create a notice from both full and nearly empty messages, and that
 * text from users can't become markup. The first test goes through each entry of `NoticeKind` for
 * two brands, so a new kind without a notice fails until it gets one or is added to `MUTE`.
 */
import { expect, test } from 'vitest';
import { Message, NoticeKind } from '#/api/messages/conversations';
import { loadSettings } from '#/base/settings';
import { readSettings } from '../../../host/settings';
import { noticeOf } from './notices';

const MUTE = ['withdrawSuccess', 'withdrawFail'];

test.each(['korvan', 'sorvi'])(
  'in the brand %s, notices of all kinds except withdrawals have a title, even without content',
  (brand) => {
    // The settings come first, because some texts depend on the current brand.
    loadSettings(readSettings(brand));
    for (const [kind, lx] of Object.entries(NoticeKind)) {
      const about = { lx, bt: '标题', sj: '2026-12-31' };
      const full = noticeOf(Message.parse({ ...about, nr: { ym: 'xn--fiq228c.cn', uid: '1', qian: '5' } }));
      const bare = noticeOf(Message.parse(about));
      // The kind is part of the compared value, so a failure tells which kind it was.
      expect([kind, !!full?.title, !!bare?.title]).toEqual([
        kind,
        !MUTE.includes(kind),
        !MUTE.includes(kind),
      ]);
      // No text may show a missing value or an unfilled placeholder such as {uid}. The empty text
      // stands in for a missing notice, because JSON.stringify(undefined) doesn't return a string.
      expect(JSON.stringify(full ?? '')).not.toMatch(/undefined|\{\w+\}/);
    }
    expect(noticeOf(Message.parse({ lx: '27' }))).toBeUndefined();
  },
);

test('names that users have chosen are HTML-escaped in a notice', () => {
  const message = Message.parse({ lx: '24', nr: { uid: '1', bt: '<img src=x>' } });
  expect(noticeOf(message)!.parts).toEqual([
    { text: '账户ID：1 您好，您提交的问题"<b>&#60;img src=x&#62;</b>"已经回复' },
  ]);
});

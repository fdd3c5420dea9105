import { expect, test } from 'vitest';
import { Cancelled } from '#/base/failure';
import { withConfirmation } from './with_confirmation';

test.each<[string, (boolean | undefined)[], string[], string]>([
  ['a reply that contains no question is returned at once', [undefined], [''], 'answer 1'],
  [
    'each time the user agrees to the question in a reply, the call is sent again',
    [true, true, undefined],
    ['', 'answer 1', 'answer 2'],
    'answer 3',
  ],
  [
    'if the user declines the question in a reply, `Cancelled` is thrown',
    [true, false],
    ['', 'answer 1'],
    'interrupted',
  ],
])('`withConfirmation()`: %s', async (_, says, asked, end) => {
  const sent: string[] = [];
  const send = async (earlier = '') => `answer ${sent.push(earlier)}`;
  const question = () => {
    const yes = says[sent.length - 1];
    return yes === undefined ? undefined : Promise.resolve(yes);
  };
  const got = await withConfirmation(send, question).catch((error: unknown) => error);
  expect(got instanceof Cancelled ? 'interrupted' : got).toBe(end);
  expect(sent).toEqual(asked);
});

import { expect, test } from 'vitest';
import { Cancelled } from '#/base/failure';
import { withConfirmation } from './with_confirmation';

test.each<[string, (boolean | undefined)[], string[], string]>([
  ['returns a reply that contains no question', [undefined], [''], 'answer 1'],
  [
    'sends the call again each time the user agrees',
    [true, true, undefined],
    ['', 'answer 1', 'answer 2'],
    'answer 3',
  ],
  ['throws `Cancelled` if the user declines', [true, false], ['', 'answer 1'], 'interrupted'],
])('`withConfirmation()` %s', async (_, says, asked, end) => {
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

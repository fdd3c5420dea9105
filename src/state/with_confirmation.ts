import { Cancelled } from '#/base/failure';

/**
 * For calls whose reply may ask the user something, such as whether a higher price is accepted. If the user agrees, the
 * call is sent again, with this reply as the argument. If the user declines, this throws `Cancelled`.
 *
 * `question` shows the question. It returns undefined if the reply asks nothing.
 *
 *     await withConfirmation(
 *       (asked) => makeOffer(id, price, asked?.ty),
 *       ({ code, msg }) => (ASKS.includes(code) ? ask(msg) : undefined),
 *     );
 */
export async function withConfirmation<Answer>(
  send: (asked?: Answer) => Promise<Answer>,
  question: (answer: Answer) => Promise<boolean> | undefined,
): Promise<Answer> {
  let answer = await send();
  for (let agreed = question(answer); agreed; agreed = question(answer)) {
    if (!(await agreed)) throw new Cancelled();
    answer = await send(answer);
  }
  return answer;
}

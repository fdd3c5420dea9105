import { Cancelled } from '#/base/failure';

/**
 * For calls whose answer may be a question: the same call goes again with what the answer gave, once the user agrees.
 * `question` asks the user, or answers undefined when the answer needs no word.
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

import { mayPass } from './failure';
import { pause } from './pause';

/** Tests play a bad line themselves: there, one failure is enough. */
export const insistence = { tries: 3 };
const RETRY_MS = 500;
/** Who has waited so long already learns of the failure. */
const LONG_MS = 15_000;

/** For what does no harm twice, and whose failure would cost the user more than the wait: a bad line gets further tries. */
export async function insist<Answer>(send: () => Promise<Answer>): Promise<Answer> {
  const begun = performance.now();
  for (let tries = 1; ; tries++) {
    try {
      return await send();
    } catch (error) {
      if (!mayPass(error) || tries >= insistence.tries || performance.now() - begun > LONG_MS) throw error;
    }
    await pause(RETRY_MS * tries);
  }
}

import { mayPass } from './failure';
import { pause } from './pause';

const TRIES = 3;
const RETRY_MS = 1000;

/** For what does no harm twice, and whose failure would cost the user more than the wait: a bad line gets further tries. */
export async function insist<Answer>(send: () => Promise<Answer>): Promise<Answer> {
  for (let tries = 1; ; tries++) {
    try {
      return await send();
    } catch (error) {
      if (!mayPass(error) || tries === TRIES) throw error;
    }
    await pause(RETRY_MS * tries);
  }
}

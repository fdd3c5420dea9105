import { Failure } from '#/base/failure';

// A `Failure` that nobody catches isn't an error, as in `src/main.tsx`. Otherwise, a test would fail if it closes a page
// whose action is still running.
const listeners = process.listeners('unhandledRejection');
process.removeAllListeners('unhandledRejection');
process.on('unhandledRejection', (reason, promise) => {
  if (!(reason instanceof Failure)) for (const listener of listeners) listener(reason, promise);
});

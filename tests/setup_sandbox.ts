import { afterEach, beforeEach } from 'vitest';
import { stack } from '#/navigation';
import { openSignedInDevice } from './device';

/**
 * Gives each test of the file its own sandbox and a signed-in device, and closes all pages after each test. The
 * returned object is empty until the first test starts.
 */
export function setupSandbox(brand?: string): Awaited<ReturnType<typeof openSignedInDevice>> {
  const server = {} as Awaited<ReturnType<typeof openSignedInDevice>>;
  beforeEach(async () => {
    Object.assign(server, await openSignedInDevice(undefined, brand));
  });
  afterEach(() => {
    stack.close(() => true);
    server.sandbox.stop();
  });
  return server;
}

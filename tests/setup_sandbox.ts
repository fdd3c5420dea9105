import { afterEach, beforeEach } from 'vitest';
import { stack } from '#/navigation';
import { openSignedInDevice } from './device';

/** For a file of flows: each test gets a signed-in device beside a sandbox of its own, and begins without a page. */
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

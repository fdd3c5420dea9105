import { afterEach, beforeEach } from 'vitest';
import { stack } from '#/navigation';
import { roadToSandbox } from './road';

/** For a file of flows: each test gets a signed-in device beside a sandbox of its own, and begins without a page. */
export function sandboxForEach(brand?: string): Awaited<ReturnType<typeof roadToSandbox>> {
  const server = {} as Awaited<ReturnType<typeof roadToSandbox>>;
  beforeEach(async () => {
    Object.assign(server, await roadToSandbox(undefined, brand));
  });
  afterEach(() => {
    stack.close(() => true);
    server.sandbox.stop();
  });
  return server;
}

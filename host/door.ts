import { randomUUID } from 'node:crypto';
import type { Server } from 'node:http';
import { WebSocketServer } from 'ws';
import { serveHost } from '../src/platform/bridge';
import type { NodeHost } from '../src/platform/person';

/** Lets the pages that this server serves call a host; answers the key that their address must hold. */
export function openDoor(server: Server, hostOf: (closed: AbortSignal) => NodeHost): string {
  const key = randomUUID();
  const sockets = new WebSocketServer({ noServer: true });
  server.on('upgrade', (request, socket, head) => {
    const { pathname, searchParams } = new URL(request.url ?? '', 'http://localhost');
    if (pathname !== '/host') return; // the development server has a socket of its own
    const own = request.headers.origin === `http://${request.headers.host}`;
    if (!own || searchParams.get('key') !== key) return socket.destroy();
    sockets.handleUpgrade(request, socket, head, (page) => {
      const closed = new AbortController();
      page.on('close', () => closed.abort());
      serveHost(
        {
          send: (message) => page.send(message),
          onMessage: (take) => page.on('message', (data: Buffer) => take(data.toString())),
          onClose: (react) => page.on('close', react),
        },
        hostOf(closed.signal),
      );
    });
  });
  return key;
}

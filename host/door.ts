import { randomUUID } from 'node:crypto';
import type { Server } from 'node:http';
import { WebSocketServer } from 'ws';
import { serveHost } from '../src/platform/bridge';
import type { NodeHost } from '../src/platform/person';

/** Any page on this desk may come, break off, or send too much. An error that nobody hears would end this program. */
const endsByItself = () => undefined;

/**
 * Lets the pages that this server serves call a host; answers the key that their address must hold. No other page gets to
 * a web-socket of the server: the one for developers ends this program at a wrong word.
 */
export function openDoor(server: Server, hostOf: (closed: AbortSignal) => NodeHost): string {
  const key = randomUUID();
  const sockets = new WebSocketServer({ noServer: true });
  const others = server.listeners('upgrade');
  server.removeAllListeners('upgrade');
  server.on('upgrade', (request, socket, head) => {
    socket.on('error', endsByItself);
    if (request.headers.origin !== `http://${request.headers.host}`) return socket.destroy();
    const [path, query] = request.url!.split('?');
    if (path !== '/host') {
      for (const take of others) take.call(server, request, socket, head);
      return;
    }
    if (new URLSearchParams(query).get('key') !== key) return socket.destroy();
    sockets.handleUpgrade(request, socket, head, (page) => {
      page.on('error', endsByItself);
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

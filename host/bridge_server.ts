import { randomUUID } from 'node:crypto';
import type { IncomingMessage, Server, ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocketServer } from 'ws';
import { serveHost } from '../src/platform/bridge';
import type { NodeHost } from '../src/platform/browser_calls';

/** Any page on this desk may come, break off, or send too much. An error that nobody hears would end this program. */
const ignoreError = () => undefined;

/** Hears an event before those who listen for it now: they only get what passes. */
function interceptEvent<Given extends unknown[]>(
  server: Server,
  event: string,
  passes: (...given: Given) => boolean,
): void {
  const others = server.listeners(event);
  server.removeAllListeners(event);
  server.on(event, (...given: Given) => {
    if (passes(...given)) for (const take of others) take.apply(server, given);
  });
}

/** What is no path ends this program, and the server for developers opens files in an editor for any page of the web. */
const isAllowedRequest = ({ url = '', headers }: IncomingMessage): boolean =>
  url.startsWith('/') && (!url.startsWith('/__') || headers['sec-fetch-site'] === 'same-origin');

/**
 * Lets the pages that this server serves call a host; answers the key that their address must hold. No other page gets to
 * a web-socket of the server: the one for developers ends this program at a wrong word.
 */
export function startBridgeServer(server: Server, hostOf: (closed: AbortSignal) => NodeHost): string {
  const key = randomUUID();
  const sockets = new WebSocketServer({ noServer: true });
  interceptEvent(server, 'request', (request: IncomingMessage, response: ServerResponse) => {
    const passes = isAllowedRequest(request);
    if (!passes) response.writeHead(404).end();
    return passes;
  });
  interceptEvent(server, 'upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    socket.on('error', ignoreError);
    const [path, query] = request.url!.split('?');
    const isOwn = request.headers.origin === `http://${request.headers.host}`;
    if (isOwn && path !== '/host') return true;
    if (isOwn && new URLSearchParams(query).get('key') === key) visit(request, socket, head);
    else socket.destroy();
    return false;
  });
  const visit = (request: IncomingMessage, socket: Duplex, head: Buffer) =>
    sockets.handleUpgrade(request, socket, head, (page) => {
      page.on('error', ignoreError);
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
  return key;
}

import { randomUUID } from 'node:crypto';
import type { IncomingMessage, Server, ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import { serveHost } from '../src/platform/bridge';
import type { NodeHost } from '../src/platform/browser_calls';

/**
 * The listener for `error` events of sockets. Without a listener, an error would end this process. Any web page on this
 * computer can cause such errors.
 */
const ignoreError = () => undefined;

/** Calls `passes` for each event. The existing listeners only get the event if `passes` returns true. */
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

/**
 * Blocks two kinds of requests. An address that isn't a path would crash this process. Addresses that begin with "/__"
 * belong to Vite's development server: any web page could use them to open files in the developer's editor.
 */
const isAllowedRequest = ({ url = '', headers }: IncomingMessage): boolean =>
  url.startsWith('/') && (!url.startsWith('/__') || headers['sec-fetch-site'] === 'same-origin');

/**
 * Whether a page with this origin is from this server. Doesn't compare the origin with the `Host` header, because the
 * domain of another site can point to this computer. The name "localhost" is safe: browsers always connect it to this
 * computer.
 */
function isOwnOrigin(server: Server, origin: string | undefined): boolean {
  const { address, port } = server.address() as AddressInfo;
  return [address, '127.0.0.1', '[::1]', 'localhost'].some(
    (name) => origin === new URL(`http://${name}:${port}`).origin,
  );
}

/**
 * Lets pages of this server call the host that `hostOf` creates. The address of such a page must contain the key that
 * this function returns.
 *
 * Pages from other sites can't open any WebSocket of this server. Otherwise, one invalid message to Vite's own
 * WebSocket could end this process.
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
    const { origin, 'sec-websocket-protocol': protocol } = request.headers;
    const isOwn = isOwnOrigin(server, origin);
    const isPing = protocol === 'vite-ping';
    if (isOwn && !isPing && path !== '/host') return true;
    const mayCall = new URLSearchParams(query).get('key') === key;
    if (isOwn && (isPing || mayCall))
      sockets.handleUpgrade(request, socket, head, (page) => {
        page.on('error', ignoreError);
        // With a "vite-ping" connection, Vite's page only tests whether the server is running. Vite doesn't handle
        // errors of such a connection, so this code accepts it instead.
        if (isPing) page.close();
        else serve(page);
      });
    else socket.destroy();
    return false;
  });
  const serve = (page: WebSocket) => {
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
  };
  return key;
}

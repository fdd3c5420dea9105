import type { IncomingMessage, Server, ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import { sleep } from '../src/base/sleep';
import { OPEN_ELSEWHERE, serveHost } from '../src/platform/bridge';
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
 * How long a new window waits until the connection of the previous one is closed. A reload closes it at once, but on a
 * busy computer, the new page can be faster.
 */
const RELOAD_MS = 2000;

/**
 * Lets a page of this server call the host that `hostOf` creates. The address of the page must contain the `key`.
 *
 * Only one window can use the host. For any other window, the connection is closed with the code `OPEN_ELSEWHERE`. If
 * the address of the connection contains "take-over", this window replaces the previous one.
 *
 * Pages from other sites can't open any WebSocket of this server. Otherwise, one invalid message to Vite's own
 * WebSocket could end this process.
 */
export function startBridgeServer(
  server: Server,
  key: string,
  hostOf: (closed: AbortSignal) => NodeHost,
): void {
  const sockets = new WebSocketServer({ noServer: true });
  /** Ends the window that uses the host. Undefined if there is none. */
  let current: AbortController | undefined;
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
    const params = new URLSearchParams(query);
    const accept = (react: (page: WebSocket) => void) =>
      sockets.handleUpgrade(request, socket, head, (page) => {
        page.on('error', ignoreError);
        react(page);
      });
    // With a "vite-ping" connection, Vite's page only tests whether the server is running. Vite doesn't handle errors of
    // such a connection, so this code accepts it instead.
    if (isOwn && isPing) accept((page) => page.close());
    else if (isOwn && params.get('key') === key) void admit(accept, params.has('take-over'));
    else socket.destroy();
    return false;
  });
  const admit = async (accept: (react: (page: WebSocket) => void) => void, takesOver: boolean) => {
    if (takesOver) current?.abort();
    if (current) await sleep(RELOAD_MS, current.signal);
    accept((page) => (current ? page.close(OPEN_ELSEWHERE) : serve(page)));
  };
  const serve = (page: WebSocket) => {
    const closed = (current = new AbortController());
    closed.signal.addEventListener('abort', () => {
      current = undefined;
      page.close(OPEN_ELSEWHERE); // has no effect if the page has closed the connection
    });
    page.on('close', () => closed.abort());
    serveHost(
      {
        send: (message) => page.send(message),
        onMessage: (take) =>
          page.on('message', (data: Buffer) => {
            if (!closed.signal.aborted) take(data.toString());
          }),
        onClose: (react) => closed.signal.addEventListener('abort', react),
      },
      hostOf(closed.signal),
    );
  };
}

import { createServer, type IncomingMessage, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { buffer } from 'node:stream/consumers';
import type { Host } from '../src/platform/host';

/** Headers that belong to a single connection, or that would carry cookies. They aren't passed on. */
const OWN_HEADERS =
  /^(?:host|connection|keep-alive|transfer-encoding|content-length|accept-encoding|content-encoding|cookie|set-cookie)$/;

/** The name of the page. All other addresses lead to the API. */
const PAGE = 'app_page.html';

/**
 * A browser lets a page read the replies of the API only if both have the same origin. So this server has a port of its
 * own, returns the page there, and passes all other requests on to the API. It ends when `closed` is aborted.
 */
export function apiPage(apiUrl: string, closed?: AbortSignal): Pick<Host, 'showAtApi'> {
  const api = new URL(apiUrl);
  let html = '';
  let listening: Promise<string> | undefined;

  async function passOn({ method, url = '', headers }: IncomingMessage, body: Buffer, own: string) {
    const sent = Object.entries(headers).filter(([name]) => !OWN_HEADERS.test(name));
    const reply = await fetch(api.origin + url, {
      method,
      // Servers can refuse requests from the pages of other sites.
      headers: sent.map(([name, value]) => [name, String(value).replace(own, api.origin)]),
      body: body.length > 0 ? new Uint8Array(body) : undefined,
    });
    return {
      status: reply.status,
      headers: Object.fromEntries([...reply.headers].filter(([name]) => !OWN_HEADERS.test(name))),
      body: Buffer.from(await reply.arrayBuffer()),
    };
  }

  const listen = async (): Promise<string> => {
    const server: Server = createServer(async (request, response) => {
      try {
        const { url = '' } = request;
        // Otherwise `url` could change the host in the address of the API.
        if (!url.startsWith('/')) return void response.writeHead(404).end();
        if (url === api.pathname + PAGE) {
          response.writeHead(200, {
            'content-type': 'text/html; charset=utf-8',
            'cache-control': 'no-store',
          });
          return void response.end(html);
        }
        const reply = await passOn(request, await buffer(request), origin);
        response.writeHead(reply.status, reply.headers).end(reply.body);
      } catch (error) {
        console.error(`The API can't be reached: ${(error as Error).message}`);
        response.writeHead(502).end();
      }
    });
    await new Promise<void>((ready, fail) => server.once('error', fail).listen(0, '127.0.0.1', ready));
    server.unref();
    closed?.addEventListener('abort', () => {
      server.close();
      server.closeAllConnections();
    });
    const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
    return origin;
  };

  return {
    showAtApi: async (page) => {
      ({ html } = page);
      return (await (listening ??= listen())) + api.pathname + PAGE;
    },
  };
}

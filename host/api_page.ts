import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { buffer } from 'node:stream/consumers';
import type { Host } from '../src/platform/host';

/** The name of the page. All other addresses lead to the API. */
const PAGE = 'app_page.html';

/** These headers aren't passed on: they belong to one connection, or contain cookies. */
const NOT_PASSED =
  /^(?:host|connection|keep-alive|transfer-encoding|content-length|accept-encoding|content-encoding|cookie|set-cookie)$/;

/**
 * A browser lets a page read the replies of the API only if both have the same origin. So this server has a port of its
 * own, returns the page there, and passes all other requests on to the API. It ends when `closed` is aborted.
 */
export function apiPage(apiUrl: string, closed?: AbortSignal): Pick<Host, 'showAtApi'> {
  let html = '';
  let address: Promise<string> | undefined;

  async function listen(): Promise<string> {
    const api = new URL(apiUrl);
    const server = createServer(async (request, response) => {
      try {
        if (request.url!.split('?')[0] === api.pathname + PAGE) {
          response.setHeader('content-type', 'text/html; charset=utf-8');
          response.setHeader('cache-control', 'no-store');
          response.end(html);
        } else if (request.headers['sec-fetch-site'] === 'same-origin')
          await passOn(request, response, own, api.origin);
        else response.writeHead(403).end(); // the request comes from another web site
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
    const own = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
    return own + api.pathname + PAGE;
  }

  return {
    showAtApi: (page) => {
      ({ html } = page);
      return (address ??= listen());
    },
  };
}

/**
 * Sends a request of the page to the server `api`. The request looks as if the page came from there, too. The browser
 * follows redirects itself, because they can lead to another server.
 */
async function passOn(request: IncomingMessage, response: ServerResponse, own: string, api: string) {
  const { method, url, headers } = request;
  const body = await buffer(request);
  const reply = await fetch(api + url, {
    method,
    headers: Object.entries(headers).flatMap(([name, value]) =>
      NOT_PASSED.test(name) ? [] : [[name, String(value).replace(own, api)] as [string, string]],
    ),
    body: body.length > 0 ? new Uint8Array(body) : undefined,
    redirect: 'manual',
  });
  const content = Buffer.from(await reply.arrayBuffer());
  for (const [name, value] of reply.headers)
    if (!NOT_PASSED.test(name)) response.setHeader(name, value.replace(api, own));
  response.writeHead(reply.status).end(content);
}

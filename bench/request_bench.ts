import { getRemarks } from '#/api/portfolio/remarks';
import { host, type HttpRequest } from '#/platform/host';
import { openSignedInDevice } from '../tests/device';
import { type Result, timeOf } from './measure';

/** Measures an API call through the whole HTTP client. Compares it with a plain `fetch` of the same request. */
export default async function requests(): Promise<readonly Result[]> {
  const { sandbox } = await openSignedInDevice();
  // Every reply renews the cookies, and the client stores them. In the app, this doesn't block the page. So the
  // benchmark doesn't measure it.
  host.writeFile = async () => undefined;
  let page = 0;
  const list = () => getRemarks({ page: (page++ % 2) + 1, limit: 20 }, '');

  let sent: HttpRequest | undefined;
  const send = host.http.bind(host);
  host.http = (request, signal) => send((sent = request), signal);
  await list();
  host.http = send;
  const { url, method, headers, body } = sent!;
  const fetchSame = async () => {
    const reply = await fetch(url, {
      method,
      headers: headers as [string, string][],
      body: body as BodyInit,
    });
    return reply.arrayBuffer();
  };

  const [client, plain] = [await timeOf(list), await timeOf(fetchSame)];
  sandbox.stop();
  return [
    { name: 'a list call through the HTTP client', value: client, unit: 'ms' },
    { name: 'the same bytes by plain fetch', value: plain, unit: 'ms' },
    { name: 'client / fetch', value: client / plain, unit: 'times', aim: 2 },
  ];
}

import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { stack } from '#/navigation';
import { ScannerLogic } from '#/pages/home/scanner_page';
import type { Sandbox } from '../sandbox/sandbox';
import { openSignedInDevice } from './device';
import { openPage } from './open_page';
import { stubPages } from './stub_pages';

let sandbox: Sandbox;
beforeAll(async () => {
  stubPages();
  ({ sandbox } = await openSignedInDevice());
});
afterAll(() => sandbox.stop());
beforeEach(() => stack.close(() => true));

const openScanner = () => openPage(ScannerLogic, undefined, '/scanner').logic;
const scan = (text: string) => openScanner().take(text);

/** The path of each open page, followed by the values of its parameters. */
const opened = () =>
  stack.entries.map(({ address }) => {
    const [path, query] = address.split('?', 2);
    return [path, ...new URLSearchParams(query).values()];
  });

const answers = (data: object) =>
  sandbox.injectFaults('user_zh/app_ewm_sy', { body: JSON.stringify({ code: 1, msg: '', data }) });

test('after a scan, the app opens the address that the server returns, and never the scanned address', async () => {
  answers({ url: 'https://www.a.example/x?to=www.b.example&c=1', header: '1', cookie_set: '0&url=x' });
  await scan('https://scanned.example/');
  const url = 'https://app-http.a.example/x?to=www.b.example&c=1';
  expect(opened()).toEqual([['/app/webview', url, '1', '0&url=x']]);
  const [form] = sandbox.formsOf('user_zh/app_ewm_sy');
  expect(Buffer.from(form!.url!, 'base64').toString()).toBe('https://scanned.example/');
});

test.each([
  [
    'if the server refuses a scanned link, the app shows the link as plain text, exactly as it was scanned',
    'http://foreign.example/a?b=1&c#d',
  ],
  [
    'a scanned link in capital letters is shown as plain text, exactly as it was scanned',
    'HTTPS://A.EXAMPLE',
  ],
  [
    'if the scanned code contains plain text, the app shows this text exactly as it was scanned',
    'hello & # 世界\nline',
  ],
  ['if the scanned code contains a number, the app shows this number exactly as it was scanned', '12'],
  [
    'if the scanned code contains a JSON array, the app shows the array as plain text, exactly as it was scanned',
    '[{"type":"smdl","token":"t"}]',
  ],
])('if a scanned code has no function in the app, its text is shown: %s', async (_, text) => {
  await scan(text);
  expect(opened()).toEqual([['/app/user/scan_result', text]]);
});

test("a scan of the website's sign-in code opens the page that confirms the sign-in", async () => {
  await scan('{"type":"smdl","token":"a&b=c"}');
  expect(opened()).toEqual([['/app/webview', `${sandbox.url}user_zh/smlogin_sao?token=a%26b%3Dc`]]);

  stack.close(() => true);
  for (const text of ['', '{"type":"smdl"}', '{"type":"other","token":"t"}', '{}']) await scan(text);
  expect(new Set(opened().map(String))).toEqual(new Set(['/scanner']));
});

test('a reply that arrives after the scanner was closed opens nothing', async () => {
  const late = sandbox.holdReply('user_zh/app_ewm_sy');
  const logic = openScanner();
  const done = logic.take(`${sandbox.url}news/1.htm`);
  await late.done;
  logic.close();
  late.release();
  await done;
  expect(opened()).toEqual([]);
});

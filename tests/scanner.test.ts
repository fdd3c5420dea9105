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

/** The pages that are open, and what they got. */
const opened = () =>
  stack.entries.map(({ address }) => {
    const [path, query] = address.split('?', 2);
    return [path, ...new URLSearchParams(query).values()];
  });

const answers = (data: object) =>
  sandbox.injectFaults('user_zh/app_ewm_sy', { body: JSON.stringify({ code: 1, msg: '', data }) });

test('a link opens what the registrar says, on the host for the app; never the scanned one', async () => {
  answers({ url: 'https://www.a.example/x?to=www.b.example&c=1', header: '1', cookie_set: '0&url=x' });
  await scan('https://scanned.example/');
  const url = 'https://app-http.a.example/x?to=www.b.example&c=1';
  expect(opened()).toEqual([['/app/webview', url, '1', '0&url=x']]);
  const [form] = sandbox.formsOf('user_zh/app_ewm_sy');
  expect(Buffer.from(form!.url!, 'base64').toString()).toBe('https://scanned.example/');
});

test.each([
  ['a link that the registrar refuses', 'http://foreign.example/a?b=1&c#d'],
  ['a link in capital letters', 'HTTPS://A.EXAMPLE'],
  ['a text', 'hello & # 世界\nline'],
  ['a number', '12'],
  ['a list', '[{"type":"smdl","token":"t"}]'],
])('%s is shown as it is', async (_, text) => {
  await scan(text);
  expect(opened()).toEqual([['/app/user/scan_result', text]]);
});

test('a code of the web site signs in there; others of its codes leave the scanner', async () => {
  await scan('{"type":"smdl","token":"a&b=c"}');
  expect(opened()).toEqual([['/app/webview', `${sandbox.url}user_zh/smlogin_sao?token=a%26b%3Dc`]]);

  stack.close(() => true);
  for (const text of ['', '{"type":"smdl"}', '{"type":"other","token":"t"}', '{}']) await scan(text);
  expect(new Set(opened().map(String))).toEqual(new Set(['/scanner']));
});

test('an answer that comes after the scanner was left opens nothing', async () => {
  const late = sandbox.holdReply('user_zh/app_ewm_sy');
  const logic = openScanner();
  const done = logic.take(`${sandbox.url}news/1.htm`);
  await late.done;
  logic.close();
  late.release();
  await done;
  expect(opened()).toEqual([]);
});

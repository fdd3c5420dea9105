import { execSync } from 'node:child_process';
import { type Browser, chromium, type Page } from 'playwright-core';
import { currentAccount, knownAccounts, preferences } from '#/storage';
import { readSettings, type Settings, withSandboxServers } from '../host/settings';
import { start, type StartOptions } from '../host/start';
import type { Sandbox } from '../sandbox/sandbox';
import { newFolder } from './desk';
import { openDevice, signIn } from './device';
import { payForAll } from './pay_for_all';

export interface Running {
  readonly app: Awaited<ReturnType<typeof start>> & { readonly sandbox: Sandbox };
  readonly browser: Browser;
  readonly stop: () => Promise<void>;
}

/** The built app, together with the gallery and `inside.ts`. */
export const WITH_TESTS: StartOptions = {
  built: true,
  buildWith: {
    rolldownOptions: {
      input: { index: 'index.html', gallery: 'gallery.html', inside: 'tests/inside.ts' },
      preserveEntrySignatures: 'strict',
      // The app's own code splitting puts the start of the app into a file that `gallery` and `inside` would load, too.
      // Then these two would also start the app.
      output: { entryFileNames: '[name].js', codeSplitting: true },
    },
  },
};

/** Starts the app with its sandbox, and a Chromium. A user without unpaid domains is signed in. */
export async function startUsedApp(
  options: StartOptions = {},
  flags: readonly string[] = [],
): Promise<Running> {
  const executablePath = execSync('command -v chromium', { encoding: 'utf8' }).trim();
  const { brand = 'korvan', folder = newFolder() } = options;
  const app = await start({ ...options, folder, port: 0 });
  const sandbox = app.sandbox!;
  await useDevice(withSandboxServers(readSettings(brand), sandbox.url), folder, sandbox);
  payForAll(sandbox.world);
  const browser = await chromium.launch({
    executablePath,
    args: ['--no-sandbox', ...flags],
    ignoreDefaultArgs: ['--disable-back-forward-cache'], // users have this cache, too
  });
  const stop = async () => {
    await browser.close();
    await app.stop();
  };
  return { app: { ...app, sandbox }, browser, stop };
}

/** Stores on the device that the user has accepted the privacy policy and signed in. */
async function useDevice(settings: Settings, folder: string, { world }: Sandbox): Promise<void> {
  await openDevice(settings, folder);
  const { uid, user: email, kvapptoken: appMsgToken, suid, kfappid } = await signIn();
  const userId = String(uid);
  await knownAccounts.add({ userId, email, appMsgToken, suid, kfappid });
  await knownAccounts.saveMessageToken(userId, world.messageTokens.issue(world.trader));
  await currentAccount.update(userId);
  for (const flag of ['app_granted', 'is_page_update_read', 'is_login'] as const)
    await preferences.setBool(flag, true);
}

/**
 * Returns the compressed size of the scripts that a page of the built app had loaded at the time `by`. Scripts named
 * `desk.*` don't count, because a phone doesn't load them.
 */
export const codeLoaded = (page: Page, by: number): Promise<number> =>
  page.evaluate(async (end) => {
    const files = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const scripts = files.filter(
      ({ name, responseEnd }) => /\/(?!desk\.)[^/]+\.js$/.test(name) && responseEnd < end,
    );
    const sizes = scripts.map(async ({ name }) => {
      const { body } = await fetch(name);
      const zipped = new Response(body!.pipeThrough(new CompressionStream('gzip')));
      return (await zipped.arrayBuffer()).byteLength;
    });
    return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0);
  }, by);

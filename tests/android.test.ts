import { execFile, execFileSync, execSync } from 'node:child_process';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createServer as createHttpServer } from 'node:http';
import { createServer } from 'node:https';
import { type AddressInfo, connect } from 'node:net';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { Worker } from 'node:worker_threads';
import { chromium } from 'playwright-core';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { connectHost } from '#/platform/bridge';
import type { Host, HostError, HostEvent } from '#/platform/host';
import { makePackage, makeParts } from '../android/packages';
import { readSettings, withSandboxServers } from '../host/settings';
import { Sandbox } from '../sandbox/sandbox';
import { openPhonePage, solveCaptcha } from './browser';
import { newFolder } from './desk';
import { testHostContract } from './host_contract';
import { hasPhone, type Phone, preparePhone, SDK } from './phone';

const run = (tool: string, ...args: string[]) =>
  execFileSync(tool, args, { encoding: 'utf8', stdio: 'pipe' });

/**
 * Whether the tools that build Android packages are installed. `npm test` tries to install them, and prints a message
 * if it can't.
 */
const hasTools = () => {
  try {
    run('sh', 'android/need_tools.sh', 'look');
    return true;
  } catch {
    return false;
  }
};

test('the Android host implements every method of the Host interface', () => {
  const table = readFileSync('src/platform/host.ts', 'utf8');
  const java = ['host/CommonCalls', 'phone/PhoneCalls'].map((file) =>
    readFileSync(`android/src/registrar/${file}.java`, 'utf8'),
  );
  const names = (text: string, form: RegExp) => new Set([...text.matchAll(form)].map(([, name]) => name));
  const answered = names(java.join('\n'), /bridge\.on\(\s*\w+,\s*"(\w+)"/g);
  expect(answered.add('listen')).toEqual(names(table, /^  (?!constructor)(\w+)\(/gm));
});

describe.skipIf(!hasTools())('the Android packages can be built, and their host code runs on a JVM', () => {
  const work = newFolder();
  const apk = (brand: string) => join(work, `${brand}.apk`);
  /** The code of the Android package, converted from the dex format to a jar that the JVM of this machine can run. */
  const code = join(work, 'code.jar');
  let sandbox: Sandbox;
  let parts: Awaited<ReturnType<typeof makeParts>>;

  beforeAll(async () => {
    sandbox = await new Sandbox(readSettings('korvan')).start();
    parts = await makeParts(work);
    const packages = ['korvan', 'sorvi'].map((brand) => {
      const settings = withSandboxServers(readSettings(brand), sandbox.url);
      return makePackage(apk(brand), brand, settings, parts);
    });
    // enjarify needs Debian's own Python, so /usr/bin comes first in the path.
    const back = promisify(execFile)('enjarify', ['-o', code, parts.dex], {
      env: { ...process.env, PATH: `/usr/bin:${process.env.PATH}` },
    });
    await Promise.all([back, ...packages]);
  });
  afterAll(() => sandbox.stop());

  test.each([
    ['korvan', 'com.korvan.domain', '澜川', '#ff1f70eb'],
    ['sorvi', 'com.sorvi.domain', '索维', '#ffff4600'],
  ])(
    'the package of %s is signed, and has its own id, name, colour and URL schemes',
    (brand, id, name, colour) => {
      const file = apk(brand);
      run('apksigner', 'verify', file);
      run('zipalign', '-c', '-p', '4', file);
      const badge = run('aapt', 'dump', 'badging', file);
      expect(badge).toContain(`package: name='${id}' versionCode='100' versionName='1.0.0'`);
      expect(badge).toContain(`application: label='${name}' icon='res/mipmap/icon.xml'`);
      expect(badge).toContain("uses-permission: name='android.permission.USE_BIOMETRIC'");
      const manifest = run('aapt', 'dump', 'xmltree', file, 'AndroidManifest.xml');
      const schemes = [...manifest.matchAll(/android:scheme\(\w+\)="(\w+)"/g)].map(([, scheme]) => scheme);
      expect(schemes).toEqual([brand, `${brand}pay`]);
      expect(run('aapt2', 'dump', 'resources', file)).toMatch(new RegExp(`color/brand\\s+\\(\\) ${colour}`));
    },
  );

  test('makePackage() signs a package with the key in the settings', async () => {
    const keystore = join(work, 'keys');
    const store = ['-keystore', keystore, '-storetype', 'JKS', '-storepass', 'password'];
    for (const name of ['one', 'two']) {
      const key = `-genkeypair -keyalg RSA -alias ${name} -dname CN=${name} -keypass of-${name}`;
      run('keytool', ...key.split(' '), ...store);
    }
    const own = { keystore, password: 'password', alias: 'two', keyPassword: 'of-two' };
    const signed = async (signer: typeof own) => {
      const file = join(work, 'signed.apk');
      await makePackage(file, 'sorvi', readSettings('sorvi'), parts, signer);
      return run('apksigner', 'verify', '--print-certs', file);
    };
    await expect(signed({ ...own, password: 'wrong' })).rejects.toThrow(
      /^.*keys can't sign: .* password was incorrect$/,
    );
    await expect(signed({ ...own, keyPassword: 'wrong' })).rejects.toThrow(
      /^.*alias "two".* Wrong password\?$/,
    );
    expect(await signed(own)).toContain('CN=two');
  });

  describe.skipIf(!hasPhone())('the app runs on a phone', () => {
    const hosts = join(work, 'hosts');
    const keystore = join(work, 'server');
    let jvm: ReturnType<typeof preparePhone>;
    const startApp = (options?: Parameters<typeof jvm.startApp>[1]) => jvm.startApp(apk('korvan'), options);

    beforeAll(() => {
      writeFileSync(hosts, '127.0.0.1 localhost\n127.0.0.2 twice.example\n127.0.0.1 twice.example\n');
      const name = ['-dname', 'CN=localhost, O=Example', '-ext', 'san=dns:localhost'];
      const store = ['-keystore', keystore, '-storetype', 'PKCS12', '-storepass', 'password'];
      run('keytool', '-genkeypair', '-keyalg', 'EC', ...name, ...store);
      jvm = preparePhone(code, parts.jar, [
        `-Djdk.net.hosts.file=${hosts}`,
        `-Djavax.net.ssl.trustStore=${keystore}`,
        '-Djavax.net.ssl.trustStorePassword=password',
      ]);
    });

    testHostContract(
      'its host',
      async (settings, folder) => (await startApp({ settings, folder })).host,
      SDK >= 28,
    );

    test('if the app is killed while it writes a value, the old or the new value is stored', async () => {
      const folder = newFolder();
      const file = { path: 'preferences.json' };
      const { host } = await startApp({ folder });
      const write = async (text: string) => {
        await host.writeFile({ ...file, bytes: new TextEncoder().encode(text) });
        await host.writeSecret({ name: 'changed', value: text });
      };
      await host.writeSecret({ name: 'kept', value: 'safe' });
      await write('old');
      const { copies, stop } = await jvm.followSteps(folder);
      await write('new');
      await stop();

      const found = new Set<string>();
      for (const copy of readdirSync(copies)) {
        const after = await startApp({ folder: join(copies, copy) });
        const texts = [
          new TextDecoder().decode((await after.host.readFile(file)) ?? undefined),
          await after.host.readSecret({ name: 'changed' }),
          await after.host.readSecret({ name: 'kept' }),
        ];
        found.add(texts.join());
      }
      expect(found).toEqual(new Set(['old,old,safe', 'new,old,safe', 'new,new,safe']));
    });

    test('a photo of 12 MB can be written and read through the bridge with 40 MB of memory', async () => {
      const { host, phone } = await startApp();
      await phone.fillMemory({ megabytes: 40 });
      const bytes = Uint8Array.from({ length: 12_000_000 }, (_, i) => i * 7);
      await host.writeFile({ path: 'photo', bytes });
      expect(Buffer.compare((await host.readFile({ path: 'photo' }))!, bytes)).toBe(0);
    });

    test("if a file picker returns the address of one of the client's own private files, the client refuses the file", async () => {
      const { host, phone } = await startApp();
      const own = 'com.korvan.domain.camera';
      const answers = [
        'content://com.other.files/document/7',
        'file:///data/data/com.korvan.domain/databases/korvan4.0.db',
        `content://${own}/..%2F..%2Fdatabases%2Fkorvan4.0.db`,
        `content://0@${own}/..%2F..%2Fdatabases%2Fkorvan4.0.db`,
      ];
      const found: (string | undefined)[] = [];
      for (const file of answers) {
        const picked = host.pickImage({ from: 'album' }).catch(({ fault }: HostError) => ({ name: fault }));
        await visit(phone);
        await phone.comeBack({ files: [file] });
        found.push((await picked)?.name);
      }
      expect(found).toEqual(['cat.png', 'failed', 'failed', 'failed']);
    });

    test('a keystore that fails for a moment destroys no secret and no key', async () => {
      const { host, phone } = await startApp();
      const secret = { name: 'mfa_aes_key', value: 'old' };
      await host.writeSecret(secret);
      for (const calls of [1, 2, 99]) {
        await phone.failKeystore({ calls });
        await host.readSecret(secret).catch(() => undefined);
        await phone.failKeystore({ calls });
        await host.writeSecret({ name: 'password', value: 'new' }).catch(() => undefined);
        await phone.failKeystore({ calls: 0 });
        expect(await host.readSecret(secret), `after ${calls} failures`).toBe('old');
      }
      // After the answer "keyNotFound", the app would forget that the user can sign in with a fingerprint.
      await phone.failKeystore({ calls: 99 });
      const job = { alias: 'finger', payload: 'x', prompt: { title: '请验证身份', cancel: '取消' } };
      expect(await host.signWithKey(job)).toEqual({ fault: 'unknown' });
    });

    test('on a new phone, the copied secrets count as missing, and new secrets can be stored', async () => {
      const { host, phone } = await startApp();
      const secret = { name: 'password', value: 'old' };
      await host.writeSecret(secret);
      await phone.replaceKeys({});
      expect(await host.readSecret(secret)).toBeNull();
      await host.writeSecret({ ...secret, value: 'new' });
      expect(await host.readSecret(secret)).toBe('new');
    });

    test('secrets can be stored if the phone only creates keys of 128 bits, and an older key of 256 bits stays', async () => {
      for (const key of [{}, { bits: 256 }]) {
        const { host, phone } = await startApp();
        await phone.replaceKeys(key);
        await host.writeSecret({ name: 'password', value: 'safe' });
        expect(await host.readSecret({ name: 'password' })).toBe('safe');
      }
    });

    test('permission() returns what the user has decided', async () => {
      const { host, phone } = await startApp();
      const [photos, access] =
        SDK < 33 ? ['READ_EXTERNAL_STORAGE', 'granted'] : ['READ_MEDIA_VISUAL_USER_SELECTED', 'limited'];
      const steps = [
        ['camera', { granted: [], mayAskAgain: true }, 'denied'],
        ['camera', { granted: [] }, 'blocked'],
        ['camera', { granted: [CAMERA] }, 'granted'],
        ['photos', { granted: [`android.permission.${photos}`] }, access],
      ] as const;
      for (const [name, answer, state] of steps) {
        const asked = host.permission({ name, ask: true });
        await visit(phone);
        await phone.decide(answer);
        expect(await asked).toBe(state);
        expect(await host.permission({ name, ask: false })).toBe(state === 'blocked' ? 'denied' : state);
      }
    });

    test('two questions for permissions at the same time are both asked', async () => {
      const { host, phone } = await startApp();
      const states = [
        host.permission({ name: 'camera', ask: true }),
        host.permission({ name: 'microphone', ask: true }),
      ];
      for (let question = 0; question < 2; question++) {
        const { permissions } = await visit(phone);
        await phone.decide({ granted: permissions! });
      }
      expect(await Promise.all(states)).toEqual(['granted', 'granted']);
    });

    test('pickImage() returns the photo of the camera app, and null if the user has cancelled', async () => {
      const { host, phone } = await startApp();
      const first = host.pickImage({ from: 'camera' });
      await visit(phone);
      await phone.decide({ granted: [CAMERA] });
      expect(await visit(phone)).toMatchObject({ action: 'android.media.action.IMAGE_CAPTURE' });
      await phone.comeBack({ photo: 'cat' });
      expect((await first)?.bytes).toEqual(new TextEncoder().encode('cat'));

      const second = host.pickImage({ from: 'camera' });
      await visit(phone);
      await phone.comeBack({});
      expect(await second).toBeNull();
    });

    test('if the system ends the app while the user chooses a photo or a file, the next page learns that the result is lost', async () => {
      const { host, phone, port } = await startApp();
      const lost = { type: 'result-lost' };
      const cases = [
        [
          () => host.pickImage({ from: 'album' }),
          () => phone.comeBack({ files: ['content://files/1'] }),
          [lost],
        ],
        [() => phone.chooseFiles({ accept: '' }), () => phone.comeBack({}), [lost]],
        [() => host.permission({ name: 'camera', ask: true }), () => phone.decide({ granted: [CAMERA] }), []],
      ] as const;
      for (const [leave, comeBack, expected] of cases) {
        void leave().catch(() => undefined); // never ends, because its page closes
        await visit(phone);
        await phone.restart({});
        await comeBack();
        const next = connectHost(port);
        const events: HostEvent[] = [];
        next.listen((event) => events.push(event));
        await next.app();
        expect(events).toEqual(expected);
      }
    });

    test('a third-party service gets the result of an app that it has opened', async () => {
      const { host, phone } = await startApp();
      const events: HostEvent[] = [];
      host.listen((event) => events.push(event));
      const picked = host.pickImage({ from: 'album' });
      await visit(phone);
      await phone.comeBack({});
      expect(await picked).toBeNull();
      await phone.openFromService({ number: 1 });
      await visit(phone);
      await phone.comeBack({});
      expect(await phone.serviceResults({})).toEqual([1]);
      await host.app();
      expect(events).toEqual([]);
    });

    test('a payment reaches the Alipay app, and its result reaches the page', async () => {
      const { host, phone } = await startApp();
      await phone.installAlipay({});
      const args = { order: 'app_id=7&sign=a%2Fb', scheme: 'korvanpay' };
      const payment = host.plugin({ channel: 'com.korvan.plugins.payment', method: 'pay', args });
      const result = 'resultStatus={9000};memo={};result={{"sign":"x"}}';
      const order = await vi.waitUntil(() => phone.payInAlipay({ result }), { timeout: 30_000 });
      expect(order).toContain(args.order);
      expect(await payment).toEqual({ resultStatus: '9000', memo: '', result: '{"sign":"x"}' });
    });

    // Robolectric has Android's own decoder from Android 10 on.
    test.skipIf(SDK < 29)(
      'a photo in the format HEIC becomes an upright JPEG, unless it cannot be decoded',
      async () => {
        const { host, phone } = await startApp();
        const pick = async (...parts: readonly Uint8Array[]) => {
          const picked = host.pickImage({ from: 'album' });
          await visit(phone);
          await phone.comeBack({ files: ['content://other.files/1'], content: bytesOf(...parts) });
          return (await picked)!;
        };
        const heic = Buffer.from('\0\0\0\x18ftypheic');
        const { name, bytes } = await pick(heic, TURNED);
        expect([name, sizeOf(bytes)]).toEqual(['cat.jpg', { width: 8, height: 16 }]);
        for (const parts of [[TURNED], [heic, heic]])
          expect(await pick(...parts)).toEqual({
            name: 'cat.png',
            bytes: bytesOf(...parts),
          });
      },
    );

    test('a file field of a page gets the files of other apps, and its own photos', async () => {
      const { phone } = await startApp();
      const files = ['content://other.files/1', 'content://other.files/2'];
      const cases = [
        [{ accept: 'image/*,.pdf', several: true }, [...files, 'file:///data/data/secret'], files],
        [{ accept: '' }, files.slice(1), files.slice(1)],
        [{ accept: '' }, undefined, []],
      ] as const;
      for (const [field, chosen, expected] of cases) {
        const found = phone.chooseFiles(field);
        await visit(phone);
        await phone.comeBack({ files: chosen });
        expect(await found).toEqual(expected);
      }
      expect(await phone.toast({})).toBeNull();
      const refused = phone.chooseFiles({ accept: '' });
      await visit(phone);
      await phone.comeBack({ files: ['file:///data/data/secret'] });
      expect([await refused, await phone.toast({})]).toEqual([[], '未能添加文件']);
      const film = phone.chooseFiles({ accept: 'video/*', capture: true });
      await visit(phone);
      await phone.decide({ granted: [CAMERA] });
      expect(await visit(phone)).toMatchObject({ action: 'android.media.action.VIDEO_CAPTURE' });
      await phone.comeBack({ photo: 'film' });
      expect(await film).toEqual([expect.stringMatching(/^content:.*\.mp4$/)]);
    });

    test('saveFile() writes to the place that the user has chosen', async () => {
      const { host, phone } = await startApp();
      const bytes = new TextEncoder().encode('账单');
      const saved = host.saveFile({ name: '账单.xlsx', bytes });
      await visit(phone);
      await phone.comeBack({ files: ['content://other.files/3'] });
      expect(await saved).toBe(true);
      expect(await phone.written({})).toBe('账单');
    });

    // Robolectric has a gallery from Android 10 on.
    test.skipIf(SDK < 29)('saveToGallery() leaves no empty picture if the storage is full', async () => {
      const { host, phone } = await startApp();
      const picture = { name: 'code.png', bytes: Uint8Array.of(1, 2, 3) };
      expect(await host.saveToGallery(picture)).toBe(true);
      await phone.fillStorage({});
      await expect(host.saveToGallery(picture)).rejects.toMatchObject({ fault: 'failed' });
      expect(await phone.countPictures({})).toBe(1);
    });

    test.skipIf(SDK < 28)('authenticate() returns how the prompt for a fingerprint has ended', async () => {
      const { host, phone } = await startApp();
      const cases = [
        [{ error: 0 }, {}],
        [
          { error: 10, message: 'cancelled' },
          { fault: 'userCanceled', message: 'cancelled' },
        ],
        [
          { error: 7, message: 'too many' },
          { fault: 'lockedOut', message: 'too many' },
        ],
        // Android 9 to 11 have no text for errors of a manufacturer.
        [{ error: 1001 }, { fault: 'unknown', message: '' }],
      ] as const;
      for (const [end, answer] of cases) {
        await phone.setFinger(end);
        expect(await host.authenticate({ title: '请验证身份', cancel: '取消' })).toEqual(answer);
      }
    });

    test('after the system has ended the app, it opens its last page again', async () => {
      const { phone } = await startApp();
      await phone.visited({ url: `${await phone.address({})}#/app/domain?id=%E4%B8%AD` });
      await phone.restart({});
      expect(await phone.address({})).toMatch(/#\/app\/domain\?id=%E4%B8%AD$/);
      await phone.visited({ url: `${await phone.address({})}${'x'.repeat(600_000)}` });
      await phone.restart({});
      expect((await phone.address({})).length, 'without the long address').toBeLessThan(200);
    });

    test('a page that ends the render process twice within a minute is not opened again', async () => {
      const { phone } = await startApp();
      await phone.visited({ url: `${await phone.address({})}#/app/webview` });
      await phone.endRenderer({});
      await expect.poll(() => phone.address({})).toContain('#/app/webview');
      await phone.visited({ url: await phone.address({}) });
      await phone.endRenderer({});
      await expect.poll(() => phone.address({})).not.toContain('#');
      await phone.visited({ url: await phone.address({}) });
      await phone.endRenderer({});
      await expect.poll(() => phone.isOpen({})).toBe(false);
    });

    test('if the system ends the render process again and again in the background, the app keeps its page', async () => {
      const { phone } = await startApp();
      await phone.visited({ url: `${await phone.address({})}#/app/mine` });
      for (let end = 0; end < 4; end++) {
        const before = await phone.address({});
        await phone.endRenderer({ isInBackground: true });
        await expect.poll(() => phone.address({})).not.toBe(before);
      }
      expect(await phone.address({})).toContain('#/app/mine');
    });

    test.skipIf(SDK < 31)('a new wallpaper or bold text does not restart the app', async () => {
      const { phone } = await startApp();
      const address = await phone.address({});
      for (const name of ['assetsSeq', 'fontWeightAdjustment']) {
        await phone.change({ name, value: 300 });
        expect(await phone.address({}), name).toBe(address);
      }
    });

    test('if the page closes while it sends a file, the host still writes the whole file', async () => {
      const { host, phone, port } = await startApp();
      port.send(JSON.stringify({ bytes: 7, piece: btoa('complete') }));
      await phone.load({ url: await phone.address({}), isForMainFrame: true });
      const file = { path: 'preferences.json', bytes: { $bytes: 7 } };
      port.send(JSON.stringify({ id: 1, name: 'writeFile', input: file }));
      expect(new TextDecoder().decode((await host.readFile(file))!)).toBe('complete');
    });

    test('a link or a notification reaches the page. If it starts the app, the last page does not open again', async () => {
      const { host, phone, port } = await startApp();
      let events: HostEvent[] = [];
      const listen = (to: Host) => to.listen((event) => events.push(event));
      listen(host);
      const url = 'korvan://domain?id=1';
      await phone.openLink({ url, app: 'open' });
      await expect.poll(() => events).toEqual([{ type: 'link', url }]);
      const notification = { id: 7, kind: '系统通知', title: '域名', text: '到期', payload: 'seven' };
      await host.notify(notification);
      await phone.tapNotification(notification);
      await expect.poll(() => events).toContainEqual({ type: 'notification', payload: 'seven' });

      for (const app of ['closed', 'ended'] as const) {
        events = [];
        await phone.visited({ url: `${await phone.address({})}#/app/mine` });
        await phone.openLink({ url, app });
        expect(await phone.address({}), app).not.toContain('#');
        listen(connectHost(port));
        await expect.poll(() => events).toContainEqual({ type: 'link', url });
      }

      events = [];
      await phone.openLink({ url, app: 'closed', isOld: true });
      listen(connectHost(port));
      await phone.pressBack({});
      await expect.poll(() => events).toContainEqual({ type: 'back' });
      expect(events).not.toContainEqual({ type: 'link', url });
    });

    test('the back key goes to the page if the page listens, and otherwise closes the app', async () => {
      const { host, phone } = await startApp();
      const events: HostEvent[] = [];
      host.listen((event) => events.push(event));
      await host.app();
      await phone.pressBack({});
      await expect.poll(() => events).toEqual([{ type: 'back' }]);
      expect(await phone.isOpen({})).toBe(true);
      await phone.load({ url: await phone.address({}), isForMainFrame: true }); // the page reloads
      await phone.pressBack({});
      expect(await phone.isOpen({})).toBe(false);
    });

    test('an embedded web page can only do what the app allows', async () => {
      const { host, phone } = await startApp();
      const events: HostEvent[] = [];
      host.listen((event) => events.push(event));
      const url = 'https://m.korvan.example/';
      const place = { left: 0, top: 50, width: 300, height: 400 };
      const web = await host.openWeb({ page: { url, headers: [['x-a', '1']] }, place, cookies: [] });
      expect(await phone.web({ web })).toEqual({ url, headers: { 'x-a': '1' } });

      const app = 'weixin://pay';
      expect(await phone.follow({ web, url: app, isForMainFrame: true })).toBe(true);
      expect(await phone.follow({ web, url, isForMainFrame: false })).toBe(false);
      await phone.download({ web, url });
      expect(await phone.showBadCertificate({ web, url })).toBe(true);
      await expect
        .poll(() => events)
        .toEqual([
          { type: 'web-link', web, url: app, isRedirect: false },
          { type: 'web-download', web, url },
          expect.objectContaining({ type: 'web-failed', web, url }),
        ]);

      for (const [devices, granted] of [
        [['camera'], ['android.webkit.resource.VIDEO_CAPTURE']],
        [[], []],
      ] as const) {
        events.length = 0;
        const found = phone.askForDevices({ web, url });
        await expect.poll(() => events).toMatchObject([{ origin: url.slice(0, -1), devices: ['camera'] }]);
        const { question } = events[0] as Extract<HostEvent, { type: 'web-permission' }>;
        await host.allowInWeb({ web, question, devices });
        expect(await found).toEqual(granted);
      }
      await phone.restart({});
      expect(await phone.web({ web })).toBeNull();
    });

    test('the page gets the heights of the system bars and of the keyboard', async () => {
      const { host, phone } = await startApp();
      const events: HostEvent[] = [];
      host.listen((event) => events.push(event));
      const bars = { top: 24, bottom: 48 };
      const script = await phone.fit({ ...bars, keyboard: 0 });
      expect(script).toContain("'--inset-top', '24px'");
      expect(script).toContain("'--inset-bottom', '48px'");
      expect(await phone.fit({ ...bars, keyboard: 300 })).toContain("'--inset-bottom', '0px'");
      await expect.poll(() => events).toEqual([{ type: 'keyboard', height: 300 }]);
    });

    test('with a web view that is too old, the app shows a message and closes', async () => {
      const { phone } = await startApp();
      expect(await phone.useOldWebView({})).toContain('版本过低');
      await expect.poll(() => phone.isOpen({})).toBe(false);
    });

    test('the app opens links, texts and settings in other apps, and says if no app can open them', async () => {
      const { host, phone } = await startApp();
      const url = 'https://a.example/';
      const open = () => host.openUrl({ url, mode: 'externalApplication' });
      expect(await open()).toBe(true);
      expect(await visit(phone)).toMatchObject({ action: 'android.intent.action.VIEW', url });
      expect(await host.share({ text: '看' })).toBe(true);
      expect(await visit(phone)).toMatchObject({ action: 'android.intent.action.CHOOSER' });
      const action = 'android.settings.APPLICATION_DETAILS_SETTINGS';
      expect(await host.openSettings({ action })).toBe(true);
      expect(await visit(phone)).toMatchObject({ action, url: 'package:com.korvan.domain' });
      await phone.removeApps({});
      expect(await open()).toBe(false);
    });

    test('the cookies of embedded web pages are deleted only when the last of these pages is closed', async () => {
      const { host, phone } = await startApp();
      const url = 'https://m.korvan.example/';
      await phone.setCookie({ url, cookie: 'session=old' }); // left over from an app that was killed
      const openWeb = (...cookies: readonly string[]) =>
        host.openWeb({
          page: { url, headers: [] },
          place: { left: 0, top: 0, width: 1, height: 1 },
          cookies: cookies.map((cookie) => ({ url, cookie })),
        });
      const found: (string | null)[] = [];
      const steps = [
        () => openWeb('session=7'),
        () => openWeb(),
        () => host.closeWeb({ web: 2 }),
        () => host.closeWeb({ web: 1 }),
      ];
      for (const step of steps) {
        await step();
        found.push(await phone.cookies({ url }));
      }
      expect(found).toEqual(['session=7', 'session=7', 'session=7', null]);
    });

    test('the host tries the next address of a server if the first one does not respond', async () => {
      const server = createHttpServer((_, response) => response.end('here'));
      await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
      const { port } = server.address() as AddressInfo;
      const dead = await silentServer('127.0.0.2', port);
      const url = `http://twice.example:${port}/`;
      const { host } = await startApp({ settings: { SERVERS: url } });

      const begun = performance.now();
      const reply = await host.http({ method: 'GET', url, headers: [], connectMs: 80_000, silentMs: 60_000 });
      expect(new TextDecoder().decode(reply.body)).toBe('here');
      expect(performance.now() - begun, 'long before the timeout of 80 seconds').toBeLessThan(30_000);
      server.close();
      server.closeAllConnections();
      await dead.terminate();
    });

    test('if the phone has a proxy, all HTTP requests use it, except those to the phone itself', async () => {
      const proxy = createHttpServer((request, response) => response.end(`for ${request.url}`));
      await new Promise<void>((done) => proxy.listen(0, '127.0.0.1', done));
      const { port } = proxy.address() as AddressInfo;
      const [url, local] = ['http://twice.example:1/', `http://127.0.0.1:${port}/`];
      const { host, phone } = await startApp({ settings: { SERVERS: `${url},${local}` } });
      await phone.useProxy({ port });
      const ask = async (url: string) => {
        const reply = await host.http({
          method: 'GET',
          url,
          headers: [],
          connectMs: 60_000,
          silentMs: 60_000,
        });
        return new TextDecoder().decode(reply.body);
      };
      expect(await ask(url)).toBe(`for ${url}`);
      expect(await ask(local)).toBe('for /');
      proxy.close();
      proxy.closeAllConnections();
      await expect(ask(url)).rejects.toMatchObject({ fault: 'unreachable' });
    });

    const startHttpsServer = async () => {
      const server = createServer({ pfx: readFileSync(keystore), passphrase: 'password' }, (_, response) =>
        response.end('safe'),
      );
      await new Promise<void>((done) => server.listen(0, done));
      const { port } = server.address() as AddressInfo;
      const urls = ['localhost', '127.0.0.1'].map((host) => `https://${host}:${port}/`);
      const { host } = await startApp({ settings: { SERVERS: urls.join() } });
      const ask = (url: string) =>
        host.http({
          method: 'GET',
          url,
          headers: [],
          connectMs: 60_000,
          silentMs: 60_000,
          ownConnection: true,
        });
      const stop = () => {
        server.close();
        server.closeAllConnections();
      };
      return { host, port, urls, ask, stop };
    };

    test('the host accepts an HTTPS connection only if the certificate names the server', async () => {
      const { host, port, urls, ask, stop } = await startHttpsServer();
      expect(await ask(urls[0]!)).toMatchObject({ status: 200, body: new TextEncoder().encode('safe') });
      await expect(ask(urls[1]!)).rejects.toMatchObject({ fault: 'insecure' });
      const certificate = await host.certificate({ name: 'localhost', port, connectMs: 60_000 });
      expect(certificate).toMatchObject({ subject: 'O=Example, CN=localhost' });
      stop();
    });

    test('the system does not delay the requests on new HTTPS connections', async () => {
      const { urls, ask, stop } = await startHttpsServer();
      let fast = 0;
      // The system would delay most of these requests by 40 ms. On a busy computer, some can be slow anyway.
      const isFast = async () => {
        const start = performance.now();
        await ask(urls[0]!);
        fast = performance.now() - start < 35 ? fast + 1 : 0;
        return fast === 10;
      };
      await vi.waitUntil(isFast, { interval: 0, timeout: 60_000 });
      stop();
    });

    test('with the web app and the host from the Android package, a user can sign in after solving a captcha', async () => {
      const executablePath = execSync('command -v chromium', { encoding: 'utf8' }).trim();
      // Without this flag, Chromium blocks the requests of the page to the sandbox. Chromium treats the page as a
      // website, and websites can't access servers on this machine.
      const args = ['--no-sandbox', '--disable-features=LocalNetworkAccessChecks'];
      const browser = await chromium.launch({ executablePath, args });
      const page = await openPhonePage(browser);
      const refused: string[] = [];
      page.on('console', (message) => {
        if (message.text().includes('Content Security Policy')) refused.push(message.text());
      });

      const { port, phone } = await startApp();
      await page.exposeFunction('postToHost', (_: string, message: string) => port.send(message));
      await page.addInitScript('delete URL.canParse'); // the oldest supported web view has no `URL.canParse`
      await page.addInitScript(
        'window.messages = []; window.nativeHost = { post: postToHost, next: () => messages.shift() }',
      );
      const reply = (message: string) =>
        page.evaluate(`messages.push(${JSON.stringify(message)}); hostReply()`);
      // Ignores errors, because some replies arrive after the page has closed.
      port.onMessage((message) => void reply(message).catch(() => undefined));
      // On a phone, the web view gets these files from the host, and all others from the network.
      await page.route('**', async (route) => {
        const file = await phone.load({ url: route.request().url() });
        if (file) await route.fulfill({ ...file, body: Buffer.from(file.body) });
        else await route.continue();
      });

      sandbox.demand('user_zh/p_login', -113);
      await page.goto(`${await phone.address({})}#/app/sign_in`);
      const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap();
      await tap('同意并继续');
      await page.getByPlaceholder('请输入账号').fill('trader');
      await page.locator('input[type=password]').fill('sandbox');
      await tap('登录');
      await tap('同意');
      await solveCaptcha(page);
      await page.getByText('急需续费').waitFor();
      expect(await page.evaluate(`[URL.canParse('/x'), URL.canParse('tel:1')]`)).toEqual([false, true]);
      // The scanner needs this file. It only runs with the right type and policy.
      const program = readdirSync(join(parts.app, 'assets')).find((name) => name.endsWith('.wasm'));
      const compiled = `WebAssembly.compileStreaming(fetch('/assets/${program}')).then(() => 'compiled', String)`;
      expect(await page.evaluate(compiled)).toBe('compiled');
      expect(refused).toEqual([]);
      await browser.close();
    });
  });
});

const CAMERA = 'android.permission.CAMERA';

/** A JPEG of 16 × 8 pixels. Its Exif data says that it must be turned by 90 degrees. */
const TURNED = Buffer.from(
  '/9j/4QAiRXhpZgAATU0AKgAAAAgAAQESAAMAAAABAAYAAAAAAAD/4AAQSkZJRgABAgAAAQABAAD/2wBDAAgGBgcGBQgHBwcJCQgKDBQNDAsLDBkSEw8UHRofHh0aHBwgJC4nICIsIxwcKDcpLDAxNDQ0Hyc5PTgyPC4zNDL/wAALCAAIABABAREA/8QAFQABAQAAAAAAAAAAAAAAAAAAAAj/xAAUEAEAAAAAAAAAAAAAAAAAAAAA/9oACAEBAAA/AJ/H/9k=',
  'base64',
);

const bytesOf = (...parts: readonly Uint8Array[]) => new Uint8Array(Buffer.concat(parts));

/** Reads the size of a JPEG from its frame header. */
function sizeOf(jpeg: Uint8Array) {
  const file = Buffer.from(jpeg);
  const frame = file.indexOf('ffc0', 'hex');
  return { width: file.readUInt16BE(frame + 7), height: file.readUInt16BE(frame + 5) };
}

/** Waits until the app opens another app, or asks for permissions. */
const visit = (phone: Phone) => vi.waitUntil(() => phone.visit({}), { timeout: 30_000 });

/** Starts a server that never accepts a connection: its thread is blocked, and the first connections fill its queue. */
async function silentServer(host: string, port: number): Promise<Worker> {
  const worker = new Worker(
    `const { parentPort } = require('node:worker_threads');
    require('node:net').createServer().listen({ host: '${host}', port: ${port}, backlog: 1 }, () => {
      parentPort.postMessage('listens');
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0);
    });`,
    { eval: true },
  );
  await new Promise((done) => worker.once('message', done));
  for (let visitor = 0; visitor < 4; visitor++)
    connect({ host, port })
      .on('error', () => undefined)
      .unref();
  return worker;
}

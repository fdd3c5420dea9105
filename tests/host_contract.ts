import { createVerify } from 'node:crypto';
import { createSocket } from 'node:dgram';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createServer, type ServerResponse } from 'node:http';
import { type AddressInfo, createServer as createTcpServer, type Socket } from 'node:net';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { gzipSync } from 'node:zlib';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { WebSocketServer } from 'ws';
import type { Host, HostEvent, HttpRequest } from '#/platform/host';
import type { Settings } from '../host/settings';
import { flushTasks, newFolder } from './desk';

/**
 * Tests what every host must do. `hostWith` creates a host from settings that contain the addresses of the test
 * servers. The host stores its data in `folder`. `hasPrompt`: whether the device can ask for a fingerprint.
 */
export function testHostContract(
  name: string,
  hostWith: (settings: Settings, folder: string) => Promise<Host>,
  hasPrompt = true,
): void {
  describe(name, () => {
    const folder = newFolder();
    let host: Host;
    let outside: Awaited<ReturnType<typeof openOutside>>;
    beforeAll(async () => {
      outside = await openOutside();
      host = await hostWith({ SERVERS: Object.values(outside.servers).join() }, folder);
    });
    afterAll(() => outside.close());

    const ask = (path: string, more: Partial<HttpRequest> = {}, signal?: AbortSignal) => {
      return host.http(
        {
          method: 'POST',
          url: outside.servers.web + path,
          headers: [],
          connectMs: 60_000,
          silentMs: 60_000,
          ...more,
        },
        signal,
      );
    };

    test('an HTTP request sends and receives all headers and bytes, stores no cookies and follows no redirect', async () => {
      const body = Uint8Array.from({ length: 256 }, (_, i) => i);
      const headers = [
        ['User-Agent', 'one'],
        ['X-Twice', '1'],
        ['X-Twice', '2'],
      ] as const;
      const reply = await ask('echo', { body, headers });
      expect(reply).toMatchObject({ status: 302, reason: 'Elsewhere', body });
      const sent = new Map(reply.headers);
      expect(JSON.parse(sent.get('X-Got')!)).toEqual(
        expect.arrayContaining(['User-Agent', 'one', 'X-Twice', '2']),
      );
      expect(reply.headers.filter(([name]) => name === 'Set-Cookie')).toHaveLength(2);
      expect(JSON.parse(new Map((await ask('echo')).headers).get('X-Got')!)).not.toContain('Cookie');
    });

    test('an HTTP request accepts compressed replies and unpacks them, even if they are empty', async () => {
      expect(new TextDecoder().decode((await ask('packed')).body)).toBe('域名'.repeat(9999));
      expect((await ask('empty')).body).toHaveLength(0);
    });

    test.each([
      ['if the connection closes before the reply, an HTTP request fails', () => ask('drop'), 'cut'],
      [
        'if the connection closes in the middle of the reply, an HTTP request fails',
        () => ask('half'),
        'cut',
      ],
      [
        'if the reply is too long, an HTTP request fails',
        () => ask('huge').then(({ status }) => status),
        'cut',
      ],
      [
        'if a compressed reply is too long after unpacking, an HTTP request fails',
        () => ask('bomb').then(({ status }) => status),
        'cut',
      ],
      [
        'if the connection closes in the middle of a compressed reply, an HTTP request fails',
        () => ask('half-packed'),
        'cut',
      ],
      [
        'if the server does not reply, an HTTP request fails after a timeout',
        () => ask('silence', { silentMs: 300 }),
        'reply-timeout',
      ],
      [
        'if the reply arrives too slowly, an HTTP request fails after a timeout',
        () => ask('drops', { silentMs: 300 }),
        'reply-timeout',
      ],
      [
        'if the server switches to another protocol, an HTTP request fails',
        () => ask('switch', { silentMs: 300 }),
        expect.stringMatching(/^(?:cut|reply-timeout)$/) as string,
      ],
      [
        'if the server does not read the whole request and replies too slowly, an HTTP request fails after a timeout',
        () => ask('', { url: outside.servers.slow, body: new Uint8Array(15e6), silentMs: 300 }),
        'reply-timeout',
      ],
      [
        'if no server listens at the address, an HTTP request fails',
        () => ask('', { url: outside.servers.nobody }),
        'unreachable',
      ],
      [
        'if the server does not speak TLS, an HTTPS request fails',
        () => ask('', { url: outside.servers.unsafe }),
        'insecure',
      ],
      [
        'if the server accepts the connection but then stays silent, an HTTPS request fails after a timeout',
        () => ask('', { url: outside.servers.mute, connectMs: 300 }),
        'connect-timeout',
      ],
      [
        'if the settings do not contain the address of the server, the host refuses an HTTP request',
        () => ask('', { url: 'http://127.0.0.1:2/' }),
        'refused',
      ],
    ])('if an HTTP request fails, the error names the cause: %s', async (_, request, fault) => {
      await expect(request()).rejects.toMatchObject({ fault });
    });

    test('an HTTP request ends when its caller aborts it', async () => {
      const left = new AbortController();
      const request = ask('silence', {}, left.signal);
      setTimeout(() => left.abort(), 50);
      await expect(request).rejects.toMatchObject({ fault: 'aborted' });
    });

    test('after the server has closed a connection, the next HTTP request opens a new connection', async () => {
      for (const request of ['first', 'second']) {
        expect(new TextDecoder().decode((await ask('parts')).body), request).toBe('域名');
        await flushTasks();
      }
    });

    test('an HTTP request shares a connection, unless it asks for its own', async () => {
      const ports: string[] = [];
      for (const ownConnection of [false, true, false])
        ports.push(new TextDecoder().decode((await ask('port', { ownConnection })).body));
      expect(ports[1]).not.toBe(ports[0]);
      expect(ports[2]).toBe(ports[0]);
    });

    test('the host closes an idle HTTP connection before the server does', async () => {
      await ask('', { url: outside.servers.patient });
      // Many servers close an idle connection after five seconds.
      await expect.poll(outside.resting, { timeout: 15_000 }).toBe(0);
    });

    test('picture() loads a picture from any server, and refuses everything that is not a picture', async () => {
      const { web } = outside.servers;
      expect(await host.picture({ url: `${web}moved` })).toEqual(Uint8Array.of(0xff, 0xd8));
      for (const url of [`${web}page`, `${web}drop`, `${web}huge`, '/etc/hostname'])
        await expect(host.picture({ url }).then(({ length }) => length)).rejects.toMatchObject({
          fault: 'failed',
        });
    });

    test('a web-socket sends headers, transfers texts both ways, answers pings and reports its end', async () => {
      const events: HostEvent[] = [];
      const over = new AbortController();
      host.listen((event) => events.push(event), over.signal);
      const headers = [['X-Device', 'seven']] as const;
      const socket = await host.openSocket({ url: outside.servers.socket, headers, connectMs: 60_000 });
      const texts = ['域名', '长'.repeat(100), '长'.repeat(30_000)];
      for (const text of texts) void host.sendToSocket({ socket, text });
      await host.sendToSocket({ socket, text: 'ping' });
      await expect.poll(() => events).toHaveLength(5);
      await host.sendToSocket({ socket, text: 'leave' });
      await expect.poll(() => events).toHaveLength(6);
      expect(events).toEqual([
        { type: 'socket-text', socket, text: 'hello seven' },
        ...[...texts, 'pong'].map((text) => ({ type: 'socket-text', socket, text })),
        { type: 'socket-closed', socket, code: 4001, reason: 'as you wish' },
      ]);
      await expect(host.sendToSocket({ socket, text: 'anyone?' })).rejects.toMatchObject({
        fault: 'unreachable',
      });
      over.abort();
    });

    test('if a server does not read the data of one web-socket, another web-socket still works', async () => {
      const events: HostEvent[] = [];
      const over = new AbortController();
      host.listen((event) => events.push(event), over.signal);
      const open = () => openSocket(outside.servers.socket);
      const [stuck, other] = [await open(), await open()];
      // Sends more data than the buffers of the system can hold.
      for (const text of ['sleep', ...Array<string>(4).fill('长'.repeat(3_000_000))])
        void host.sendToSocket({ socket: stuck, text }).catch(() => undefined);
      await host.sendToSocket({ socket: other, text: 'awake' });
      await expect.poll(() => events).toContainEqual({ type: 'socket-text', socket: other, text: 'awake' });
      await host.closeSocket({ socket: stuck });
      over.abort();
    });

    const openSocket = (url: string, connectMs = 60_000) => host.openSocket({ url, headers: [], connectMs });

    test('a web-socket does not use the connection of an earlier HTTP request, which the server may have closed', async () => {
      const portOfRequest = async () => new TextDecoder().decode((await ask('port')).body);
      const port = await portOfRequest();
      const socket = await openSocket(outside.servers.socket);
      expect(await portOfRequest()).toBe(port);
      await host.closeSocket({ socket });
    });

    test.each([
      [
        'if no server listens at the address, the web-socket fails to open',
        () => openSocket('ws://127.0.0.1:1/'),
        'unreachable',
      ],
      [
        'if the server replies too slowly, the web-socket fails to open after a timeout',
        () => openSocket(outside.servers.slow.replace('http', 'ws'), 300),
        'connect-timeout',
      ],
      [
        'if the settings do not contain the address of the server, the host refuses to open the web-socket',
        () => openSocket('ws://127.0.0.1:2/'),
        'refused',
      ],
    ])("if a web-socket can't be opened, the error names the cause: %s", async (_, open, fault) => {
      await expect(open()).rejects.toMatchObject({ fault });
    });

    test('if a server sends a damaged reply, the web-socket fails to open, and the host keeps running', async () => {
      const socket = openSocket(outside.servers.damaged);
      await expect(socket).rejects.toMatchObject({ fault: 'unreachable' });
      await expect(ask('silence', { silentMs: 300 })).rejects.toMatchObject({ fault: 'reply-timeout' });
    });

    test('clockOffset() returns how far the clock of a time server is ahead', async () => {
      const ahead = await host.clockOffset({ server: outside.servers.clock, timeoutMs: 60_000 });
      expect(Math.abs(ahead - 90_000)).toBeLessThan(9000);
      const silent = host.clockOffset({ server: outside.servers.silentClock, timeoutMs: 100 });
      await expect(silent).rejects.toThrow();
      const nowhere = host.clockOffset({ server: 'time.invalid', timeoutMs: 1000 });
      await expect(nowhere).rejects.toThrow();
    });

    test('files can be written, read and deleted, but only inside the app’s folder', async () => {
      const file = { path: 'notes/a.bin' };
      expect(await host.readFile(file)).toBeNull();
      await host.writeFile({ ...file, bytes: Uint8Array.of(1, 2) });
      await Promise.all([3, 4, 5].map((byte) => host.writeFile({ ...file, bytes: Uint8Array.of(byte) })));
      expect(await host.readFile(file)).toEqual(Uint8Array.of(5));
      await host.deleteFile(file);
      expect(await host.readFile(file)).toBeNull();
      for (const path of ['../a', '/etc/hostname', 'notes/../../a', '']) {
        await expect(host.readFile({ path })).rejects.toMatchObject({ fault: 'refused' });
        await expect(host.writeFile({ path, bytes: new Uint8Array() })).rejects.toMatchObject({
          fault: 'refused',
        });
      }
    });

    test('an SQL job runs all its statements or none', async () => {
      const file = 'korvan4.0.db';
      const sql = (
        ...statements: readonly [sql: string, ...values: (string | number | null | Uint8Array)[]][]
      ) => host.sql({ file, statements: statements.map(([text, ...values]) => ({ sql: text, values })) });
      expect(await host.hasDatabase({ file })).toBe(false);
      await sql(['CREATE TABLE t (id INTEGER PRIMARY KEY, name TEXT, rate REAL, photo BLOB, none TEXT)']);
      const row = { id: 1, name: '域名', rate: 0.5, photo: Uint8Array.of(0, 255), none: null };
      const rows = await sql(
        ['INSERT INTO t VALUES (?, ?, ?, ?, ?)', ...Object.values(row)],
        ['SELECT * FROM t'],
        ['PRAGMA user_version = 7'],
      );
      expect(rows).toEqual([[], [row], []]);

      await expect(
        sql(['DELETE FROM t'], ['PRAGMA user_version = 8'], ['INSERT INTO nowhere VALUES (1)']),
      ).rejects.toMatchObject({ fault: 'failed', message: expect.stringContaining('nowhere') as string });
      expect(await sql(['SELECT count(*) AS n FROM t'], ['PRAGMA user_version'])).toEqual([
        [{ n: 1 }],
        [{ user_version: 7 }],
      ]);
      await host.deleteDatabase({ file });
      expect(await host.hasDatabase({ file })).toBe(false);
    });

    test('a secret can be read until it is removed', async () => {
      const secret = { name: 'mfa_aes_key' };
      expect(await host.readSecret(secret)).toBeNull();
      await host.writeSecret({ ...secret, value: '密钥' });
      await host.writeSecret({ name: 'other', value: '' });
      expect(await host.readSecret(secret)).toBe('密钥');
      await host.writeSecret({ ...secret, value: null });
      expect(await host.readSecret(secret)).toBeNull();
      expect(await host.readSecret({ name: 'other' })).toBe('');
    });

    test('a damaged file with secrets counts as empty, and new secrets can be stored', async () => {
      const secret = { name: 'mfa_aes_key' };
      await host.writeSecret({ ...secret, value: 'old' });
      const names = readdirSync(folder, { recursive: true, encoding: 'utf8' });
      const place = join(
        folder,
        names.find((name) => /\bsecrets$/.test(name))!,
      );
      const content = readFileSync(place);
      for (const damaged of [
        content.map((byte) => byte ^ 1),
        content.subarray(1),
        content.subarray(0, 5),
        '',
      ]) {
        writeFileSync(place, damaged);
        expect(await host.readSecret(secret)).toBeNull();
        await host.writeSecret({ ...secret, value: 'new' });
        expect(await host.readSecret(secret)).toBe('new');
      }
    });

    test.skipIf(!hasPrompt)(
      'the public key from createKey() verifies what signWithKey() has signed',
      async () => {
        const prompt = { title: '请验证身份', cancel: '取消' };
        const alias = 'cred_1';
        const { value: publicKey } = await host.createKey({ alias, prompt });
        const { value: signature } = await host.signWithKey({ alias, payload: '挑战', prompt });
        expect(createVerify('sha256').update('挑战').verify(publicKey!, signature!, 'base64')).toBe(true);
        await host.deleteKey({ alias });
        expect(await host.signWithKey({ alias, payload: '挑战', prompt })).toMatchObject({
          fault: 'keyNotFound',
        });
      },
    );
  });
}

/** Starts the servers for these tests. Some of them behave badly: they disconnect, stay silent or reply too slowly. */
async function openOutside() {
  const web = createServer((request, response) => {
    const parts: Buffer[] = [];
    request.on('data', (part: Buffer) => parts.push(part));
    request.on('end', () => MANNERS[request.url!]!(response, Buffer.concat(parts), request.rawHeaders));
  });
  const patient = createServer((_, response) => void response.end());
  patient.keepAliveTimeout = 0;
  const open = new Set<Socket>();
  const mute = createTcpServer((socket) => open.add(socket));
  /** Sends an endless header, and doesn't read the request. */
  const slow = createTcpServer((socket) => {
    open.add(socket);
    startDripping(socket);
  });
  const damaged = createTcpServer((socket) => socket.end('HTTP/1.1 200 OK\r\nContent-Length: -5\r\n\r\n'));
  await Promise.all(
    [web, patient, mute, slow, damaged].map(
      (server) => new Promise<void>((done) => server.listen(0, '127.0.0.1', done)),
    ),
  );
  const portOf = (server: typeof mute) => (server.address() as AddressInfo).port;

  new WebSocketServer({ server: web }).on('connection', (socket, request) => {
    socket.send(`hello ${String(request.headers['x-device'])}`);
    socket.on('message', (text: Buffer) => {
      if (text.toString() === 'leave') socket.close(4001, 'as you wish');
      else if (text.toString() === 'ping') socket.ping();
      else if (text.toString() === 'sleep') socket.pause();
      else socket.send(text.toString());
    });
    socket.on('pong', () => socket.send('pong'));
  });

  // A time server that is 90 seconds ahead.
  const clock = createSocket('udp4', (_, from) => {
    const now = (Date.now() + 90_000) / 1000 + 2_208_988_800;
    const answer = Buffer.alloc(48);
    for (const at of [32, 40]) {
      answer.writeUInt32BE(Math.floor(now), at);
      answer.writeUInt32BE(Math.floor((now % 1) * 2 ** 32), at + 4);
    }
    clock.send(answer, from.port, from.address);
  });
  await new Promise<void>((done) => clock.bind(0, '127.0.0.1', done));

  return {
    servers: {
      web: `http://127.0.0.1:${portOf(web)}/`,
      socket: `ws://127.0.0.1:${portOf(web)}/`,
      patient: `http://127.0.0.1:${portOf(patient)}/`,
      unsafe: `https://127.0.0.1:${portOf(web)}/`,
      mute: `https://127.0.0.1:${portOf(mute)}/`,
      slow: `http://127.0.0.1:${portOf(slow)}/`,
      damaged: `ws://127.0.0.1:${portOf(damaged)}/`,
      nobody: 'http://127.0.0.1:1/',
      clock: `127.0.0.1:${clock.address().port}`,
      silentClock: '127.0.0.1:1',
    },
    resting: promisify(patient.getConnections.bind(patient)),
    close: () => {
      patient.close();
      web.close();
      web.closeAllConnections();
      mute.close();
      slow.close();
      damaged.close();
      for (const socket of open) socket.destroy();
      clock.close();
    },
  };
}

function startDripping(socket: Socket): void {
  socket.write('HTTP/1.1 200 OK\r\nX-Long: ');
  const dripping = setInterval(() => socket.write('.'), 20);
  socket.on('error', () => undefined).on('close', () => clearInterval(dripping));
}

const PACKED = { 'Content-Encoding': 'gzip' };

const MANNERS: Readonly<Record<string, (response: ServerResponse, body: Buffer, headers: string[]) => void>> =
  {
    '/echo': (response, body, headers) => {
      response.setHeader('Set-Cookie', ['a=1', 'b=2']);
      response.setHeader('X-Got', JSON.stringify(headers));
      response.writeHead(302, 'Elsewhere', { Location: '/' }).end(body);
    },
    '/drop': (response) => response.destroy(),
    '/half': (response) => {
      response.writeHead(200, { 'Content-Length': 10 }).write('half');
      setTimeout(() => response.destroy(), 20);
    },
    '/huge': (response) =>
      response.writeHead(200, { 'Content-Type': 'image/jpeg' }).end(Buffer.alloc(17 * 2 ** 20)),
    '/packed': (response, _, headers) => {
      const isAccepted = headers[headers.indexOf('Accept-Encoding') + 1] === 'gzip';
      const packed = gzipSync(isAccepted ? '域名'.repeat(9999) : '');
      response.writeHead(200, { 'Content-Encoding': 'GZIP' }).end(packed); // some servers write it in capitals
    },
    '/empty': (response) => response.writeHead(200, PACKED).end(),
    '/half-packed': (response) => {
      response.writeHead(200, PACKED).write(gzipSync('域名'.repeat(9999)).subarray(0, 40));
      setTimeout(() => response.destroy(), 20);
    },
    '/bomb': (response) => response.writeHead(200, PACKED).end(gzipSync(Buffer.alloc(17 * 2 ** 20))),
    '/silence': () => undefined,
    '/drops': ({ socket }) => startDripping(socket!),
    '/switch': ({ socket }) =>
      void socket!.write(
        'HTTP/1.1 101 Switching Protocols\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n',
      ),
    '/parts': (response) => {
      response.write('域');
      response.end('名');
      const { socket } = response;
      setTimeout(() => socket?.end(), 20);
    },
    '/port': (response) => response.end(String(response.socket!.remotePort)),
    '/moved': (response) => response.writeHead(302, { Location: '/picture' }).end(),
    '/picture': (response) =>
      response.writeHead(200, { 'Content-Type': 'image/jpeg' }).end(Uint8Array.of(0xff, 0xd8)),
    '/page': (response) => response.writeHead(200, { 'Content-Type': 'text/html' }).end('secret'),
  };

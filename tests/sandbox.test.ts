import {
  createCipheriv,
  createDecipheriv,
  createECDH,
  createHash,
  createPrivateKey,
  publicDecrypt,
  publicEncrypt,
  sign,
} from 'node:crypto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { readSettings } from '../host/settings';
import { Sandbox } from '../sandbox/sandbox';
import { publicKeyOf, signatureFault } from '../sandbox/signature';

// The sandbox checks the requests of the app. So it is tested with an independent client that uses Node's own
// cryptography.

const settings = readSettings('korvan') as Record<string, string>;
const md5 = (text: string) => createHash('md5').update(text).digest('hex');
const headers = {
  'Korvan-DeviceID': 'device',
  'Korvan-DeviceType': 'android',
  'Korvan-Platform': 'android',
  'Korvan-VersionCode': '100',
  'Korvan-AppName': 'korvan',
  'Korvan-verifymd5': md5(`deviceandroid100${settings.VERIFY_SALT}`),
};

const common = {
  time: '1770000000000',
  kv_app_platform: 'android',
  kv_app_name: 'korvan',
  kv_app_ver_code: '100',
};

let sandbox: Sandbox;
beforeEach(async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  sandbox = await new Sandbox(settings).start();
});
afterEach(() => sandbox.stop());

type Fields = Record<string, string>;
interface Answer {
  readonly code: number;
  readonly msg: string;
  readonly [more: string]: unknown;
}

async function post(path: string, fields: Fields, more: Fields = {}) {
  const form = new FormData();
  const all = 'appkv_data' in fields ? fields : { ...common, ...fields };
  for (const [name, value] of Object.entries(all)) form.set(name, value);
  const response = await fetch(sandbox.url + path, {
    method: 'POST',
    body: form,
    headers: { ...headers, ...more },
  });
  return { answer: (await response.json()) as Answer, cookies: response.headers.getSetCookie() };
}

function aes(text: string, key: string) {
  const cipher = createCipheriv(`aes-${key.length * 8}-ecb`, key, null);
  return cipher.update(text, 'utf8', 'base64') + cipher.final('base64');
}

function encrypted(fields: Fields, [id, time] = ['1770000001.5', '1770000000.5']): [Fields, Fields] {
  const data = aes(JSON.stringify({ ...common, ...fields }), md5(`${settings.REQUEST_SECRET}#${id}#${time}`));
  const appkv_sign = md5(`${data}*${time}*${id}*${settings.REQUEST_SECRET}`);
  return [
    { appkv_data: data, appkv_sign },
    { 'Korvan-reqId': id!, 'Korvan-reqTime': time! },
  ];
}

const digest = md5(md5(`${settings.PASSWORD_PREFIX}sandbox${settings.PASSWORD_SUFFIX}`).slice(0, 19)).slice(
  0,
  19,
);
const signIn = (fields: Fields) => post('user_zh/p_login', ...encrypted(fields));

test('a sign-in accepts an encrypted form, keeps the session in a cookie, and offers a choice if a phone number has several accounts', async () => {
  const { answer, cookies } = await signIn({ re_yx: 'trader', re_mm: digest });
  expect(answer).toMatchObject({ code: 1, uid: sandbox.world.trader.uid });
  const cookie = cookies.map((each) => each.split(';')[0]).join('; ');

  await signIn({ re_yx: 'trader', re_mm: digest });
  expect((await post('user_zh/islogin', {}, { cookie })).answer.code).toBe(1);
  expect((await post('user_zh/get_yue', {})).answer.code).toBe(-100);
  expect((await signIn({ re_yx: 'trader', re_mm: 'wrong' })).answer.code).toBe(-1);

  const { phone, uid } = sandbox.world.trader;
  const byPhone = { shouji: phone, yzm: '123456', fs: 'yzm' };
  expect((await signIn(byPhone)).answer).toMatchObject({
    code: -109,
    data: expect.arrayContaining([String(uid)]),
  });
  expect((await signIn({ ...byPhone, uid: String(uid) })).answer).toMatchObject({ code: 1, uid });
});

test.each<[string, () => ReturnType<typeof post>]>([
  ['Korvan-verifymd5', () => post('user_zh/islogin', {}, { 'Korvan-DeviceID': 'other' })],
  ['kv_app_name', () => post('user_zh/islogin', { kv_app_name: 'sorvi' })],
  ['field time', () => post('user_zh/islogin', { time: '12' })],
  ['encrypted', () => post('user_zh/p_login', { re_yx: 'trader', re_mm: digest })],
  ['appkv_sign', () => post('user_zh/p_login', { ...encrypted({})[0], appkv_sign: 'x' }, encrypted({})[1])],
  ['no such endpoint', () => post('user_zh/nothing', {})],
  ['no such endpoint', () => post('/', {})], // the URL ends with `//`, which is no valid address on its own
  ['app_sign is missing', () => post('user_zh/swsb_challenge', { pt: 'zhiwen' })],
])('an invalid request gets an error that contains "%s"', async (word, send) => {
  const { answer } = await send();
  expect(answer.code).toBeLessThan(0);
  expect(answer.msg).toContain(word);
});

function signKey() {
  const pair = createECDH('prime256v1');
  pair.setPrivateKey(settings.APP_SIGN_KEY!, 'hex');
  const point = pair.getPublicKey();
  const [d, x, y] = [pair.getPrivateKey(), point.subarray(1, 33), point.subarray(33)].map((part) =>
    part.toString('base64url'),
  );
  return createPrivateKey({ key: { kty: 'EC', crv: 'P-256', d, x, y }, format: 'jwk' });
}

test('signatureFault() accepts signatures made by Node, with or without a nonce, and rejects all others', () => {
  const key = publicKeyOf(settings.APP_SIGN_KEY!);
  const signed = (payload: string) => sign('sha256', Buffer.from(payload), signKey()).toString('base64url');
  const plain = { b: '2', a: "x y!*'()~é&=", empty: '', ...common };
  const payload = "a=x+y!*'()~%C3%A9%26%3D&b=2";
  expect(signatureFault({ ...plain, app_sign: signed(payload) }, key)).toBeUndefined();
  expect(signatureFault({ ...plain, b: '3', app_sign: signed(payload) }, key)).toContain('b=3');

  const { time, ...rest } = common;
  const biometric = { a: '1', app_ts: time.slice(0, 10), app_nonce: 'f'.repeat(32), ...rest };
  const all = `a=1&app_nonce=${'f'.repeat(32)}&app_ts=1770000000&kv_app_name=korvan&kv_app_platform=android&kv_app_ver_code=100`;
  expect(signatureFault({ ...biometric, app_sign: signed(all) }, key)).toBeUndefined();
  expect(signatureFault({ ...biometric, app_sign: signed('a=1') }, key)).toContain('app_nonce');
});

/** A web-socket client that encrypts its messages as the app does. */
class Line {
  readonly received: Answer[] = [];
  private readonly socket;
  private readonly key = `-----BEGIN PUBLIC KEY-----\n${settings.SERVER_RSA_KEY}\n-----END PUBLIC KEY-----`;

  constructor(salt = settings.VERIFY_SALT! + settings.SOCKET_SECRET!) {
    const proof = md5(`deviceandroid100${salt}`);
    this.socket = new WebSocket(sandbox.url.replace('http', 'ws'), {
      headers: { ...headers, 'Korvan-verifymd5': proof },
    });
    this.socket.on('message', (frame: Buffer) => {
      const sealed = inPieces(Buffer.from(frame.toString(), 'base64'), 128, (block) =>
        publicDecrypt(this.key, block),
      );
      const cipher = createDecipheriv('aes-128-ecb', settings.SOCKET_AES_KEY!, null);
      const text = cipher.update(sealed.toString(), 'base64', 'utf8') + cipher.final('utf8');
      this.received.push(JSON.parse(text) as Answer);
    });
  }

  readonly ended = () =>
    new Promise((done) => ['close', 'error'].forEach((event) => this.socket.on(event, done)));

  async ask(czlx: string, fields: object = {}): Promise<Answer> {
    if (this.socket.readyState === WebSocket.CONNECTING)
      await new Promise((open) => this.socket.on('open', open));
    const which = String(Math.random());
    const about = 'deviceId=device&systemName=Android&deviceType=android';
    const message = { which, sbtoken: 'device', sblx: 'android', sbxx: about, appxx: '100', ...fields, czlx };
    const text = Buffer.from(aes(JSON.stringify(message), settings.SOCKET_AES_KEY!));
    this.socket.send(
      inPieces(text, 117, (piece) => publicEncrypt({ key: this.key, padding: 1 }, piece)).toString('base64'),
    );
    await expect.poll(() => this.received.some((answer) => answer.which === which)).toBe(true);
    return this.received.find((answer) => answer.which === which)!;
  }
}

const inPieces = (bytes: Buffer, size: number, turn: (piece: Buffer) => Buffer) =>
  Buffer.concat(
    Array.from({ length: Math.ceil(bytes.length / size) }, (_, i) =>
      turn(bytes.subarray(i * size, (i + 1) * size)),
    ),
  );

test('the message server answers encrypted messages, renews expired tokens, pushes notices and rejects a wrong proof', async () => {
  const { answer } = await signIn({ re_yx: 'trader', re_mm: digest });
  const line = new Line();
  expect((await line.ask('sblogin')).code).toBe(1);
  expect((await line.ask('get_wdxxzs')).code).toBe(-1);

  const { data: xxtoken } = await line.ask('login', { kvapptoken: answer.kvapptoken });
  expect((await line.ask('zhlogin', { xxtoken })).code).toBe(1);
  expect(await line.ask('get_wdxxzs', { xxtoken })).toMatchObject({ code: 1, data: 8 });

  sandbox.world.messageTokens.expire();
  const over = await line.ask('ping', { xxtoken });
  expect(over.code).toBe(-2);
  expect((await line.ask('zhlogin', { xxtoken: over.xxtoken })).code).toBe(1);

  sandbox.messages.push('send_one2', { bt: '域名售出' }, sandbox.world.trader.uid);
  await expect
    .poll(() => line.received.at(-1))
    .toMatchObject({ czlx: 'send_one2', data: { bt: '域名售出' } });

  const closed = line.ended();
  sandbox.messages.closeAll();
  await closed;
  await new Line('wrong').ended();
});

test('a captcha is solved only at its gap, with one attempt, and its proof is valid once', () => {
  const { captcha } = sandbox.world;
  const { id } = captcha.puzzle();
  const { gap } = captcha;
  expect(captcha.verify(id, gap + 20)).toBeUndefined();
  expect(captcha.verify(id, gap), 'each puzzle allows one attempt').toBeUndefined();
  const token = JSON.stringify(captcha.verify(captcha.puzzle().id, captcha.gap));
  expect([captcha.accepts(token), captcha.accepts(token), captcha.accepts('')]).toEqual([true, false, false]);
});

test('each sandbox starts with the same domains, in less than ten times the time of copying them', () => {
  const names = ({ world }: Sandbox) => [...world.domains.keys()];
  /** Returns the CPU time of this process only, because the machine may be busy with other work. */
  const timeOf = (task: () => unknown) => {
    const start = process.cpuUsage();
    task();
    const { user, system } = process.cpuUsage(start);
    return user + system;
  };
  let [making, copying] = [Infinity, Infinity];
  for (let turn = 0; turn < 8; turn++) {
    let other = sandbox;
    making = Math.min(
      making,
      timeOf(() => (other = new Sandbox(settings))),
    );
    copying = Math.min(
      copying,
      timeOf(() => JSON.parse(JSON.stringify([...other.world.domains]))),
    );
    expect(names(other)).toEqual(names(sandbox));
  }
  expect(making / copying).toBeLessThan(10);
});

test('a request for an unknown path fails, and the server keeps running', async () => {
  await expect(fetch(`${sandbox.url}constructor`)).rejects.toThrow();
  expect((await fetch(sandbox.url, { headers: { accept: 'text/html' } })).ok).toBe(true);
});

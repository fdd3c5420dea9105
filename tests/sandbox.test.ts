import {
  createCipheriv,
  createDecipheriv,
  createECDH,
  createHash,
  createHmac,
  createPrivateKey,
  publicDecrypt,
  publicEncrypt,
  sign,
} from 'node:crypto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { readSettings } from '../host/settings';
import { endpoints, openEndpoints } from '../sandbox/endpoints';
import { Sandbox } from '../sandbox/sandbox';
import { publicKeyOf, signatureFault } from '../sandbox/signature';
import { Visits } from '../sandbox/visits';
import { DAY, formatDay } from '../sandbox/world';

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

test('if a client sends an encrypted sign-in form with the right password, the sandbox server starts a session', async () => {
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
  // Requests the path `//`, which can't be parsed as an address without the host.
  ['no such endpoint', () => post('/', {})],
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

test('the message server replies only to apps with the right proof and a valid token', async () => {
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

test('the proof of a solved captcha can be used only once', () => {
  const { captcha } = sandbox.world;
  const token = JSON.stringify(captcha.solve());
  expect([captcha.accepts(token), captcha.accepts(token), captcha.accepts('')]).toEqual([true, false, false]);
});

test('a sandbox is created quickly: this takes less than ten times as long as copying its domains', () => {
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

/** Signs in, by default as the trader. Returns a function that sends further requests of this session. */
async function asTrader(name = 'trader') {
  const { cookies } = await signIn({ re_yx: name, re_mm: digest });
  const cookie = cookies.map((each) => each.split(';')[0]).join('; ');
  return async (path: string, fields: Fields = {}) => (await post(path, fields, { cookie })).answer;
}
type Ask = Awaited<ReturnType<typeof asTrader>>;

/** Whether a request has succeeded. For a batch of one item: whether the item has succeeded. */
const hasSucceeded = ({ code, ok }: Answer): boolean =>
  ok ? (ok as readonly unknown[]).length === 1 : code === 1;

/** Adds a domain of the trader that is old enough to be transferred to another registrar. */
const addOldDomain = (name: string) =>
  sandbox.world.add({ name, registered: Date.now() - 99 * DAY, expires: Date.now() + 99 * DAY });

const pushOf = (ymlb: string) => ({ ymlb, puid: '100517', qian: '0', chkagreement: '1' });
const transferOf = (ym: string) => ({ 'ym[0]': ym, fs: '转出', 'sm[0]': '其他' });
const SALE = {
  qian: '500',
  jssj: '30',
  jj: '',
  cbqian: '',
  dx_uid: '0',
  sxf_cd: '1',
  dx_fs: '0',
  bjsj: '',
  zuid: '',
};
const AUCTION = { qianlb: '500', cbqianlb: '', sfsjdlb: '2', scsjlb: formatDay(Date.now() + 9 * DAY) };

test.each<[string, string, (ym: string) => Fields]>([
  [
    'a domain can be pushed to another account only while its protection against changes is off',
    'user_ym/push',
    pushOf,
  ],
  [
    'a domain can be exchanged for a domain of another user only while its protection against changes is off',
    'user_ym/jiaohuan',
    (ym) => ({ ...pushOf(ym), pemail: 'trader_shop@sandbox.example' }),
  ],
  [
    'a domain can be transferred to another registrar only while its protection against changes is off',
    'user_ym/zhuanchu_add',
    transferOf,
  ],
  [
    'a domain can be put on sale only while its protection against changes is off',
    'user_ym/ykj_add',
    (ym) => ({ ...SALE, ym, chkagreement: '1' }),
  ],
  [
    'a domain can be released for an auction only while its protection against changes is off',
    'user_pm/pm_add',
    (ymlb) => ({ ...AUCTION, ymlb, chkagreement: '1' }),
  ],
])("a protected domain can't be given away: %s", async (_, path, fields) => {
  const ask = await asTrader();
  addOldDomain('kept.com');
  await ask('user_ym/ymbaohu', { dan: '1', ym: 'kept.com', fs: '1' });
  expect(hasSucceeded(await ask(path, fields('kept.com')))).toBe(false);
  await ask('user_ym/ymbaohu', { dan: '1', ym: 'kept.com', fs: '0' });
  expect(hasSucceeded(await ask(path, fields('kept.com')))).toBe(true);
});

test.each<[string, Fields]>([
  ['user_ym/push', pushOf('kept.com')],
  ['user_ym/zhuanchu_add', transferOf('kept.com')],
  ['user_ym/dns_gai', { ym: 'kept.com', dns: 'ns1.other.example,ns2.other.example' }],
  ['user_ym/jiexi_add', { ym: 'kept.com', zjt: 'new', lx: 'A', ip: '203.0.113.99', xl: '默认' }],
])(
  'while the account protection is on, the request %s is refused until the user unlocks the protection',
  async (path, fields) => {
    const ask = await asTrader();
    addOldDomain('kept.com');
    await ask('user_baohu/open_baohu');
    expect((await ask(path, fields)).code).toBe(-102);
    sandbox.world.trader.protection = 'off';
    expect(hasSucceeded(await ask(path, fields))).toBe(true);
  },
);

/** Returns the trader's payments for a domain: the amount, and whether the payment is marked as refunded. */
async function paymentsFor(ask: Ask, sou: string) {
  const { data } = await ask('user_main/zjmx_list', { sou });
  return (data as readonly { qian: string; zt: number }[]).map(({ qian, zt }) => [Number(qian), zt]);
}

test('the fee of a cancelled transfer is paid back and marked as a refund', async () => {
  const ask = await asTrader();
  for (let i = 0; i < 9; i++) {
    addOldDomain(`renewed${i}.com`);
    await ask('user_ym/xufei_add', { 'ym[0]': `renewed${i}.com`, nian: '1' });
  }
  const renewals = await paymentsFor(ask, 'renewed');
  expect([renewals.length, renewals.filter(([, mark]) => mark)]).toEqual([9, []]);

  const { trader } = sandbox.world;
  const { balance } = trader;
  addOldDomain('away.com');
  await ask('user_ym/zhuanchu_add', { ...transferOf('away.com'), fs: '快速转出', zcs: 'yunhai' });
  const fee = balance - trader.balance;
  expect(fee).toBeGreaterThan(0);
  const { data } = await ask('user_ym/zhuanchu_list', { sou: 'away' });
  const [request] = data as readonly { id: number }[];
  for (let turn = 0; turn < 2; turn++)
    await ask('user_ym/zhuanchu_cz', { id: String(request!.id), fs: 'qx' });
  expect(trader.balance).toBe(balance);
  expect(await paymentsFor(ask, 'away')).toEqual([
    [fee / 100, 0],
    [-fee / 100, 1],
  ]);
});

test('each list refuses an unknown condition', () => {
  const { world } = sandbox;
  const listsWith = (form: Fields) =>
    Object.entries({ ...endpoints, ...openEndpoints }).flatMap(([path, reply]) => {
      try {
        return 'pagesize' in reply(world, form, { account: world.trader }) ? path : [];
      } catch {
        return [];
      }
    });
  expect(listsWith({}).length).toBeGreaterThan(50);
  expect(listsWith({ unknown: '1' })).toEqual([]);
});

test('if two sets of name servers have the same remark, the user can select both', async () => {
  const ask = await asTrader();
  const sets = ['ns1.a.example,ns2.a.example', 'ns1.b.example,ns2.b.example'];
  for (const set of sets) {
    const [first = '', second = ''] = set.split(',');
    await ask('user_ym/dns_add', { 'dns[0]': first, 'dns[1]': second, sm: '客户' });
  }
  const { data } = await ask('user_ym/v_data', { dns: '1' });
  expect(Object.values((data as { dns: object }).dns)).toEqual(expect.arrayContaining(sets));
});

test('each message of a ticket says whether the account protection was unlocked at that time', async () => {
  const ask = await asTrader();
  await ask('user_baohu/open_baohu');
  await ask('user_main/wt_add_x', { lx: '域名问题', bt: '转出', nr: '请帮忙' });
  const [ticket] = sandbox.world.trader.tickets;
  const id = String(ticket!.id);
  sandbox.world.trader.protection = 'off';
  await ask('user_main/wt_hf_x', { id, nr: '已解除' });
  const { data } = await ask('user_main/wt_xq_x', { id });
  expect((data as { list: readonly { jie: string }[] }).list.map(({ jie }) => jie)).toEqual(['0', '1']);
});

test('the list of expiring domains offers a backorder only for the domains that the server accepts', async () => {
  const ask = await asTrader();
  sandbox.world.trader.balance = 1e9;
  const { data } = await ask('newcha/get_list_app', { psize: '1000' });
  const coming = (data as readonly { ym: string; zt: number; ydzt: number }[]).filter(({ zt }) => zt === 1);
  const ordered = new Set([...sandbox.world.backorders.values()].map(({ domain }) => domain));
  const some = [...coming.filter(({ ym }) => ordered.has(ym)), ...coming.slice(0, 5)];
  const accepted = await Promise.all(
    some.map(async ({ ym }) =>
      hasSucceeded(await ask('qiang/add', { ymlb: ym, ydfs: '11', chkagreement: '1' })),
    ),
  );
  expect(accepted).toEqual(some.map(({ ydzt }) => ydzt === 0));
  expect(new Set(accepted).size, 'some are ordered, others are not').toBe(2);
});

test('if the balance does not cover a higher offer or bid, the previous offer or bid stays the same', async () => {
  const ask = await asTrader();
  const { trader, listings, auctions } = sandbox.world;
  const listing = [...listings.values()].find(
    ({ state, seller, price }) => state === 'on sale' && seller !== trader.uid && price === 2800,
  )!;
  const auction = [...auctions.values()].findLast(
    ({ id, ends, bids }) => id % 3 > 0 && ends > Date.now() + DAY && bids.length === 0,
  )!;
  const offer = (jg: string) => ask('ykj/addkj', { id: String(listing.id), jg, ty: '2', tongyi: '1' });
  const bid = (jg: string) => ask('p/chujia', { id: String(auction.id), jg });
  for (const [send, { domain }] of [[offer, listing] as const, [bid, auction] as const]) {
    trader.balance = trader.frozen + 25_000;
    expect((await send('2400')).code).toBe(1);
    const deposits = () => trader.freezes.flatMap((each) => (each.domain === domain ? each.amount : []));
    expect([(await send('2600')).cz, deposits()]).toEqual(['cz', [24_000]]);
  }
  const { data } = await ask('user_ym/tjlist', { sou: listing.domain });
  expect(data).toMatchObject([{ qian: 2400, jyzt: '0' }]);
});

test('if the seller accepts an offer, the price of the listing stays the same for other buyers', async () => {
  const ask = await asTrader();
  const { data } = await ask('user_ym/mylist', { jyzt: '0' });
  const [offer] = data as readonly { id: number; ymid: number; wtqian2: number }[];
  expect((await ask('user_ym/kjzt', { id: String(offer!.id), tongyi: '1' })).code).toBe(1);
  const listing = await ask('ykj/get_xq', { id: String(offer!.ymid) });
  expect(listing.data).toMatchObject({ zt: '0', qian: String(offer!.wtqian2) });
});

test('if the seller allows offers only for listings from 1001 yuan, the server refuses offers for a listing at 1000 yuan', async () => {
  const [seller, buyer] = [await asTrader(), await asTrader('trader_shop')];
  const { trader, listings } = sandbox.world;
  const listing = [...listings.values()].findLast(
    ({ state, seller: uid }) => state === 'on sale' && uid === trader.uid,
  )!;
  listing.price = 1000;
  const id = String(listing.id);
  const results = [];
  for (const kjzuidj of ['1001', '1000']) {
    await seller('user_ym/dianpu_xgset', { kjzuidj });
    const { tjkj } = (await buyer('ykj/get_xq', { id })).data as { tjkj: string };
    results.push([tjkj, (await buyer('ykj/addkj', { id, jg: '900', tongyi: '1' })).code]);
  }
  expect(results).toEqual([
    ['1', -1],
    ['0', 1],
  ]);
});

test('the fee for the right to bid is charged only once, with the first accepted bid', async () => {
  const ask = await asTrader();
  const { trader, auctions } = sandbox.world;
  const auction = [...auctions.values()].findLast(
    ({ id, ends, bids }) => id % 3 === 0 && ends > Date.now() + DAY && bids.length === 0,
  )!;
  const bid = async (jg: number) =>
    (await ask('p/chujia', { id: String(auction.id), jg: String(jg) })).code === 1;
  const { balance } = trader;
  const results = [];
  for (const [jg, available] of [
    [auction.start - 1, 1e6],
    [1000, 12_999], // a deposit of ¥100 and a fee of ¥30
    [1000, 13_000],
    [2000, 1e6],
  ] as const) {
    trader.frozen += trader.balance - trader.frozen - available;
    results.push([await bid(jg), balance - trader.balance]);
  }
  expect(results).toEqual([
    [false, 0],
    [false, 0],
    [true, 3000],
    [true, 3000],
  ]);
});

test('the sandbox counts one visit for each device, even if the session cookie changes with each reply', () => {
  const visits = new Visits();
  const visit = {};
  const cookies = Array.from({ length: 9 }, () => visits.open(visit)[0]!);
  expect([new Set(cookies).size, visits.count]).toEqual([9, 1]);
  expect(cookies.every((cookie) => visits.of(cookie) === visit)).toBe(true);
});

test('an account can sign in by SMS only if its user has switched this on', async () => {
  const { phone, uid } = sandbox.world.trader;
  const byPhone = { shouji: phone, yzm: '123456', fs: 'yzm' };
  const ask = await asTrader();
  await ask('user_main/renzheng_sj_dl', { kq: '0' });
  const { data } = (await signIn(byPhone)).answer;
  expect(data).toHaveLength(2);
  expect(data).not.toContain(String(uid));
  for (const account of sandbox.world.accounts.values()) account.phoneSignsIn = false;
  expect((await signIn(byPhone)).answer).toMatchObject({ code: -1, msg: '该账户未开启短信登录' });
});

/** The codes of an authenticator, calculated independently: the counter is the number of 30-second periods. */
function codeOf(secret: string): string {
  const bits = [...secret].map((char) =>
    'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567'.indexOf(char).toString(2).padStart(5, '0'),
  );
  const key = Buffer.from(
    bits
      .join('')
      .match(/.{8}/g)!
      .map((byte) => Number.parseInt(byte, 2)),
  );
  const counter = Buffer.alloc(8);
  counter.writeUInt32BE(Math.floor(Date.now() / 30_000), 4);
  const mac = createHmac('sha1', key).update(counter).digest();
  return String((mac.readUInt32BE(mac[19]! & 15) & 0x7fffffff) % 1e6).padStart(6, '0');
}

test('only a correct code binds an authenticator to an account', async () => {
  const ask = await asTrader();
  expect((await ask('user_zh/jia_mfadlyz', { fs: '1' })).code, 'no authenticator is bound').toBe(-1);
  const { data } = await ask('user_main/get_mfa');
  const { token, secret } = data as { token: string; secret: string };
  const binding = { fs: '0', yztoken: token, sjyzm: '123456' };
  expect((await ask('user_main/bd_mfa', { ...binding, yzm: '000000' })).code).toBe(-1);
  expect((await ask('user_main/bd_mfa', { ...binding, yzm: codeOf(secret) })).code).toBe(1);
  expect((await ask('user_zh/jia_mfadlyz', { fs: '1' })).code).toBe(1);

  const { code, tc } = (await signIn({ re_yx: 'trader', re_mm: digest })).answer;
  expect(code).toBe(-10);
  const [page = ''] = /http[^"]+/.exec(String(tc))!;
  const visit = async (more: string) =>
    (await fetch(page + more, { headers: { accept: 'text/html' } })).text();
  const dltoken = new URL(page).searchParams.get('dltoken')!;
  expect(await visit('')).toContain('请输入MFA动态码');
  expect(await visit('&code=000000')).toContain('动态码错误');
  expect((await signIn({ dltoken })).answer.code).toBe(-1);
  expect(await visit(`&code=${codeOf(secret)}`)).toContain(`login_by_verify?dltoken=${dltoken}`);
  expect((await signIn({ dltoken })).answer.code).toBe(1);

  const byCode = { re_yx: 'trader', re_mm: '', fs: 'mfa', mfacode: codeOf(secret) };
  expect((await signIn(byCode)).answer.code, 'the code itself also signs in').toBe(1);
});

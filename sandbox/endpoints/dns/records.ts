import { filterRows, matchesWords } from '../../conditions';
import { done, pageOf, refused, type Reply } from '../../reply';
import { type Domain, formatTime, lazyState, type World } from '../../world';
import type { Endpoint } from '../index';

export interface DnsRecord {
  readonly id: string;
  readonly host: string;
  readonly type: string;
  readonly value: string;
  readonly line: string;
  /** The priority of an MX record. 0 for all other types. */
  readonly priority: number;
  readonly paused: boolean;
}

export const LINES = ['默认', '中国电信', '中国联通', '中国移动', '境外', '搜索引擎'];
const TYPES = ['A', 'CNAME', 'MX', 'TXT', 'URL', 'AAAA', 'SRV', 'MF'];

const SOME: readonly (readonly [host: string, type: string, value: string, line?: string])[] = [
  ['www', 'A', '203.0.113.10'],
  ['@', 'MX', 'mx1.mail.example'],
  ['_verify', 'TXT', 'v=spf1 include:"mail.example" ~all', '中国移动'],
  ['cdn', 'CNAME', 'edge.cdn.example'],
  ['go', 'URL', 'https://shop.example/?from=dns&region=cn'],
  ['@', 'A', '203.0.113.10'],
  ['v6', 'AAAA', '2001:db8::10'],
  ['_sip._tcp', 'SRV', '10 5 5060 sip.mail.example'],
  ['*@', 'MF', 'owner@mail.example'],
  ['m', 'A', '203.0.113.11', '中国电信'],
  ['m', 'A', '203.0.113.12', '中国联通'],
  ['api', 'A', '203.0.113.20'],
];

export const recordsOf = lazyState((domain: Domain): DnsRecord[] =>
  SOME.map(([host, type, value, line = '默认'], i) => ({
    id: `${domain.id}${i}`,
    host,
    type,
    value,
    line,
    priority: type === 'MX' ? 10 : 0,
    paused: i === 2,
  })),
);

interface Change {
  readonly at: number;
  readonly action: string;
  readonly about: string;
}
/** The changes of a domain's DNS records, newest first. */
export const recordChangesOf = lazyState((domain: Domain): Change[] => [
  { at: domain.received, action: '添加', about: '主机记录：www，记录值：<b>203.0.113.10</b>' },
]);
export const serverChangesOf = lazyState((domain: Domain): Change[] => [
  { at: domain.received, action: '修改', about: `DNS修改为：${domain.dns.join(',')}` },
]);

/** Replaces the DNS records of a domain and adds the change to its history. */
export function change(domain: Domain, action: string, about: string, records: DnsRecord[]): void {
  const own = recordsOf(domain);
  own.splice(0, own.length, ...records);
  recordChangesOf(domain).unshift({ at: Date.now(), action, about });
}

export type Wanted = Pick<DnsRecord, 'host' | 'type' | 'value' | 'line'> & { readonly mx?: string };

/**
 * Creates one record per host: `host` can contain several, separated by commas. Returns an error message if a value is
 * invalid.
 */
export function made(world: World, { host, type, value, line, mx }: Wanted, others: DnsRecord[]) {
  const isMx = type === 'MX';
  if (!TYPES.includes(type)) return `没有记录类型${type}`;
  if (!value) return '记录值不能为空';
  if (!LINES.includes(line)) return `没有线路${line}`;
  if (type === 'A' && !/^\d{1,3}(\.\d{1,3}){3}$/.test(value)) return 'A记录的记录值必须为IP地址';
  if (isMx && !/^(?:[0-9]|[1-4]\d|50)$/.test(mx ?? '10')) return 'MX优先级不正确';
  if (!isMx && Number(mx ?? 0) > 0) return '只有MX记录有优先级';
  const hosts = host.split(',').filter(Boolean);
  const same = others.find(
    (other) =>
      hosts.includes(other.host) && other.type === type && other.value === value && other.line === line,
  );
  if (same) return `解析记录${same.host}已存在`;
  return hosts.map((own) => ({
    id: String(world.newId()),
    host: own,
    type,
    value,
    line,
    priority: isMx ? Number(mx ?? 10) : 0,
    paused: false,
  }));
}

/** The server sends record values HTML-escaped. */
const written = (value: string): string => value.replace(/[&<>"']/g, (one) => `&#${one.charCodeAt(0)};`);

const oldOf = ({ host, type, value, line }: DnsRecord): string => [host, type, value, line].join('|');

/** Creates an endpoint for one domain of the user. Domains of other accounts are refused. */
const forOwn =
  (answer: (world: World, form: Parameters<Endpoint>[1], domain: Domain) => Reply): Endpoint =>
  (world, form, { account }) => {
    const domain = world.ownDomain(account, form.ym ?? '');
    return domain ? answer(world, form, domain) : refused('域名不在您的账号下');
  };

const logOf = (changes: readonly Change[]) => changes.slice(0, 10);

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/get_jxjl': forOwn((_, { ym: __, ...form }, domain) => {
    const found = filterRows(recordsOf(domain), form, {
      sou: ({ host }, words) => matchesWords(host, words),
    });
    const page = pageOf(found, form, ({ id, host, type, value, line, priority, paused }) => ({
      id,
      zt: paused ? 0 : 1,
      zjt: host,
      lx: type,
      jxz: written(value),
      xl: line,
      mx: priority,
    }));
    return { ...page, dns: domain.dns.join(',') };
  }),

  /**
   * Returns the lines that a DNS record can apply to. A line is the network of the visitors, such as China Telecom.
   * Before a batch change, the app sends `jxhao` 7 instead of a domain.
   */
  'user_ym/dns_info': (world, { ym = '', jxhao }, { account }) => {
    if (ym ? !world.ownDomain(account, ym) : jxhao !== '7') return refused('域名不在您的账号下');
    return { ...done, xl: LINES, data: { ym, jx: 7 } };
  },

  'user_ym/jiexi_add': forOwn((world, { zjt = '', lx = '', ip = '', xl = '', mx }, domain) => {
    const own = recordsOf(domain);
    const fresh = made(world, { host: zjt, type: lx, value: ip, line: xl, mx }, own);
    if (typeof fresh === 'string') return refused(fresh);
    change(domain, '添加', `主机记录：${zjt}，记录值：${written(ip)}`, [...fresh, ...own]);
    return { ...done, msg: '添加成功' };
  }),

  /**
   * Changes a record. `old` is the record as the app last loaded it. If the record has changed since then, the request
   * is refused.
   */
  'user_ym/jiexi_edit': forOwn((world, { jxid, old, zjt = '', lx = '', ip = '', xl = '', mx }, domain) => {
    const own = recordsOf(domain);
    const place = own.findIndex(({ id }) => id === jxid);
    if (place < 0) return refused('解析记录不存在');
    const before = own[place]!;
    if (old !== oldOf(before)) return refused('解析记录已变更，请刷新后重试');
    const fresh = made(world, { host: zjt, type: lx, value: ip, line: xl, mx }, own.toSpliced(place, 1));
    if (typeof fresh === 'string') return refused(fresh);
    const changed = fresh.map((record) => ({ ...record, paused: before.paused }));
    change(
      domain,
      '修改',
      `${written(before.value)} 改为 ${written(ip)}`,
      own.toSpliced(place, 1, ...changed),
    );
    return { ...done, msg: '修改成功' };
  }),

  'user_ym/jiexi_del': forOwn((_, { jxid }, domain) => {
    const own = recordsOf(domain);
    const gone = own.find(({ id }) => id === jxid);
    if (!gone) return refused('解析记录不存在');
    change(
      domain,
      '删除',
      `主机记录：${gone.host}`,
      own.filter((record) => record !== gone),
    );
    return { ...done, msg: '删除成功' };
  }),

  'user_ym/jiexi_stop': forOwn((_, { jxid = '', zt }, domain) => {
    const ids = jxid.split(',');
    const paused = zt === '0';
    const records = recordsOf(domain).map((each) => (ids.includes(each.id) ? { ...each, paused } : each));
    change(domain, paused ? '暂停' : '启用', `${ids.length}条解析记录`, records);
    return { ...done, msg: '操作成功' };
  }),

  'user_ym/huo_jxjl': forOwn((_, __, domain) => ({
    ...done,
    data: logOf(recordChangesOf(domain)).map(({ at, action, about }) => ({
      sj: formatTime(at),
      czlx: action,
      czsm: about,
    })),
  })),

  'user_ym/dns_gaijl': forOwn((_, __, domain) => ({
    ...done,
    data: logOf(serverChangesOf(domain)).map(({ at, action, about }) => ({
      sj: formatTime(at),
      fs: action,
      sm: about,
    })),
  })),
};

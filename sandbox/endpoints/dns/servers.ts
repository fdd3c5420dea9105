import { filterRows } from '../../conditions';
import { done, itemsOf, pageOf, refused, type Reply } from '../../reply';
import { type Account, DAY, DNS, type Domain, formatTime, lazyState } from '../../world';
import type { Endpoint, OptionTable } from '../index';
import { serverChangesOf } from './records';

interface ServerSet {
  readonly id: number;
  readonly servers: readonly string[];
  readonly remark: string;
  readonly at: number;
}

const setsOf = lazyState((): ServerSet[] =>
  [
    ['ns1.cloud.example,ns2.cloud.example', '云解析'],
    ['ns1.park.example,ns2.park.example,ns3.park.example', '停放页'],
  ].map(([servers, remark], i) => ({
    id: i + 1,
    servers: servers!.split(','),
    remark: remark!,
    at: Date.now() - (i + 1) * 40 * DAY,
  })),
);

/**
 * The sets of name servers by name: the registrar's own set, and the sets of the account. A set of the account is named
 * after its remark. If the remark is empty or taken, the name contains the id of the set.
 */
function namedSetsOf(account: Account): ReadonlyMap<string, readonly string[]> {
  const named = new Map([['默认DNS', DNS]]);
  for (const { id, remark, servers } of setsOf(account).toReversed())
    named.set(remark && !named.has(remark) ? remark : `${remark}DNS${id}`, [...servers]);
  return named;
}

/** Returns the name of the set that a domain uses. Undefined if the domain uses other name servers. */
export const setOf = (account: Account, { dns }: Domain): string | undefined =>
  [...namedSetsOf(account)].find(([, servers]) => servers.join() === dns.join())?.[0];

export const tables: Readonly<Record<string, OptionTable>> = {
  /**
   * Returns the sets of name servers. With `dns` 2, returns something else: the options for batch changes of DNS
   * records. Such a change can affect all domains, or only domains with the registrar's name servers.
   */
  dns: (account, { dns }) => ({
    dns:
      dns === '2'
        ? { 全部域名: '1', 仅使用本站DNS的域名: '2' }
        : Object.fromEntries(
            [...namedSetsOf(account)].map(([name, servers]) => [`[${name}]`, servers.join(',')]),
          ),
  }),
};

function whatIsWrong(servers: readonly string[]): string | undefined {
  if (servers.length < 2 || servers.length > 6) return 'DNS数量必须为2-6个';
  const odd = servers.find((server) => !/^[\w-]+(\.[\w-]+)+$/.test(server));
  return odd === undefined ? undefined : `DNS格式不正确：${odd}`;
}

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/dns_list': (_, form, { account }) =>
    pageOf(filterRows(setsOf(account), form), form, ({ id, servers, remark, at }) => ({
      id,
      dns: servers.join(','),
      sm: remark,
      sj: formatTime(at),
    })),

  'user_ym/dns_add': (world, form, { account }) => {
    const servers = itemsOf(form, 'dns').map((server) => server.trim());
    const wrong = whatIsWrong(servers);
    if (wrong) return refused(wrong);
    const set = { id: world.newId(), servers, remark: form.sm ?? '', at: Date.now() };
    setsOf(account).unshift(set);
    return { ...done, msg: '添加成功' };
  },

  'user_ym/dns_del': (_, { id }, { account }) => {
    const sets = setsOf(account);
    const place = sets.findIndex((set) => String(set.id) === id);
    if (place < 0) return refused('DNS不存在');
    sets.splice(place, 1);
    return { ...done, msg: '删除成功' };
  },

  /** Changes the name servers of the domain `ym`, or of several domains: `ym[0]`, `ym[1]` and so on. */
  'user_ym/dns_gai': (world, form, { account }) => {
    const servers = (form.dns ?? '').split(',').map((server) => server.trim());
    const wrong = whatIsWrong(servers);
    if (wrong) return refused(wrong);
    const give = (domain: Domain): Reply => {
      domain.dns = servers;
      const about = `DNS修改为：${servers.join(',')}`;
      serverChangesOf(domain).unshift({ at: Date.now(), action: '修改', about });
      return { ...done, msg: '修改成功，请等待生效' };
    };
    if (!form.ym) return world.answerForEach(account, form, give);
    const domain = world.ownDomain(account, form.ym);
    return domain ? give(domain) : refused('域名不在您的账号下');
  },
};

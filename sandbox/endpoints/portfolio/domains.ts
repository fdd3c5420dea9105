import { aboutNames, among, coded, type Conditions, days, fitting, holds } from '../../conditions';
import { done, type Form, itemsOf, pageOf, refused } from '../../reply';
import {
  type Account,
  DAY,
  type Domain,
  kept,
  STATES,
  SUFFIXES,
  suffixOf,
  time,
  type World,
} from '../../world';
import { setOf } from '../dns/servers';
import type { Endpoint } from '../index';

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/ym_list': (world, form, { account }) => {
    const offered = world.offered();
    const found = fitting(world.domainsOf(account), form, conditionsOf(offered));
    return pageOf(sorted(found, form), form, (domain) => rowOf(domain, account, offered));
  },

  'user_ym/ym_sclist': (world, form, { account }) => {
    const offered = world.offered();
    const deleted = [...world.domains.values()].filter(({ owner, gone }) => owner === account.uid && gone);
    const found = fitting(deleted, form, {
      ...conditionsOf(offered),
      ym: ({ name }, words) => holds(name, words),
    });
    found.sort((a, b) => b.gone!.at - a.gone!.at);
    if (form.order === 'asc') found.reverse();
    return pageOf(found, form, (domain) => rowOf(domain, account, offered));
  },

  'user_ym/ym_info': (world, { ym = '' }, { account }) => {
    const domain = world.own(account, ym);
    if (!domain) return refused('域名不在您的账号下');
    return { ...done, ifglmb: panelOf(domain).on ? 1 : 0, data: detailsOf(domain, account, world) };
  },

  'user_ym/buqian': (world, { ym = '' }, { account }) => {
    const domain = world.own(account, ym);
    if (domain?.state !== 100) return refused('该域名无需付款');
    const price = priceOf(domain).renewal * 100;
    if (account.balance - account.frozen < price) return { code: 2, msg: '余额不足，请先充值' };
    world.pay(account, price, 2, domain.name);
    domain.state = 0;
    return { ...done, msg: '付款成功' };
  },

  /** Gives a new domain back, for a fee. With `yz` it only says whether that can be done. */
  'user_ym/ymreg_sc': (world, { ym = '', yz }, { account }) => {
    const domain = world.own(account, ym);
    if (!domain || Date.now() - domain.registered > NEW) return refused('域名已过新注期，不支持删除');
    const fee = suffixOf(domain.name) === 'com' ? 30 : 8.5;
    if (yz === '1') return { ...done, msg: '可以删除，注册费用将退回您的账户', qian: fee };
    const short = world.charge(account, fee * 100, 8, domain.name);
    if (short) return short;
    domain.gone = { at: Date.now(), reason: 2 };
    return { ...done, msg: '删除成功' };
  },

  /** Locks (`fs` 1) or unlocks one domain, or many. */
  'user_ym/ymbaohu': (world, form, { account }) => {
    const lock = (domain: Domain) => {
      domain.protected = form.fs === '1';
      return { ...done, msg: '操作成功' };
    };
    if (form.dan !== '1') return world.each(account, form, lock);
    const domain = world.own(account, form.ym ?? '');
    return domain ? lock(domain) : refused('域名不在您的账号下');
  },

  /** Tries a registration again that has failed. */
  'user_ym/reg_cs': (world, { ym = '' }, { account }) => {
    const domain = world.own(account, ym);
    if (domain?.state !== 9) return refused('该域名无需重试');
    domain.state = 8;
    return { ...done, msg: '已重新提交注册' };
  },

  /** `zdxf` 2 gives up the renewal, 0 takes that back. */
  'user_ym/gaizdxf': (world, form, { account }) => {
    const found = itemsOf(form, 'ym').map((ym) => world.own(account, ym));
    if (found.includes(undefined)) return refused('域名不在您的账号下');
    for (const domain of found) domain!.abandoned = form.zdxf === '2';
    return { ...done, msg: '操作成功' };
  },
};

type Offered = ReturnType<World['offered']>;

/** New domains can be given back for five days. */
const NEW = 5 * DAY;

/** Whether a domain has a management panel, and the password of that. */
export const panelOf = kept(() => ({ on: true, password: '' }));

export const priceOf = ({ name }: Domain) => SUFFIXES[suffixOf(name)] ?? SUFFIXES.com!;

/** What the account's domains can be filtered by. Some states are none of `STATES`: the app has a tab for each of them. */
function conditionsOf({ onSale }: Offered): Conditions<Domain> {
  const now = Date.now();
  const states = Object.keys(STATES).map((code) => [code, ({ state }: Domain) => state === Number(code)]);
  return {
    ...aboutNames(({ name }) => name),
    ...days('dqsj', ({ expires }) => expires),
    ...days('zcsj', ({ registered }) => registered),
    ymfz: among(({ group }) => group),
    ymzcs: among(({ registrar }) => registrar),
    ymmb: among(({ template }) => template),
    ymzt: coded<Domain>({
      ...(Object.fromEntries(states) as Readonly<Record<string, (domain: Domain) => boolean>>),
      9992: ({ expires }) => expires >= now && expires < now + 30 * DAY,
      9994: ({ expires }) => expires < now,
      9998: ({ name }) => onSale.has(name),
    }),
    /** Their renewal is given up. */
    zdxf: coded<Domain>({ 2: ({ abandoned }) => abandoned }),
    oksc: coded<Domain>({ 1: ({ registered }) => now - registered <= NEW }),
  };
}

function sorted(found: Domain[], { field, order }: Form): Domain[] {
  if (!field) return found;
  const until = ({ registered, expires }: Domain) => (field === 'okscsj' ? registered + NEW : expires);
  found.sort((a, b) => until(a) - until(b));
  return order === 'desc' ? found.reverse() : found;
}

/** What a row of the list and the page of a domain have in common. */
function commonOf(domain: Domain, { onSale }: Offered) {
  return {
    id: domain.id,
    ym: domain.name,
    ymidn: '',
    bz: domain.remark,
    zt: domain.state,
    zcsj: time(domain.registered),
    dqsj: time(domain.expires),
    zcs: domain.registrar,
    zcs2: domain.registrar,
    zdxf: domain.abandoned ? 2 : 0,
    ifbh: domain.protected ? 1 : 0,
    jx_ting: domain.paused ? 1 : 0,
    xfzt: domain.busy === 'renewal' ? 1 : 0,
    gh: domain.busy === 'registrant' ? 1 : 0,
    maizt: onSale.has(domain.name) ? 1 : 0,
  };
}

function rowOf(domain: Domain, { groups }: Account, offered: Offered): object {
  const { renewal, redemption } = priceOf(domain);
  return {
    ...commonOf(domain, offered),
    zt_txt: STATES[domain.state],
    pmzt: offered.atAuction.has(domain.name) ? 1 : 0,
    zjkzt: domain.busy === 'registrar' ? 1 : 0,
    rksj: time(domain.received),
    okscsj: time(domain.registered + NEW),
    ymfz: groups.get(domain.group)?.name ?? '',
    dns: domain.dns.join(','),
    xfjg: renewal,
    shjg: redemption,
    // What its registration costs, and what of that is still to be paid.
    qian: renewal,
    sqian: domain.state === 100 ? renewal : 0,
    xf_tian: -30, // so many days after the expiry only a redemption helps
    ...(domain.gone && { scsj: time(domain.gone.at), scfs: domain.gone.reason }),
  };
}

function detailsOf(domain: Domain, account: Account, world: World): object {
  const { uid, groups, templates, email } = account;
  const servers = setOf(account, domain);
  const offered = world.offered();
  const template = templates.get(domain.template);
  return {
    ...commonOf(domain, offered),
    ...(offered.atAuction.has(domain.name) && { maizt: 2 }),
    uid,
    zttxt: STATES[domain.state],
    tjsj: time(domain.received),
    gxsj: time(domain.received),
    ymfz: domain.group,
    ymfztxt: groups.get(domain.group)?.name ?? '',
    ymdns: domain.dns.join(','),
    dns_hao: servers ?? '',
    // 0 is well.
    dnszt: servers ? 0 : 1,
    dnszt_txt: servers ? '<b>正常</b>&nbsp;' : '等待生效',
    ymmb: domain.template,
    whoiszt: 1,
    whoiszt_txt: '正常',
    mbxx: template && { id: template.id, mbmc: template.name, syou: template.holder, zt: 1, email },
    whois: template && { zcr: template.holder, email },
  };
}

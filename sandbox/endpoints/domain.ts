import { filterRows, matchesWords, oneOf } from '../conditions';
import { done, itemsOf, pageOf, refused } from '../reply';
import { type Account, DAY, type Domain, formatTime, lazyState, STATES, type World } from '../world';
import { setOf } from './dns/servers';
import type { Endpoint } from './index';
import { commonOf, panelOf, priceOf } from './portfolio/domains';

interface Rotation {
  readonly id: number;
  readonly name: string;
  readonly expired: number;
  readonly through: keyof typeof INTERFACES;
  readonly cost: number;
  readonly at: number;
  readonly state: keyof typeof INTERFACE_STATES;
  readonly remark: string;
}
const INTERFACES = { '': '自动', 1: '转国际接口', 2: '转国内接口' } as const;
const INTERFACE_STATES = { 0: '转接口中', 1: '转接口成功', 2: '转接口失败', 9: '等待处理' } as const;

/**
 * The moves of domains to another registry interface, newest first. At the start, the list contains a few old moves.
 */
const rotationsOf = lazyState((): Rotation[] =>
  ['yunshan.com', 'qianfan.cn', 'xn--fiq228c.cn', 'harborstone.com'].map((name, i) => {
    const at = Date.now() - (20 + i * 11) * DAY;
    const state = ([9, 1, 2, 1] as const)[i]!;
    const remark = state === 2 ? '注册局拒绝，费用已退还' : '';
    return { id: i + 1, name, expired: at + 90 * DAY, through: i % 2 ? 1 : 2, cost: 79, at, state, remark };
  }),
);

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
    tjsj: formatTime(domain.received),
    gxsj: formatTime(domain.received),
    ymfz: domain.group,
    ymfztxt: groups.get(domain.group)?.name ?? '',
    ymdns: domain.dns.join(','),
    dns_hao: servers ?? '',
    // The state of the name servers. 0 means that they work.
    dnszt: servers ? 0 : 1,
    dnszt_txt: servers ? '<b>正常</b>&nbsp;' : '等待生效',
    ymmb: domain.template,
    whoiszt: 1,
    whoiszt_txt: '正常',
    mbxx: template && { id: template.id, mbmc: template.name, syou: template.holder, zt: 1, email },
    whois: template && { zcr: template.holder, email },
  };
}

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/glmb_kaiguan': (world, { ym = '', fs }, { account }) => {
    const domain = world.ownDomain(account, ym);
    if (!domain) return refused('域名不在您的账号下');
    panelOf(domain).on = fs === '1';
    return { ...done, msg: '设置成功' };
  },

  /**
   * Changes the passwords of management panels. Each line is "domain|password" or only a domain. If a line has no
   * password, the domain gets the password `glmm`.
   */
  'user_ym/glmm_gai': (world, form, { account }) =>
    world.answerForEach(account, form, (domain, line) => {
      const [, ...own] = line.split('|');
      const password = own.length > 0 ? own.join('|') : (form.glmm ?? '');
      if (password.length < 6) return refused('密码至少6位');
      panelOf(domain).password = password;
      return { ...done, msg: '修改成功' };
    }),

  /**
   * Moves domains to another registry interface. This costs as much as a renewal, because a move also renews the domain
   * for a year.
   */
  'user_ym/zhuanjk_add': (world, form, { account }) => {
    const { jk = '' } = form;
    if (!(jk in INTERFACES)) return refused('请选择接口');
    if (itemsOf(form, 'ym').length > 100) return refused('一次最多提交100个域名');
    return world.answerForEach(account, form, (domain) => {
      if (domain.busy) return refused('域名正在处理中');
      const { name, expires: expired } = domain;
      const { renewal: cost } = priceOf(domain);
      const short = world.charge(account, cost * 100, 3, name);
      if (short) return short;
      domain.busy = 'registrar';
      const through = jk as Rotation['through'];
      const rotation = { id: world.newId(), name, expired, through, cost, at: Date.now(), remark: '' };
      rotationsOf(account).unshift({ ...rotation, state: 0 });
      return { ...done, msg: '转接口已提交' };
    });
  },

  'user_ym/zhuanjk_list': (_, form, { account }) => {
    const found = filterRows(rotationsOf(account), form, {
      sou: ({ name }, words) => matchesWords(name, words),
      zt: oneOf(({ state }) => state),
      zjk: oneOf(({ through }) => through),
    });
    return pageOf(found, form, ({ id, name, expired, through, cost, at, state, remark }) => ({
      id,
      ym: name,
      dqsj: formatTime(expired),
      jk: through,
      jk_txt: INTERFACES[through],
      qian: cost.toFixed(2),
      sj: formatTime(at),
      gxsj: formatTime(at),
      zt: state,
      zt_txt: INTERFACE_STATES[state],
      sm: remark,
    }));
  },

  'user_ym/ym_info': (world, { ym = '' }, { account }) => {
    const domain = world.ownDomain(account, ym);
    if (!domain) return refused('域名不在您的账号下');
    return { ...done, ifglmb: panelOf(domain).on ? 1 : 0, data: detailsOf(domain, account, world) };
  },
  /**
   * Protects domains with `fs` 1, otherwise ends their protection. With `dan` 1, `ym` is a single domain. A domain
   * can't be protected while it is offered, or while it moves to another owner or registrar.
   */
  'user_ym/ymbaohu': (world, form, { account }) => {
    const { onSale, atAuction } = world.offered();
    const lock = (domain: Domain) => {
      const { name, state } = domain;
      const isLeaving = [77, 88, 99].includes(state) || onSale.has(name) || atAuction.has(name);
      if (form.fs === '1' && isLeaving) return refused('域名正在出售或转移，无法开启域名保护');
      domain.protected = form.fs === '1';
      return { ...done, msg: '操作成功' };
    };
    if (form.dan !== '1') return world.answerForEach(account, form, lock);
    const domain = world.ownDomain(account, form.ym ?? '');
    return domain ? lock(domain) : refused('域名不在您的账号下');
  },
  /** Retries a failed registration. */
  'user_ym/reg_cs': (world, { ym = '' }, { account }) => {
    const domain = world.ownDomain(account, ym);
    if (domain?.state !== 9) return refused('该域名无需重试');
    domain.state = 8;
    return { ...done, msg: '已重新提交注册' };
  },
  /** With `zdxf` 2, the user decides not to renew the domains. With `zdxf` 0, the user cancels this decision. */
  'user_ym/gaizdxf': (world, form, { account }) => {
    const found = itemsOf(form, 'ym').map((ym) => world.ownDomain(account, ym));
    if (found.includes(undefined)) return refused('域名不在您的账号下');
    for (const domain of found) domain!.abandoned = form.zdxf === '2';
    return { ...done, msg: '操作成功' };
  },
};

import {
  byCode,
  type Conditions,
  dateRange,
  filterRows,
  matchesWords,
  nameConditions,
  oneOf,
} from '../../conditions';
import { type Form, pageOf } from '../../reply';
import {
  type Account,
  DAY,
  type Domain,
  formatTime,
  lazyState,
  STATES,
  SUFFIXES,
  suffixOf,
  type World,
} from '../../world';
import type { Endpoint } from '../index';

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_ym/ym_list': (world, form, { account }) => {
    const offered = world.offered();
    const found = filterRows(world.domainsOf(account), form, conditionsOf(offered));
    return pageOf(sorted(found, form), form, (domain) => rowOf(domain, account, offered));
  },

  'user_ym/ym_sclist': (world, form, { account }) => {
    const offered = world.offered();
    const deleted = [...world.domains.values()].filter(({ owner, gone }) => owner === account.uid && gone);
    const found = filterRows(deleted, form, {
      ...conditionsOf(offered),
      ym: ({ name }, words) => matchesWords(name, words),
    });
    found.sort((a, b) => b.gone!.at - a.gone!.at);
    if (form.order === 'asc') found.reverse();
    return pageOf(found, form, (domain) => rowOf(domain, account, offered));
  },
};

type Offered = ReturnType<World['offered']>;

/** A new domain can be returned to the registry during this time after its registration. */
export const NEW = 5 * DAY;

/** Whether the management panel of a domain is switched on, and its password. */
export const panelOf = lazyState(() => ({ on: true, password: '' }));

export const priceOf = ({ name }: Domain) => SUFFIXES[suffixOf(name)] ?? SUFFIXES.com!;

/**
 * Returns an error message if the domain is protected, otherwise undefined. A protected domain can't be offered, and
 * can't move to another owner or registrar.
 */
export const protectionRefusal = (domain: Domain): string | undefined =>
  domain.protected ? '域名已开启域名保护，请先关闭域名保护' : undefined;

/**
 * The conditions for the account's domains. `ymzt` also accepts three codes that aren't in `STATES`, because the app
 * has a tab for each of them.
 */
function conditionsOf({ onSale }: Offered): Conditions<Domain> {
  const now = Date.now();
  const states = Object.keys(STATES).map((code) => [code, ({ state }: Domain) => state === Number(code)]);
  return {
    ...nameConditions(({ name }) => name),
    ...dateRange('dqsj', ({ expires }) => expires),
    ...dateRange('zcsj', ({ registered }) => registered),
    ymfz: oneOf(({ group }) => group),
    ymzcs: oneOf(({ registrar }) => registrar),
    ymmb: oneOf(({ template }) => template),
    ymzt: byCode<Domain>({
      ...(Object.fromEntries(states) as Readonly<Record<string, (domain: Domain) => boolean>>),
      9992: ({ expires }) => expires >= now && expires < now + 30 * DAY,
      9994: ({ expires }) => expires < now,
      9998: ({ name }) => onSale.has(name),
    }),
    /** The code 2 means that the owner has decided not to renew the domain. */
    zdxf: byCode<Domain>({ 2: ({ abandoned }) => abandoned }),
    oksc: byCode<Domain>({ 1: ({ registered }) => now - registered <= NEW }),
  };
}

function sorted(found: Domain[], { field, order }: Form): Domain[] {
  if (!field) return found;
  const until = ({ registered, expires }: Domain) => (field === 'okscsj' ? registered + NEW : expires);
  found.sort((a, b) => until(a) - until(b));
  return order === 'desc' ? found.reverse() : found;
}

/** The fields that the domain list and the page of a domain have in common. */
export function commonOf(domain: Domain, { onSale }: Offered) {
  return {
    id: domain.id,
    ym: domain.name,
    ymidn: '',
    bz: domain.remark,
    zt: domain.state,
    zcsj: formatTime(domain.registered),
    dqsj: formatTime(domain.expires),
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
    rksj: formatTime(domain.received),
    okscsj: formatTime(domain.registered + NEW),
    ymfz: groups.get(domain.group)?.name ?? '',
    dns: domain.dns.join(','),
    xfjg: renewal,
    shjg: redemption,
    // The price of the registration, and how much of it isn't paid yet.
    qian: renewal,
    sqian: domain.state === 100 ? renewal : 0,
    xf_tian: -30, // 30 days after expiry, a domain can only be redeemed
    ...(domain.gone && { scsj: formatTime(domain.gone.at), scfs: domain.gone.reason }),
  };
}

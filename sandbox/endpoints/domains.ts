/*
 * Answers two requests about an account's domains: one lists them and one settles a payment that
 * is still due. For the list, `fits` drops the domains that the request's filters exclude, the
 * rest is put in order with `until`, and `pageOf` turns them into rows through `rowOf`. The
 * payment request changes the stored domain itself, so the next list shows its new state.
 */
import { domainToUnicode } from 'node:url';
import { done, type Form, pageOf, refused } from '../reply';
import { DAY, type Domain, STATES, SUFFIXES, suffixOf, time } from '../world';
import type { Endpoint } from './index';

export const domains: Readonly<Record<string, Endpoint>> = {
  'user_ym/ym_list': (world, form, { account }) => {
    const found = world.domainsOf(account).filter((domain) => fits(domain, form));
    const { field, order } = form;
    // `filter` made a new array, so sorting and reversing in place leave the order from
    // `domainsOf` alone. Without `field`, `order` has no effect.
    if (field) found.sort((a, b) => until(a, field) - until(b, field));
    if (field && order === 'desc') found.reverse();
    return pageOf(found, form, rowOf);
  },

  'user_ym/buqian': (world, { ym = '' }, { account }) => {
    const domain = world.own(account, ym);
    // An unknown name gives no domain and is refused here too. Paying resets the state to 0, so a
    // second payment of the same domain is refused.
    if (domain?.state !== 100) return refused('该域名无需付款');
    domain.state = 0;
    return { ...done, msg: '付款成功' };
  },
};

/** New domains can be given back for five days. */
const NEW = 5 * DAY;

/**
 * Gives the moment to sort by. Any `field` other than `okscsj` sorts by expiry.
 */
const until = ({ registered, expires }: Domain, field: string): number =>
  field === 'okscsj' ? registered + NEW : expires;

/** `ymzt` is a state or one of the lists that the app has tabs for. */
function fits(domain: Domain, { ymzt, gjz_cha = '', zdxf, oksc }: Form): boolean {
  const now = Date.now();
  const left = domain.expires - now;
  // A domain that expires in 10 days passes 9992 and fails 9994. One that expired yesterday does
  // the reverse.
  if (ymzt === '9992' && (left < 0 || left > 30 * DAY)) return false;
  if (ymzt === '9994' && left >= 0) return false;
  // Only values below 9000 are compared with the domain's state.
  if (ymzt && Number(ymzt) < 9000 && domain.state !== Number(ymzt)) return false;
  if (zdxf === '2' && !domain.abandoned) return false;
  if (oksc === '1' && now - domain.registered > NEW) return false;
  // Searches the stored name and its Unicode form, so a word in Chinese also finds a domain that
  // is stored as `xn--`.
  const names = [domain.name, domainToUnicode(domain.name)];
  // The words are alternatives: one match is enough. Without `gjz_cha`, the split gives one empty
  // word, which every name includes.
  return gjz_cha.split(',').some((word) => names.some((name) => name.includes(word.trim())));
}

function rowOf(domain: Domain): object {
  // A suffix that isn't in `SUFFIXES` gets the prices of `.com`.
  const { renewal, redemption } = SUFFIXES[suffixOf(domain.name)] ?? SUFFIXES.com!;
  return {
    id: domain.id,
    ym: domain.name,
    ymidn: '',
    bz: domain.remark,
    zt: domain.state,
    zt_txt: STATES[domain.state],
    zcsj: time(domain.registered),
    dqsj: time(domain.expires),
    rksj: time(domain.received),
    okscsj: time(domain.registered + NEW),
    zcs: domain.registrar,
    dns: domain.dns.join(','),
    zdxf: domain.abandoned ? '2' : '0',
    ifbh: domain.protected ? '1' : '0',
    jx_ting: domain.paused ? '1' : '0',
    xfzt: domain.busy === 'renewal' ? 1 : 0,
    gh: domain.busy === 'registrant' ? 1 : 0,
    zjkzt: domain.busy === 'registrar' ? 1 : 0,
    xfjg: renewal,
    shjg: redemption,
    xf_tian: 30,
  };
}

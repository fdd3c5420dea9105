import { type Infer, list, record, text } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call, indexedFields } from '../call';
import { optionsOf } from '../options';
import { pageOf, parseBatchAnswer } from '../replies';
import { description } from './records';

/**
 * A set of name servers that the user has saved. `dns` contains the servers, separated by commas, and `sm` the remark.
 */
export const NameServerSet = record({ dns: text, id: text, sj: text, sm: text });
export type NameServerSet = Infer<typeof NameServerSet>;

export const serversOf = ({ dns }: Pick<NameServerSet, 'dns'>): readonly string[] =>
  dns ? dns.split(',') : [];

export const getNameServerSets = call('user_ym/dns_list', {
  fields: (paging: Pagination) => ({ ...paging }),
  reply: pageOf(NameServerSet),
});

export const saveNameServerSet = call('user_ym/dns_add', {
  idempotencyKey: ['dns'],
  fields: (servers: readonly string[], sm: string) => ({ sm, ...indexedFields('dns', servers) }),
});

export const deleteNameServerSet = call('user_ym/dns_del', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  fields: ({ id, dns, sj, sm }: NameServerSet) => ({ id, dns, sj, sm }),
});

/**
 * Returns the sets of name servers that the user can choose: those of the registrar and those of the account. The
 * labels are in brackets, such as "[默认DNS]".
 */
export const getNameServerChoices = optionsOf('dns', { dns: '1' });

/** Sets the name servers of a domain. They are separated by commas. */
export const setNameServers = call('user_ym/dns_gai', {
  idempotencyKey: 'repeatable',
  loading: '',
  fields: (ym: string, dns: string) => ({ ym, dns }),
});

export const setNameServersOfMany = call('user_ym/dns_gai', {
  idempotencyKey: 'repeatable',
  returnRefusal: true,
  fields: (domains: readonly string[], fzid: string, dns: string) => ({
    fzid,
    dns,
    ...indexedFields('ym', domains),
  }),
  reply: parseBatchAnswer,
});

/**
 * A change of a domain's name servers. `fs` is the kind of change, and `jg` the result. `czuid` is the user who made
 * the change, and `czip` their IP address.
 */
export const NameServerChange = record({
  id: text,
  uid: text,
  ym: text,
  fs: text,
  jg: text,
  sj: text,
  czuid: text,
  czip: text,
  sm: description,
  czurl: text,
});

export const getNameServerChanges = call('user_ym/dns_gaijl', {
  quiet: true,
  fields: (ym: string) => ({ ym }),
  reply: (json) => list(NameServerChange)(json.data),
});

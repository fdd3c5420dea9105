import { done, itemsOf, refused } from '../../reply';
import { DNS, type Domain, lazyState } from '../../world';
import type { Endpoint, OptionTable } from '../index';
import { change, made, recordsOf } from './records';

export const tables: Readonly<Record<string, OptionTable>> = {
  /**
   * Returns the server's time if the field `time` is 1. In all other requests, this field contains the time of the app.
   */
  time: (_, { time }) => (time === '1' ? { time: String(Math.floor(Date.now() / 1000)) } : {}),
};

/**
 * The start times of the batch jobs that have already changed this domain. A job deletes the old records of a domain
 * only once, before it adds the first new record.
 */
const emptiedBy = lazyState(() => new Set<string>());

const isHere = ({ dns }: Domain): boolean => dns.join() === DNS.join();
const ELSEWHERE = refused('域名DNS不是本站解析DNS，无法操作');

export const endpoints: Readonly<Record<string, Endpoint>> = {
  /**
   * Adds DNS records. Each item is "domain|host|type|value|line", followed by "|priority" for an MX record. Here,
   * "line" is the network of the visitors. The reply contains only the domain of each item.
   */
  'user_ym/jiexi_pl': (world, form, { account }) => {
    const { qksj = '', qt, fs } = form;
    if (!/^\d{10}$/.test(qksj)) return refused('提交时间不正确');
    if (itemsOf(form, 'ym').length > 50) return refused('一次最多提交50条记录');
    const reply = world.answerForEach(account, form, (domain, row) => {
      const [, host = '', type = '', value = '', line = '默认', mx] = row.split('|');
      if (fs === '2' && !isHere(domain)) return ELSEWHERE;
      const jobs = emptiedBy(domain);
      if (qt === '1' && !jobs.has(qksj)) change(domain, '清空', '批量解析前清空', []);
      jobs.add(qksj);
      const own = recordsOf(domain);
      const fresh = made(world, { host, type, value, line, mx }, own);
      if (typeof fresh === 'string') return refused(fresh);
      change(domain, '添加', `批量解析：${host}`, [...fresh, ...own]);
      return { ...done, msg: '解析成功' };
    });
    const named = (items: unknown) =>
      (items as { readonly ym: string }[]).map((item) => ({ ...item, ym: item.ym.split('|')[0] }));
    return { ...reply, ok: named(reply.ok), x: named(reply.x) };
  },

  'user_ym/jiexi_kong': (world, form, { account }) => {
    if (!form.fs) return refused('请选择操作方式');
    return world.answerForEach(account, form, (domain) => {
      if (form.fs === '2' && !isHere(domain)) return ELSEWHERE;
      change(domain, '清空', '批量清空', []);
      return { ...done, msg: '清空成功' };
    });
  },
};

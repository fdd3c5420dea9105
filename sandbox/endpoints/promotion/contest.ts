/*
 * Reports the purchases and sales of a contest by month. `entriesOf` derives the entries from the
 * account's money movements, and `figuresOf` adds them up for one month. The month, as text such
 * as "2024-05", links the handlers: it is the id of a row in the monthly list and the `riqi`
 * filter of the detail list.
 */
import { between, filterRows, oneOf } from '../../conditions';
import { done, pageOf } from '../../reply';
import { type Account, formatDay, formatTime, lazyState } from '../../world';
import type { Endpoint } from '../index';

/** A purchase or sale that counts for the contest. `amount` is in yuan. */
interface Entry {
  readonly kind: '消费' | '销售';
  /**
   * Every third entry, starting with the first, has the account's own uid. The others get made-up
   * uids: the entry at index 4 gets 110004.
   */
  readonly uid: number;
  readonly domain: string;
  readonly amount: number;
  readonly at: number;
}

const monthOf = (at: number): string => formatDay(at).slice(0, 7);

/** The purchases and sales that count for the contest, newest first. */
const entriesOf = lazyState(({ uid, movements }: Account): Entry[] =>
  movements
    .filter(({ kind }) => kind === 4 || kind === 6 || kind === 5)
    .map(({ kind, domain, amount, at }, i) => ({
      kind: kind === 5 ? '销售' : '消费',
      uid: i % 3 === 0 ? uid : 110_000 + (i % 9),
      domain,
      amount: Math.abs(amount) / 100,
      at,
    })),
);

/**
 * Counts all entries of the month, whatever their `uid`. `tcqian` is 3% of the smaller sum: 1000
 * spent and 400 sold give 12.00. If either sum is 0, it is 0.00.
 */
function figuresOf(account: Account, month: string) {
  const own = entriesOf(account).filter(({ at }) => monthOf(at) === month);
  const sum = (wanted: Entry['kind']) =>
    own.filter(({ kind }) => kind === wanted).reduce((total, { amount }) => total + amount, 0);
  const [spent, sold] = [sum('消费'), sum('销售')];
  return {
    xfqian: spent.toFixed(2),
    xsqian: sold.toFixed(2),
    tcqian: (Math.min(spent, sold) * 0.03).toFixed(2),
  };
}

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/get_zzhdtj': (_, __, { account }) => {
    const riqi = monthOf(Date.now());
    return { ...done, data: { ...figuresOf(account, riqi), riqi, pingfen: '9.5', istc: '0', tcsm: '' } };
  },

  'user_main/get_zzhdtj_list': (_, form, { account }) => {
    // The set keeps each month once, in the order of the entries, so the newest month comes first.
    // Months without entries don't appear.
    const months = filterRows(new Set(entriesOf(account).map(({ at }) => monthOf(at))), form);
    if (form.order === 'asc') months.reverse();
    return pageOf(months, form, (riqi) => ({
      id: riqi,
      riqi,
      riqi_txt: riqi.replace('-', '年') + '月',
      ...figuresOf(account, riqi),
      pf: String((Number(riqi.slice(-2)) % 10) + 1),
    }));
  },

  'user_main/get_zztj_xq': (_, form, { account }) => {
    const found = filterRows(entriesOf(account), form, {
      lx: oneOf(({ kind }) => kind),
      riqi: ({ at }, month) => monthOf(at) === month,
      sjfw: between(({ at }) => at),
      // Compares whole lines, so "110" doesn't find the uid 110004.
      uid: ({ uid }, uids) => uids.split('\n').includes(String(uid)),
    });
    return pageOf(found, form, ({ kind, uid, domain, amount, at }) => ({
      uid,
      iszhu: uid === account.uid ? '1' : '0',
      ym: domain,
      fs: kind === '消费' ? '竞价' : '一口价',
      sclx: kind === '消费' ? 'delete' : '',
      qian: amount.toFixed(2),
      jlsj: formatTime(at),
    }));
  },
};

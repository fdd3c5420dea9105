import type { Source } from '#/base/record';

/** The lists of what has happened to the account's money, in the order of their tabs. */
export type RechargeHistoryType = 'detail' | 'freeze' | 'refund' | 'verify';

/** What the user has set to find something in them. */
export interface AccountHistoryFilterModel {
  readonly sou: string;
  readonly startTime: string;
  readonly endTime: string;
  /** The code of a kind of movement, and that of a group of them or of frozen money. */
  readonly project: string;
  readonly type: string;
}

/** The same as the server takes it for one of the lists. */
export function historyFilter(
  list: RechargeHistoryType,
  { sou, startTime, endTime, project, type }: AccountHistoryFilterModel,
): Source {
  if (list === 'freeze') return { lx: type, sou };
  const [start, end] = [startTime || endTime, endTime || startTime];
  const sj = start && `${start}_${end}`;
  return list === 'detail' ? { lx: project, zu: type, sou, sj } : { sj };
}

import { type Infer, list, record, text, texts } from '#/base/record';
import type { Pagination } from '#/state/page_loader';
import { call, indexedFields } from '../call';
import { pageOf, parseBatchAnswer } from '../replies';

// A reminder tells the user when a domain of another owner will soon be deleted and can be backordered.

/** A reminder for the domain `ym`. `bz` is the user's remark. */
export const Reminder = record({
  id: text,
  uid: text,
  ym: text,
  sj: text,
  scsj: text,
  bz: text,
  /** "1": the domain can be backordered now. */
  zt: text,
});
export type Reminder = Infer<typeof Reminder>;

export const canOrder = ({ zt }: Pick<Reminder, 'zt'>): boolean => zt === '1';
export const reminderState = (row: Pick<Reminder, 'zt'>): string => (canOrder(row) ? '可预订' : '不可预订');

/** A kind of reminder. `lx` is its code, and `mc` its name. */
export const ReminderKind = record({ lx: text, mc: text });
export type ReminderKind = Infer<typeof ReminderKind>;

/**
 * `ydtxpc_lx` contains the kinds of reminders that the user can switch off. `ydtxpc_sz` contains the codes of the kinds
 * that are switched off.
 */
export const RemindersExtra = record({ ydtxpc_lx: list(ReminderKind), ydtxpc_sz: texts });

export const getReminders = call('user_main/ydtx_list', {
  fields: (paging: Pagination, { zt, sou }: { readonly zt: string; readonly sou: string }) => ({
    ...paging,
    // "0" means all states.
    zt: zt || '0',
    sou,
  }),
  reply: pageOf(Reminder, RemindersExtra),
});

export const addReminders = call('user_main/ydtx_add', {
  idempotencyKey: 'repeatable',
  fields: (domains: readonly string[], remark: string) => ({ bz: remark, ...indexedFields('ym', domains) }),
  reply: parseBatchAnswer,
});

export const deleteReminders = call('user_main/ydtx_del', {
  idempotencyKey: 'repeatable',
  fields: (domains: readonly string[]) => indexedFields('ym', domains),
});

export const editReminder = call('user_main/ydtx_edit', {
  idempotencyKey: 'repeatable',
  fields: (ym: string, remark: string) => ({ bz: remark, ym }),
});

export const ignoreReminderKinds = call('user_main/set_ydtxpc', {
  idempotencyKey: 'repeatable',
  fields: (kinds: readonly string[]) => ({ pclx: kinds.join(',') }),
});

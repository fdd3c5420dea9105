import { list, type Of, oneOf, record, text } from '#/base/record';

/** The budgets `ys` of ordered domains for auctions that run without the user. */
export const MyOrderBudgetPageParams = record({
  mode: oneOf('set', 'cancel'),
  list: list(record({ id: text, ym: text, ys: text })),
});

/** A domain that the user puts onto the list of orders. */
export const DomainReserveResParamsData = record({
  domain: text,
  channel: text,
  channelId: text,
  channelName: text,
  remark: text,
  group: text,
  groupId: text,
  budget: text,
});
export type DomainReserveResParamsData = Of<typeof DomainReserveResParamsData>;
export const DomainReserveResParams = record({ list: list(DomainReserveResParamsData) });

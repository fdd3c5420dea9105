import { type Infer, record, text } from '#/base/record';

/** A domain that another account is to get; `id` when this is offered again. */
export const DomainPushParams = record({ ym: text, id: text });
export type DomainPushParams = Infer<typeof DomainPushParams>;

import { type Infer, record, text } from '#/base/record';

/**
 * `ym` contains the domains to push, separated by ",". `id` is an earlier push whose values fill the form. Both can be
 * empty.
 */
export const DomainPushParams = record({ ym: text, id: text });
export type DomainPushParams = Infer<typeof DomainPushParams>;

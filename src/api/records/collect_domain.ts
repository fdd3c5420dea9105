import { type Of, record, text } from '#/base/record';

/** A domain that the user has put by, at `scsj`. */
export const CollectDomainData = record({ scsj: text, sj: text, ym: text });
export type CollectDomainData = Of<typeof CollectDomainData>;

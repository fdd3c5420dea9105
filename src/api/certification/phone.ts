import { type Infer, int, record, text } from '#/base/record';

/** The certified phone `sj` of the account `user`; `rz` says how far its certification is. */
export const CertifiedPhone = record({ code: int, msg: text, rz: int, sj: text, user: text });
export type CertifiedPhone = Infer<typeof CertifiedPhone>;

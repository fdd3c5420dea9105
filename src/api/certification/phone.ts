import { type Infer, int, record, text } from '#/base/record';

/** The phone `sj` of the account `user`. `rz` is 1 if the phone is certified. */
export const CertifiedPhone = record({ code: int, msg: text, rz: int, sj: text, user: text });
export type CertifiedPhone = Infer<typeof CertifiedPhone>;

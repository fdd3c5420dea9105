import { int, type Of, record, text } from '#/base/record';

/** The certified phone `sj` of the account `user`; `rz` says how far its certification is. */
export const RespCertificationPhone = record({ code: int, msg: text, rz: int, sj: text, user: text });
export type RespCertificationPhone = Of<typeof RespCertificationPhone>;

import { flag, list, record, text } from '#/base/record';

/** The account to invite, and a remark about it. Both can be empty. */
export const SubAccountInviteParams = record({ uid: text, bz: text });
export const SubAccountDetailParams = record({ uid: text });
/** The domains, each with the id of the account that owns it. */
export const SubAccountDomainLookupResultParams = record({
  items: list(record({ domain: text, uid: text })),
});

export const NicknameSignatureUpdateParams = record({
  /** The current text: either the user's name or the user's signature. */
  content: text,
  uid: text,
  /** Whether `content` is the user's name. Otherwise it is the user's signature. */
  isNickname: flag,
});

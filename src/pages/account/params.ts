import { flag, list, record, text } from '#/base/record';

/** An account that is to join the user's. */
export const SubAccountInviteParams = record({ uid: text, bz: text });
export const SubAccountDetailParams = record({ uid: text });
/** Which of the accounts has which domain. */
export const SubAccountDomainLookupResultParams = record({
  items: list(record({ domain: text, uid: text })),
});

export const NicknameSignatureUpdateParams = record({
  /** What it is now. */
  content: text,
  uid: text,
  /** Else it is the signature. */
  isNickname: flag,
});

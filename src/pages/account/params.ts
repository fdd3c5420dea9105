import { flag, list, record, text } from '#/base/record';

/** An account that is to join the user's. */
export const SubAccountInvitePageParams = record({ uid: text, bz: text });
export const SubAccountDetailPageParams = record({ uid: text });
/** Which of the accounts has which domain. */
export const SubAccountDomainLookupResultPageParams = record({
  items: list(record({ domain: text, uid: text })),
});

export const NicknameSignatureUpdatePageParams = record({
  /** What it is now. */
  content: text,
  uid: text,
  /** Else it is the signature. */
  isNickname: flag,
});

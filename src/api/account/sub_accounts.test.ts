import { expect, test } from 'vitest';
import {
  canLock,
  canLookupDomain,
  canReInvite,
  canResendInvite,
  canTransfer,
  canUnlock,
  canViewDetail,
  SubAccount,
} from './sub_accounts';

const RULES = [canViewDetail, canLock, canUnlock, canTransfer, canLookupDomain, canReInvite, canResendInvite];

test.each<[string, object, string]>([
  [
    'the manager of the account group can look up which member owns a domain',
    { ziji: 1, iszhu: 1, zt: 1, qxok: 1 },
    'canLookupDomain',
  ],
  [
    'if the user is allowed to manage a member, they can view and lock the member, and transfer money to the member',
    { zt: 1, qxok: 1 },
    'canViewDetail canLock canTransfer',
  ],
  [
    'if the user is allowed to manage a locked member, they can view and unlock the member, and transfer money to the member',
    { zt: 99, qxok: 1 },
    'canViewDetail canUnlock canTransfer',
  ],
  [
    "if the user isn't allowed to manage a locked member, the only possible action is to transfer money to the member",
    { zt: 99 },
    'canTransfer',
  ],
  [
    'if an invited account has not joined the group yet, its invitation can be sent again',
    { zt: 0, qxok: 1 },
    'canResendInvite',
  ],
  [
    'if a user has declined the invitation to an account group, the user can be invited again',
    { zt: 2, qxok: 1 },
    'canReInvite',
  ],
])('the possible actions for a sub-account: %s (%j: %s)', (_, row, can) => {
  const member = SubAccount.parse({ ...row });
  const possible = RULES.filter((rule) => rule(member));
  expect(possible.map(({ name }) => name).join(' ')).toBe(can);
});

test('if a member has no name, the user name is shown or, without a user name, the user id', () => {
  expect(SubAccount.parse({ mc: '', username: 'u', uid: '7' }).name).toBe('u');
  expect(SubAccount.parse({ uid: '7' }).name).toBe('7');
});

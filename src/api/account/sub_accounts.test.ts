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
  ['the user, who manages the account group', { ziji: 1, iszhu: 1, zt: 1, qxok: 1 }, 'canLookupDomain'],
  ['a member whom the user may manage', { zt: 1, qxok: 1 }, 'canViewDetail canLock canTransfer'],
  ['a locked member whom the user may manage', { zt: 99, qxok: 1 }, 'canViewDetail canUnlock canTransfer'],
  ['a locked member whom the user may not manage', { zt: 99 }, 'canTransfer'],
  ['an invited account that is not a member yet', { zt: 0, qxok: 1 }, 'canResendInvite'],
  ['an account that can be invited again', { zt: 2, qxok: 1 }, 'canReInvite'],
])('for %s (%j), the user has only these actions: %s', (_, row, can) => {
  const member = SubAccount.parse({ ...row });
  const possible = RULES.filter((rule) => rule(member));
  expect(possible.map(({ name }) => name).join(' ')).toBe(can);
});

test('if a member has no name, the user name is shown; without a user name, the user id is shown', () => {
  expect(SubAccount.parse({ mc: '', username: 'u', uid: '7' }).name).toBe('u');
  expect(SubAccount.parse({ uid: '7' }).name).toBe('7');
});

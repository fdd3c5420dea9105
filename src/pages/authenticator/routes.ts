import { link, nothing, unwritten } from '#/navigation';
import type { AuthenticatorAccount } from '#/storage/authenticator/account';

// The authenticator. The account to be edited has a secret, so it never stands in an address.
export const authenticator = link('/app/mfa', () => import('./authenticator_page'), nothing);
export const authenticatorAdd = link(
  '/app/mfa/add',
  () => import('./authenticator_add_page'),
  unwritten<AuthenticatorAccount | undefined>(undefined),
);
export const authenticatorScanner = link(
  '/app/mfa/scan',
  () => import('./authenticator_scanner_page'),
  nothing,
);

import { hiddenParams, linkRoute, noParams } from '#/navigation';
import type { AuthenticatorAccount } from '#/storage/authenticator/account';

// The authenticator. The account to be edited has a secret, so it never stands in an address.
export const authenticator = linkRoute('/app/mfa', () => import('./authenticator_page'), noParams);
export const authenticatorAdd = linkRoute(
  '/app/mfa/add',
  () => import('./authenticator_add_page'),
  hiddenParams<AuthenticatorAccount | undefined>(undefined),
);
export const authenticatorScanner = linkRoute(
  '/app/mfa/scan',
  () => import('./authenticator_scanner_page'),
  noParams,
);

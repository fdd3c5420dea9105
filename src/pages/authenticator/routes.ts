import { hiddenParams, linkRoute, noParams } from '#/navigation';
import type { AuthenticatorAccount } from '#/storage/authenticator/account';

// The pages of the authenticator. The edited account is never part of a page's address, because it contains a secret.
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

import { hiddenParams, linkRoute, noParams } from '#/navigation';
import type { AuthenticatorAccount } from '#/storage/authenticator/account';

// The pages of the authenticator. An account contains a secret, so no address contains the account that is edited.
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

import { link, nothing, unwritten } from '#/navigation';
import type { Service } from '#/storage/authenticator/account';

// The authenticator. The account to be edited has a secret, so it never stands in an address.
export const appMFA = link('/app/mfa', () => import('./app_mfa_page'), nothing);
export const mfaAdd = link(
  '/app/mfa/add',
  () => import('./mfa_add_page'),
  unwritten<Service | undefined>(undefined),
);
export const mfaScanner = link('/app/mfa/scan', () => import('./mfa_scanner_page'), nothing);

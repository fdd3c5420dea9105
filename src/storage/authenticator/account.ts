// The accounts of the authenticator and what a page shows of them. Backup files number the kinds by their places here, rows
// of the store have their names.

export const AUTH_TYPES = ['TOTP', 'HOTP', 'STEAM'] as const;
export type AuthType = (typeof AUTH_TYPES)[number];

/** The hash below the code. */
export const ALGORITHMS = ['SHA1', 'SHA224', 'SHA256', 'SHA384', 'SHA512'] as const;
export type Algorithm = (typeof ALGORITHMS)[number];

/** How the account came here. */
export const SOURCES = ['Link', 'Manual'] as const;
export type Source = (typeof SOURCES)[number];

export const BACKUP_SYNC_STATUSES = ['SYNCED', 'NOT_SYNCED'] as const;
export type BackupSyncStatus = (typeof BACKUP_SYNC_STATUSES)[number];

/** An account at some site that asks for one-time codes. */
export interface AuthenticatorAccount {
  /** Its row in the store; none until it is there. */
  readonly id: number | null;
  /** What the site shares with this device, in Base32. */
  readonly secret: string;
  readonly name: string;
  readonly info: string | null;
  readonly authType: AuthType;
  /** The scanned text. */
  readonly link: string | null;
  readonly issuer: string | null;
  /** Seconds for which a code is good; 30 when nothing is said. */
  readonly period: number | null;
  /** Of a code; 6 when nothing is said. */
  readonly digits: number | null;
  readonly hotpCounter: number | null;
  /** SHA-1 when nothing is said. */
  readonly algorithm: Algorithm | null;
  readonly isDeleted: boolean;
  /** Milliseconds since 1970 by the device's own clock. */
  readonly updatedAt: number;
  readonly source: Source;
  readonly backupSyncStatus: BackupSyncStatus;
}

/** An account with its codes of one moment. */
export interface AuthenticatorCode extends Pick<
  AuthenticatorAccount,
  'id' | 'name' | 'secret' | 'updatedAt'
> {
  /** Empty when the secret gives none. */
  readonly current: string;
  readonly next: string;
  /** Seconds for which `current` is still good, and one more. */
  readonly timer: number;
  /** The same as a part of the whole period. */
  readonly progress: number;
}

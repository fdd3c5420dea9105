// The accounts of the authenticator, and the codes that a page shows for them.
//
// Each list below contains the possible values of a field. A backup file stores the position of the value in the list.
// The database stores the value itself. So neither the order of the lists nor their values may change.

export const AUTH_TYPES = ['TOTP', 'HOTP', 'STEAM'] as const;
export type AuthType = (typeof AUTH_TYPES)[number];

/** The hash function that creates the code. */
export const ALGORITHMS = ['SHA1', 'SHA224', 'SHA256', 'SHA384', 'SHA512'] as const;
export type Algorithm = (typeof ALGORITHMS)[number];

/** Whether the user scanned a link or typed the secret. */
export const SOURCES = ['Link', 'Manual'] as const;
export type Source = (typeof SOURCES)[number];

export const BACKUP_SYNC_STATUSES = ['SYNCED', 'NOT_SYNCED'] as const;
export type BackupSyncStatus = (typeof BACKUP_SYNC_STATUSES)[number];

/** An account at a website that asks for one-time codes. */
export interface AuthenticatorAccount {
  /** The id of the database row. Null until the account is stored. */
  readonly id: number | null;
  /** The key that the website and this device share, in Base32. */
  readonly secret: string;
  readonly name: string;
  readonly info: string | null;
  readonly authType: AuthType;
  /** The text of the scanned QR code. Null or empty for an account that the user typed. */
  readonly link: string | null;
  readonly issuer: string | null;
  /** How many seconds each code is valid. Null means 30. */
  readonly period: number | null;
  /** The number of digits of a code. Null means 6. */
  readonly digits: number | null;
  readonly hotpCounter: number | null;
  /** The hash function that creates the codes. Null means SHA-1. */
  readonly algorithm: Algorithm | null;
  readonly isDeleted: boolean;
  /** Milliseconds since 1970, by the device's own clock without the offset of `clock_sync.ts`. */
  readonly updatedAt: number;
  readonly source: Source;
  readonly backupSyncStatus: BackupSyncStatus;
}

/** An account with its current code and its next code. */
export interface AuthenticatorCode extends Pick<
  AuthenticatorAccount,
  'id' | 'name' | 'secret' | 'updatedAt'
> {
  /** The code that is valid now. Empty if the secret is invalid. */
  readonly current: string;
  readonly next: string;
  /**
   * How many more seconds `current` is valid. This is always the next greater whole number: 4.2 becomes 5, and 4
   * becomes 5 too.
   */
  readonly timer: number;
  /** The part of the period that is left, from 0 to 1. */
  readonly progress: number;
}

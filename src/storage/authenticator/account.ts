// The accounts of the authenticator, and the codes that a page shows for them. Backup files store the position of a
// value in the lists below. The database stores its name. So the order of these lists must not change.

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
  /** The scanned text. Null or empty for an account that the user typed. */
  readonly link: string | null;
  readonly issuer: string | null;
  /** How many seconds a code is valid. Null means 30. */
  readonly period: number | null;
  /** The number of digits of a code. Null means 6. */
  readonly digits: number | null;
  readonly hotpCounter: number | null;
  /** Null means SHA-1. */
  readonly algorithm: Algorithm | null;
  readonly isDeleted: boolean;
  /** Milliseconds since 1970, by the device's own clock without the offset of `clock_sync.ts`. */
  readonly updatedAt: number;
  readonly source: Source;
  readonly backupSyncStatus: BackupSyncStatus;
}

/** An account with its codes at one moment. */
export interface AuthenticatorCode extends Pick<
  AuthenticatorAccount,
  'id' | 'name' | 'secret' | 'updatedAt'
> {
  /** Empty if the secret is invalid. */
  readonly current: string;
  readonly next: string;
  /** How many seconds `current` is still valid, as a whole number. Always rounded up: 4.2 and 4 both become 5. */
  readonly timer: number;
  /** `timer` divided by the whole period. */
  readonly progress: number;
}

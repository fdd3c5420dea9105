import { utf8ToBytes } from '@noble/hashes/utils.js';
import { log } from '#/base/log';
import { HostError } from '#/platform/host';
import { ALGORITHMS, AUTH_TYPES, type AuthenticatorAccount, BACKUP_SYNC_STATUSES, SOURCES } from './account';
import { addAccount, getAuthenticatorAccounts, updateAccount } from './accounts';
import { isValidSecret } from './codes';
import { decodeUtf8, decryptBytes, encryptBytes } from './encryption';

// A backup file contains the accounts as JSON, including their secrets. It is encrypted with the user's password.

/** Returns the content of a backup file with all accounts. Undefined if there are no accounts. */
export async function makeBackup(password: string): Promise<Uint8Array | undefined> {
  const { services } = await getAuthenticatorAccounts();
  const entries = services.map((service) => ({
    ...service,
    authType: AUTH_TYPES.indexOf(service.authType),
    algorithm: service.algorithm && ALGORITHMS.indexOf(service.algorithm),
    source: SOURCES.indexOf(service.source),
    backupSyncStatus: BACKUP_SYNC_STATUSES.indexOf(service.backupSyncStatus),
  }));
  return entries.length > 0 ? encryptBytes(utf8ToBytes(JSON.stringify(entries)), password) : undefined;
}

/**
 * The names of the accounts that were restored from a backup file (`added`), or couldn't be restored (`refused`).
 * Accounts that were already on this device are left out.
 */
interface Merged {
  readonly added: readonly string[];
  /** Accounts with an invalid secret, and accounts that the database doesn't accept. */
  readonly refused: readonly string[];
}

/** Adds the accounts from a backup file. Returns undefined if the password is wrong or the file isn't a backup. */
export async function restoreBackup(file: Uint8Array, password: string): Promise<Merged | undefined> {
  let services: readonly AuthenticatorAccount[];
  try {
    services = (JSON.parse(decodeUtf8(decryptBytes(file, password))) as unknown[]).map(readService);
  } catch (error) {
    log(`解密恢复失败: ${(error as Error).name}`); // the error message may contain parts of the file
    return undefined;
  }
  return takeIn(services);
}

async function takeIn(services: readonly AuthenticatorAccount[]): Promise<Merged> {
  const here = await getAuthenticatorAccounts();
  const known = new Set(here.services.map(identity));
  const [added, refused]: [string[], string[]] = [[], []];
  for (const service of services) {
    if (known.has(identity(service))) continue;
    // The database may contain this account in a row that can't be decrypted any more. Such a row has the same id and
    // the same time. The account from the backup file then replaces it.
    const lost = here.unreadable.find(
      ({ id, updatedAt }) => id === service.id && updatedAt === service.updatedAt,
    );
    const taken = isValidSecret(service.secret) && (await isStored(service, lost?.id));
    (taken ? added : refused).push(service.name);
    if (taken) known.add(identity(service));
  }
  return { added, refused };
}

const identity = ({ name, secret }: AuthenticatorAccount): string => JSON.stringify([name, secret]);

async function isStored(service: AuthenticatorAccount, row: number | null = null): Promise<boolean> {
  try {
    await (row === null ? addAccount(service) : updateAccount(service, row));
    return true;
  } catch (error) {
    if (error instanceof HostError) return false;
    throw error;
  }
}

/** Throws if the entry isn't an account in the format of backup files. */
function readService(entry: unknown): AuthenticatorAccount {
  const own = entry as Readonly<Record<keyof AuthenticatorAccount, unknown>>;
  const isText = (value: unknown) => typeof value === 'string';
  const orNone = (is: (value: unknown) => boolean) => (value: unknown) => value == null || is(value);
  const member = <Name>(names: readonly Name[], at: unknown) => names.find((_, place) => place === at);

  const authType = member(AUTH_TYPES, own.authType);
  const algorithm = own.algorithm == null ? null : member(ALGORITHMS, own.algorithm);
  const source = member(SOURCES, own.source);
  const backupSyncStatus = member(BACKUP_SYNC_STATUSES, own.backupSyncStatus);
  const fits =
    [own.secret, own.name].every(isText) &&
    [own.info, own.link, own.issuer].every(orNone(isText)) &&
    [own.id, own.period, own.digits, own.hotpCounter].every(orNone(Number.isInteger)) &&
    Number.isInteger(own.updatedAt) &&
    typeof own.isDeleted === 'boolean';
  if (!fits || !authType || algorithm === undefined || !source || !backupSyncStatus)
    throw new TypeError('Not an account');
  return { ...(own as unknown as AuthenticatorAccount), authType, algorithm, source, backupSyncStatus };
}

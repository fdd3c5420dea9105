import { host, type SqlRow, type SqlStatement } from '#/platform/host';
import { sql } from '../database';
import { ALGORITHMS, AUTH_TYPES, type AuthenticatorAccount, BACKUP_SYNC_STATUSES, SOURCES } from './account';
import { decrypt, decryptionKeys, encrypt, encryptionKey } from './encryption';

// The authenticator's accounts have a database file of their own. Names, secrets and other texts of an account are
// encrypted.

const FILE = 'korvan_mfa_otp_service.db';

const names = (all: readonly string[]) => all.map((name) => `'${name}'`).join(',');
const SCHEMA = [
  `create table if not exists services (
    id integer primary key autoincrement,
    secret text not null,
    name text not null,
    info text,
    auth_type text not null default 'TOTP' check(auth_type in (${names(AUTH_TYPES)})),
    link text,
    issuer text,
    period integer default 30 check(period >= 15 and period <= 120),
    digits integer default 6 check(digits in (6,7,8)),
    hotp_counter integer,
    algorithm text default 'SHA1' check(algorithm in (${names(ALGORITHMS)})),
    is_deleted integer not null default 0 check(is_deleted in (0,1)),
    updated_at integer not null,
    source text not null check(source in (${names(SOURCES)})),
    backup_sync_status text not null default 'NOT_SYNCED' check(backup_sync_status in (${names(BACKUP_SYNC_STATUSES)}))
  )`,
  'create index if not exists idx_services_secret on services (secret)',
  'create index if not exists idx_services_name on services (name)',
  'create index if not exists idx_services_updated on services (updated_at)',
  'pragma user_version = 1',
].map((text) => ({ sql: text }));

/** Runs a statement that changes data. Creates the table first if it doesn't exist. */
async function change(statement: SqlStatement): Promise<void> {
  await host.sql({ file: FILE, statements: [...SCHEMA, statement] });
}

/**
 * Returns the rows that aren't marked as deleted. Doesn't create the table if it is missing, because the codes must
 * also work when the device's storage is full.
 */
async function storedRows(): Promise<readonly SqlRow[]> {
  if (!(await host.hasDatabase({ file: FILE }))) return [];
  const rowsOf = async (statement: SqlStatement) =>
    (await host.sql({ file: FILE, statements: [statement] }))[0]!;
  const tables = await rowsOf(sql`select name from sqlite_master where name = 'services'`);
  return tables.length > 0 ? rowsOf(sql`select * from services where is_deleted = 0`) : [];
}

interface StoredServices {
  readonly services: readonly AuthenticatorAccount[];
  /**
   * Rows that can't be decrypted with the keys of this device. They stay in the database, because a backup file can
   * restore them.
   */
  readonly unreadable: readonly Pick<AuthenticatorAccount, 'id' | 'updatedAt'>[];
}

/**
 * Returns all accounts that aren't marked as deleted. Rejects if the database or the keys can't be read, so that an
 * error doesn't look like an empty list.
 */
export async function getAuthenticatorAccounts(): Promise<StoredServices> {
  const keys = await decryptionKeys();
  const services: AuthenticatorAccount[] = [];
  const unreadable: StoredServices['unreadable'][number][] = [];
  for (const row of await storedRows()) {
    const service = fromMap(row, keys);
    if (service) services.push(service);
    else unreadable.push({ id: row.id as number, updatedAt: row.updated_at as number });
  }
  return { services, unreadable };
}

export async function accountWithSecret(secret: string): Promise<AuthenticatorAccount | undefined> {
  const { services } = await getAuthenticatorAccounts();
  return services.find((service) => service.secret === secret);
}

/** Adds an account. Replaces the account with the same name and secret if there is one. */
export async function upsertAccount(service: AuthenticatorAccount): Promise<void> {
  const { services } = await getAuthenticatorAccounts();
  const same = services.find(({ name, secret }) => name === service.name && secret === service.secret);
  await (same ? updateAccount(service, same.id!) : addAccount(service));
}

export async function addAccount(service: AuthenticatorAccount): Promise<void> {
  const columns = Object.entries(toMap(service, await encryptionKey()));
  await change({
    sql: `insert into services (${columns.map(([name]) => name).join()}) values (${columns.map(() => '?').join()})`,
    values: columns.map(([, value]) => value),
  });
}

export async function updateAccount(service: AuthenticatorAccount, id: number): Promise<void> {
  const columns = Object.entries(toMap(service, await encryptionKey()));
  await change({
    sql: `update services set ${columns.map(([name]) => `${name} = ?`).join()} where id = ?`,
    values: [...columns.map(([, value]) => value), id],
  });
}

export async function updateAccountById(id: number, name: string, secret: string): Promise<void> {
  const key = await encryptionKey();
  await change(
    sql`update services set updated_at = ${Date.now()}, name = ${encrypt(name, key)}, secret = ${encrypt(secret, key)} where id = ${id}`,
  );
}

export async function deleteAccount(id: number): Promise<void> {
  await change(sql`delete from services where id = ${id}`);
}

const toMap = (service: AuthenticatorAccount, key: string) => ({
  secret: encrypt(service.secret, key),
  name: encrypt(service.name, key),
  info: encrypt(service.info ?? '', key),
  auth_type: service.authType,
  link: encrypt(service.link ?? '', key),
  issuer: encrypt(service.issuer ?? '', key),
  period: service.period,
  digits: service.digits,
  hotp_counter: service.hotpCounter,
  algorithm: service.algorithm,
  is_deleted: service.isDeleted ? 1 : 0,
  updated_at: service.updatedAt,
  source: service.source,
  backup_sync_status: service.backupSyncStatus,
});

/** Returns the account in a row of the database. Undefined if none of the keys can decrypt the row. */
function fromMap(row: SqlRow, keys: readonly string[]): AuthenticatorAccount | undefined {
  const open = (cell: unknown) => decrypt(cell as string, keys);
  const openIfAny = (cell: unknown) => (cell === null ? null : open(cell));
  try {
    return {
      id: row.id as number,
      secret: open(row.secret),
      name: open(row.name),
      info: openIfAny(row.info),
      authType: row.auth_type as AuthenticatorAccount['authType'],
      link: openIfAny(row.link),
      issuer: openIfAny(row.issuer),
      period: row.period as number | null,
      digits: row.digits as number | null,
      hotpCounter: row.hotp_counter as number | null,
      algorithm: row.algorithm as AuthenticatorAccount['algorithm'],
      isDeleted: row.is_deleted === 1,
      updatedAt: row.updated_at as number,
      source: row.source as AuthenticatorAccount['source'],
      backupSyncStatus: row.backup_sync_status as AuthenticatorAccount['backupSyncStatus'],
    };
  } catch {
    return undefined;
  }
}

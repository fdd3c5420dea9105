import type { Form, Reply } from '../reply';
import type { Account, World } from '../world';

/** The server's data about one device. A cookie identifies the device. Setting `account` signs the user in. */
export interface Visit {
  account?: Account;
}

/** A visit with a signed-in user. */
export interface Session extends Visit {
  account: Account;
}

/** The JSON that an endpoint returns. A few endpoints return a plain list. */
export type Answer = Reply | readonly object[];

export type Endpoint = (world: World, form: Form, session: Session) => Answer;
export type OpenEndpoint = (world: World, form: Form, visit: Visit) => Answer;

/** The exports that a file in this folder can have. All files are loaded automatically. */
interface Area {
  /** Endpoints that need a signed-in user, by path. */
  readonly endpoints?: Readonly<Record<string, Endpoint>>;
  /** Endpoints that also work without signing in, by path. */
  readonly openEndpoints?: Readonly<Record<string, OpenEndpoint>>;
  /** Option tables for the replies of 'user_ym/v_data'. The key is the request field that selects the table. */
  readonly tables?: Readonly<Record<string, OptionTable>>;
}
export type OptionTable = (account: Account, form: Form) => object;

const areas = import.meta.glob<Area>(['./**/*.ts', '!./index.ts'], { eager: true });

/**
 * Collects the exports of one kind from all files. Throws if two files use the same name, because one export would
 * replace the other.
 */
function gathered<Row>(kind: keyof Area): Readonly<Record<string, Row>> {
  const all: Record<string, Row> = {};
  for (const [file, area] of Object.entries(areas))
    for (const [name, row] of Object.entries(area[kind] ?? {})) {
      if (name in all) throw new Error(`sandbox: "${name}" is defined twice, the second time in ${file}`);
      all[name] = row as Row;
    }
  return all;
}

export const endpoints = gathered<Endpoint>('endpoints');
export const openEndpoints = gathered<OpenEndpoint>('openEndpoints');
export const optionTables = gathered<OptionTable>('tables');
for (const path of Object.keys(openEndpoints))
  if (path in endpoints) throw new Error(`sandbox: "${path}" is in both endpoints and openEndpoints`);

import type { Form, Reply } from '../reply';
import type { Account, World } from '../world';

/** One visitor's stay, from cookie to cookie. Setting the account signs in, taking it away signs out. */
export interface Visit {
  account?: Account;
}

/** A visit of somebody who is signed in. */
export interface Session extends Visit {
  account: Account;
}

/** The envelope; few endpoints answer with a bare list. */
export type Answer = Reply | readonly object[];

export type Endpoint = (world: World, form: Form, session: Session) => Answer;
export type OpenEndpoint = (world: World, form: Form, visit: Visit) => Answer;

/** What a file beside this one adds: it is found by itself. */
interface Area {
  /** One row an endpoint, by its path. */
  readonly endpoints?: Readonly<Record<string, Endpoint>>;
  /** Those that answer strangers too. */
  readonly openEndpoints?: Readonly<Record<string, OpenEndpoint>>;
  /** Option tables of "user_ym/v_data", by the field that asks for them. */
  readonly tables?: Readonly<Record<string, OptionTable>>;
}
export type OptionTable = (account: Account, form: Form) => object;

const areas = import.meta.glob<Area>(['./**/*.ts', '!./index.ts'], { eager: true });

/** All rows of one kind. A path that stands twice would hide one of them. */
function gathered<Row>(kind: keyof Area): Readonly<Record<string, Row>> {
  const all: Record<string, Row> = {};
  for (const [file, area] of Object.entries(areas))
    for (const [name, row] of Object.entries(area[kind] ?? {})) {
      if (name in all) throw new Error(`sandbox: "${name}" stands twice, the second time in ${file}`);
      all[name] = row as Row;
    }
  return all;
}

export const endpoints = gathered<Endpoint>('endpoints');
export const openEndpoints = gathered<OpenEndpoint>('openEndpoints');
export const optionTables = gathered<OptionTable>('tables');
for (const path of Object.keys(openEndpoints))
  if (path in endpoints) throw new Error(`sandbox: "${path}" answers strangers and doesn't`);

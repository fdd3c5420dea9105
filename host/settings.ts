import { readFileSync } from 'node:fs';
import { parseEnv } from 'node:util';
import { checkSettings } from '../src/base/settings';

export type Settings = Readonly<Record<string, string>>;

const BRANDS = ['korvan', 'sorvi'];
/** Stands for the address of the stand-in registrar. */
const SANDBOX = 'sandbox';

/** The settings of a brand's deployment, as `brands/` has them. */
export function readSettings(brand: string): Settings {
  if (!BRANDS.includes(brand)) throw new Error(`BRAND is "${brand}", not one of: ${BRANDS.join(', ')}`);
  const read = (file: string) => parseEnv(readFileSync(`brands/${brand}/${file}`, 'utf8')) as Settings;
  const settings = { ...read('.env.prod'), ...read('deployment.env') };
  checkSettings(settings);
  return settings;
}

export const needsSandbox = (settings: Settings): boolean => Object.values(settings).includes(SANDBOX);

export function toSandbox(settings: Settings, url: string): Settings {
  const address = (name: string) => (name === 'SOCKET_URL' ? url.replace('http', 'ws') : url);
  return Object.fromEntries(
    Object.entries(settings).map(([name, value]) => [name, value === SANDBOX ? address(name) : value]),
  );
}

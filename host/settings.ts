import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseEnv } from 'node:util';
import { checkSettings } from '../src/base/settings';
import { readIfExists } from './documents';

export type Settings = Readonly<Record<string, string>>;

const BRANDS = ['korvan', 'sorvi'];
/** A setting with this value gets the address of the sandbox server. */
const SANDBOX = 'sandbox';

/** The settings of a brand from the repository. All server addresses are replaced, so that the app uses the sandbox. */
export const readSettings = (brand: string, folder = 'brands'): Settings =>
  Object.fromEntries(
    Object.entries(read(brand, folder)).map(([name, value]) => [
      name,
      /^(?:https?|wss?):/i.test(value) ? SANDBOX : value,
    ]),
  );

/**
 * The settings of a brand for real users. Values from `own.env`, which git ignores, override the values from the
 * repository.
 */
export function readDeployment(brand: string, folder = 'brands'): Settings {
  const own = readIfExists(join(folder, brand, 'own.env'));
  const text = new TextDecoder().decode(own); // removes the byte order mark that some editors write
  const settings = { ...read(brand, folder), ...parseEnv(text) } as Settings;
  checkSettings(settings);
  return settings;
}

function read(brand: string, folder: string): Settings {
  if (!BRANDS.includes(brand)) throw new Error(`BRAND is "${brand}", not one of: ${BRANDS.join(', ')}`);
  const [servers, shared] = ['.env.prod', 'deployment.env'].map((file) =>
    parseEnv(readFileSync(join(folder, brand, file), 'utf8')),
  );
  return { ...servers, ...shared } as Settings;
}

export const needsSandbox = (settings: Settings): boolean => Object.values(settings).includes(SANDBOX);

export function withSandboxServers(settings: Settings, url: string): Settings {
  const own: Settings = { SOCKET_URL: url.replace('http', 'ws'), CAPTCHA_PAGE: `${url}captcha.html` };
  return Object.fromEntries(
    Object.entries(settings).map(([name, value]) => [name, value === SANDBOX ? (own[name] ?? url) : value]),
  );
}

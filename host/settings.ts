import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseEnv } from 'node:util';
import { checkSettings } from '../src/base/settings';
import { readIfExists } from './documents';

export type Settings = Readonly<Record<string, string>>;

const BRANDS = ['korvan', 'sorvi'];
/** A setting with this value gets the address of the sandbox server. */
const SANDBOX = 'sandbox';

/** The keys that the app shares with the registrar, with their formats. */
const KEYS: Readonly<Record<string, RegExp>> = {
  APP_SIGN_KEY: /^[\da-f]{64}$/i,
  VERIFY_SALT: /^.{12}$/,
  SOCKET_SECRET: /^[\da-f]{32}$/i,
  SOCKET_AES_KEY: /^.{16}$/,
  // A public key in the SPKI format, with or without the first and last line of a PEM file.
  SERVER_RSA_KEY:
    /^(?:-----BEGIN PUBLIC KEY-----)?\s*MI[\w+/\s]{200,}={0,2}\s*(?:-----END PUBLIC KEY-----)?\s*$/,
  REQUEST_SECRET: /^[\da-f]{32}$/i,
  PASSWORD_PREFIX: /^.{6}$/,
  PASSWORD_SUFFIX: /^.{5}$/,
  BIOMETRIC_PREFIX: /^..$/,
  BIOMETRIC_SUFFIX: /^..$/,
  RECHARGE_SALT: /^.{6}$/,
  FALLBACK_DEVICE_NAME: /^.{29}$/,
  MFA_FALLBACK_KEY: /^.{16}$/,
};
/** The formats of all other settings. The first line that matches the name of a setting applies. */
const FORMATS: readonly (readonly [names: RegExp, format: RegExp])[] = [
  [/^SOCKET_URL$/, /^wss:\/\/[^/\s]+/],
  // The app adds a path to these addresses.
  [/^(?:API|API_RECHARGE|PUBLIC_API|MESSAGE|CHAT|IMAGE|HISTORY|SAFETY_CHECK)_URL$/, /^https:\/\/[^?#\s]+\/$/],
  [/_URL$|^CAPTCHA_PAGE$/, /^https:\/\/[^/\s]+/],
  // The host of a link to an app can be a single word.
  [/_(?:DOMAIN|HOST)$/, /^[\w-]+(?:\.[\w-]+)*$/],
  [/^APP_FLAVOR$/, /^(?:KoRvan|SoRvi)$/],
  [/^APP_SCHEME/, /^[a-z][a-z\d+.-]*$/i],
  // With only 6 hex digits, the colour would be transparent.
  [/^PRIMARY_COLOR$/, /^(?:0x[\da-f]{8}|\d+)?$/i],
  // Phones refuse to install a package with any other id.
  [/^ANDROID_ID$/, /^[a-z]\w*(?:\.[a-z]\w*)+$/i],
];
/** The settings whose values in the repository are also meant for real users. All other values are test values. */
const FOR_USERS = /^(?:ANDROID_ID|ANDROID_NAME|APP_FLAVOR|APP_SCHEME|APP_SCHEME_ALIPAY|PRIMARY_COLOR)$/;

/** Whether the value of a setting has the right format. */
function isValid(name: string, value: string): boolean {
  const format = KEYS[name] ?? FORMATS.find(([names]) => names.test(name))?.[1];
  return !format || value === SANDBOX || format.test(value);
}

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
  const file = readIfExists(join(folder, brand, 'own.env'));
  // Windows PowerShell writes UTF-16. The decoder removes the byte order mark, which some editors write into UTF-8, too.
  const text = new TextDecoder(file?.[0] === 0xff ? 'utf-16le' : 'utf-8').decode(file);
  const own = parseSettings(text, `brands/${brand}/own.env`);
  const known = read(brand, folder);
  const unknown = Object.keys(own).filter((name) => !(name in known));
  if (unknown.length > 0)
    throw new Error(`brands/${brand}/own.env contains unknown settings: ${unknown.join(', ')}`);
  const settings = { ...known, ...own };
  checkSettings(settings);
  // The message doesn't contain the values, because some are secret.
  const wrong = Object.keys(settings)
    .filter((name) => !isValid(name, settings[name]!))
    .sort();
  if (wrong.length > 0)
    throw new Error(
      `Settings with a wrong format: ${wrong.join(', ')}. The comments in brands/${brand}/ explain the formats.`,
    );
  return settings;
}

/**
 * Returns the names of the settings that still have a test value from the repository, although the app uses the API of a
 * real registrar.
 */
export function forgottenSettings(brand: string, folder = 'brands'): readonly string[] {
  const [test, settings] = [read(brand, folder), readDeployment(brand, folder)];
  if (settings.API_URL === SANDBOX) return [];
  return Object.keys(settings).filter(
    (name) => settings[name] && settings[name] === test[name] && !FOR_USERS.test(name),
  );
}

function read(brand: string, folder: string): Settings {
  if (!BRANDS.includes(brand)) throw new Error(`BRAND is "${brand}", not one of: ${BRANDS.join(', ')}`);
  const [servers, shared] = ['.env.prod', 'deployment.env'].map((file) =>
    parseSettings(readFileSync(join(folder, brand, file), 'utf8'), `brands/${brand}/${file}`),
  );
  return { ...servers, ...shared };
}

/** An empty line, a comment or a setting. A value in quotes can have several lines. */
const ENTRY = /^ *(?:#.*|(?:export )?[\w.-]+ *= *(?:(["'`])(?:(?!\1)[^])*\1 *(?:#.*)?|.*))?$/gm;

/**
 * Throws if the text contains other lines than entries. `parseEnv` would skip these lines, or take them for a part of
 * the next setting's name. The message doesn't contain the lines, because some values are secret.
 */
function parseSettings(text: string, file: string): Settings {
  const settings = {};
  const unread = text
    .replaceAll('\r', '')
    .replaceAll('\t', ' ')
    .replace(ENTRY, (entry) => {
      // Without the line break, Node 20 would skip a value that only begins with a quote.
      Object.assign(settings, parseEnv(`${entry.trim()}\n`));
      return entry.replace(/[^\n]/g, '');
    });
  const wrong = unread.split('\n').flatMap((line, i) => (line ? i + 1 : []));
  if (wrong.length > 0)
    throw new Error(
      `These lines of ${file} can't be read: ${wrong.join(', ')}. ` +
        'A setting has the form NAME=value. A value with several lines needs quotes.',
    );
  return settings;
}

export const needsSandbox = (settings: Settings): boolean => Object.values(settings).includes(SANDBOX);

export function withSandboxServers(settings: Settings, url: string): Settings {
  const own: Settings = { SOCKET_URL: url.replace('http', 'ws'), CAPTCHA_PAGE: `${url}captcha.html` };
  return Object.fromEntries(
    Object.entries(settings).map(([name, value]) => [name, value === SANDBOX ? (own[name] ?? url) : value]),
  );
}

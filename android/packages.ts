import { execFileSync } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';
import { needsSandbox, readSettings, type Settings, toSandbox } from '../host/settings';
import { config, version } from '../package.json';
import { drawable, groundOf } from './artwork';

const BRANDS = ['korvan', 'sorvi'];
const JSON_JAR = '/usr/share/java/com.android.json.jar';
const FRAMEWORK = '/usr/share/android-framework-res/framework-res.apk';
const OLDEST_ANDROID = '26';
const TARGET_ANDROID = '35';
/** Where a phone finds the sandbox of the computer that it is plugged into. */
const SANDBOX_URL = 'http://127.0.0.1:5174/';

export interface Signer {
  readonly keystore: string;
  readonly password: string;
}

/** One signed package for each brand. */
export async function buildAll({ SANDBOX_URL: sandbox = SANDBOX_URL, ...env } = process.env): Promise<void> {
  const work = mkdtempSync(join(tmpdir(), 'android-'));
  try {
    const parts = { app: join(work, 'app'), dex: makeDex(work) };
    await build({ logLevel: 'error', build: { outDir: parts.app } });
    const signer = signerOf(env, work);
    mkdirSync('dist', { recursive: true });
    for (const brand of BRANDS) {
      const settings = readSettings(brand);
      const file = `dist/${brand}.apk`;
      makePackage({ ...parts, brand, settings: toSandbox(settings, sandbox), signer, file });
      console.log(needsSandbox(settings) ? `${file}, for the sandbox at ${sandbox}` : file);
    }
  } finally {
    rmSync(work, { recursive: true });
  }
}

function signerOf(
  { ANDROID_KEYSTORE, ANDROID_KEYSTORE_PASSWORD = '' }: NodeJS.ProcessEnv,
  work: string,
): Signer {
  if (ANDROID_KEYSTORE) return { keystore: ANDROID_KEYSTORE, password: ANDROID_KEYSTORE_PASSWORD };
  console.log('ANDROID_KEYSTORE is not set: a throw-away key signs, and no later package can update these.');
  return throwAwaySigner(work);
}

export function throwAwaySigner(work: string): Signer {
  const signer = { keystore: join(work, 'keystore'), password: randomUUID() };
  const key = ['-keyalg', 'EC', '-groupname', 'secp256r1', '-validity', '10000', '-dname', 'CN=throw-away'];
  const store = ['-keystore', signer.keystore, '-storetype', 'PKCS12', '-storepass:env', 'PASSWORD'];
  run('keytool', ['-genkeypair', '-alias', 'key', ...key, ...store], { PASSWORD: signer.password });
  return signer;
}

/** The Java side, which is the same for all brands, in the form that phones run. */
export function makeDex(work: string): string {
  const [classes, jar, dex] = ['classes', 'app.jar', 'classes.dex'].map((name) => join(work, name)) as [
    string,
    string,
    string,
  ];
  const sources = readdirSync('android/src', { recursive: true, encoding: 'utf8' });
  const java = sources.filter((name) => name.endsWith('.java')).map((name) => join('android/src', name));
  const added = existsSync('android/libs')
    ? readdirSync('android/libs').map((name) => `android/libs/${name}`)
    : [];
  const known = ['android/sdk/android.jar', JSON_JAR];
  run('javac', [
    '--release',
    '8',
    '-Xlint:-options',
    '-nowarn',
    '-cp',
    [...known, ...added].join(':'),
    '-d',
    classes,
    ...java,
  ]);
  const rules = ['-injars', [classes, ...added].join(':'), '-outjars', jar, '-libraryjars', known.join(':')];
  run('proguard', ['@android/rules.pro', ...rules]);
  run('java', [
    '-jar',
    'android/sdk/dx.jar',
    '--dex',
    `--min-sdk-version=${OLDEST_ANDROID}`,
    `--output=${dex}`,
    jar,
  ]);
  return dex;
}

export interface Package {
  readonly brand: string;
  readonly settings: Settings;
  /** The folder with the built web app. */
  readonly app: string;
  readonly dex: string;
  readonly signer: Signer;
  readonly file: string;
}

export function makePackage({ brand, settings, app, dex, signer, file }: Package): void {
  const work = mkdtempSync(join(tmpdir(), 'package-'));
  const place = (name: string) => join(work, name);

  cpSync(app, place('assets/www'), { recursive: true });
  writeFileSync(place('assets/settings.json'), JSON.stringify(settings));
  writeFileSync(place('manifest.xml'), manifestOf(settings));
  drawBrand(brand, place('res'));
  run('aapt2', ['compile', '--dir', 'android/res', '-o', place('common.zip')]);
  run('aapt2', ['compile', '--dir', place('res'), '-o', place('brand.zip')]);
  run('aapt2', [
    ...['link', '--warn-manifest-validation', '-I', FRAMEWORK, '--manifest', place('manifest.xml')],
    ...['--rename-manifest-package', settings.ANDROID_ID!],
    ...['--min-sdk-version', OLDEST_ANDROID, '--target-sdk-version', TARGET_ANDROID],
    ...['--version-code', config.buildNumber, '--version-name', version],
    ...['-A', place('assets'), '-o', place('open.apk'), place('common.zip'), place('brand.zip')],
  ]);
  run('zip', ['-qj', place('open.apk'), dex]);
  run('zipalign', ['-f', '-p', '4', place('open.apk'), file]);
  const key = ['--ks', signer.keystore, '--ks-pass', 'env:PASSWORD', '--v4-signing-enabled', 'false'];
  run('apksigner', ['sign', ...key, file], { PASSWORD: signer.password });
  rmSync(work, { recursive: true });
}

function manifestOf(settings: Settings): string {
  return readFileSync('android/AndroidManifest.xml', 'utf8').replace(/\{(\w+)\}/g, (_, name: string) => {
    const value = settings[name];
    if (!value) throw new Error(`The package needs a value for ${name}.`);
    return value.replace(/[&<"]/g, (char) => `&#${char.charCodeAt(0)};`);
  });
}

/** Icons of the brand's logo: as it is, without its ground for the launcher, and closer for notifications. */
function drawBrand(brand: string, res: string): void {
  const logo = readFileSync(`assets/pictures/logo_${brand}_corner.svg`, 'utf8');
  const { colour, mark } = groundOf(logo);
  const files = {
    'drawable/logo.xml': drawable(logo, { size: 84, from: 0, width: 48 }),
    'drawable/mark.xml': drawable(mark, { size: 108, from: -12, width: 72 }),
    'drawable/notice.xml': drawable(mark, { size: 24, from: 11, width: 27 }),
    'values/brand.xml': `<resources><color name="brand">${colour}</color></resources>`,
  };
  for (const folder of ['drawable', 'values']) mkdirSync(join(res, folder), { recursive: true });
  for (const [name, content] of Object.entries(files)) writeFileSync(join(res, name), content);
}

/** What a tool says is of interest only when it fails. */
function run(tool: string, args: readonly string[], env: Readonly<Record<string, string>> = {}): void {
  try {
    execFileSync(tool, args, { env: { ...process.env, ...env }, stdio: 'pipe', encoding: 'utf8' });
  } catch (error) {
    const { stdout = '', stderr = '', message } = error as Error & { stdout?: string; stderr?: string };
    throw new Error([message, stdout, stderr].join('\n'));
  }
}

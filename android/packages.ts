import { execFile } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import {
  appendFileSync,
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
import { basename, dirname, join } from 'node:path';
import { promisify } from 'node:util';
import { buildApp } from '../host/build';
import {
  forgottenSettings,
  needsSandbox,
  readDeployment,
  type Settings,
  withSandboxServers,
} from '../host/settings';
import { config, version } from '../package.json';
import { drawable, groundOf } from './artwork';

const BRANDS = ['korvan', 'sorvi'];
const JSON_JAR = '/usr/share/java/com.android.json.jar';
const FRAMEWORK = '/usr/share/android-framework-res/framework-res.apk';
/** The file with the paths of the libraries in the app. `need_tools.sh` creates it. */
const LIBRARIES = 'node_modules/.app_libraries';
/** The address of the sandbox for a phone that is connected to this computer with a cable. */
const SANDBOX_URL = 'http://127.0.0.1:5174/';

interface Signer {
  readonly keystore: string;
  readonly password: string;
  /** Only needed if the keystore contains several keys. */
  readonly alias?: string;
  /** By default, the same as `password`. */
  readonly keyPassword?: string;
}

/** The files that the packages of all brands share. */
interface Parts {
  /** The folder with the built web app. */
  readonly app: string;
  /** The Java code and its libraries, before they are converted to `dex`. */
  readonly jar: string;
  readonly dex: string;
  /** An APK that declares the manifest attributes that Debian's Android framework doesn't know yet. */
  readonly newer: string;
  readonly throwAway: Signer;
}

/** Builds one signed package for each brand in `dist/`. If the build of one package fails, no package is written. */
export async function buildAll(): Promise<void> {
  const sandbox = (process.env.SANDBOX_URL ?? SANDBOX_URL).replace(/\/*$/, '/');
  if (!/^https?:\/\/[^/]/.test(sandbox))
    throw new Error('SANDBOX_URL must begin with "http://" or "https://"');
  const work = mkdtempSync(join(tmpdir(), 'android-'));
  const made = (brand: string) => join(work, `${brand}.apk`);
  try {
    const parts = await makeParts(work);
    for (const brand of BRANDS)
      await makePackage(
        made(brand),
        brand,
        withSandboxServers(readDeployment(brand), sandbox),
        parts,
        signerOf(brand),
      );
    for (const brand of BRANDS) {
      const file = `dist/${brand}.apk`;
      cpSync(made(brand), file);
      const forgotten = forgottenSettings(brand);
      const isForSandbox = forgotten.length === 0 && needsSandbox(readDeployment(brand));
      console.log(isForSandbox ? `${file}, for a sandbox at ${sandbox}` : file);
      if (forgotten.length > 0)
        console.log(`  These settings still belong to the sandbox: ${forgotten.join(', ')}`);
      if (!signerOf(brand))
        console.log('  Without ANDROID_KEYSTORE a throw-away key has signed it, and nothing can update it.');
    }
  } finally {
    rmSync(work, { recursive: true });
  }
}

/**
 * The signing key from the environment variables. A variable for one brand, such as `ANDROID_KEYSTORE_SORVI`, overrides
 * the common one. Undefined if no keystore is given.
 */
function signerOf(brand: string): Signer | undefined {
  const given = (name: string) => process.env[`${name}_${brand.toUpperCase()}`] ?? process.env[name];
  const keystore = given('ANDROID_KEYSTORE');
  return keystore
    ? {
        keystore,
        password: given('ANDROID_KEYSTORE_PASSWORD') ?? '',
        alias: given('ANDROID_KEY_ALIAS'),
        keyPassword: given('ANDROID_KEY_PASSWORD'),
      }
    : undefined;
}

export async function makeParts(work: string): Promise<Parts> {
  const app = join(work, 'app');
  const [code, newer, throwAway] = await Promise.all([
    compileCode(work),
    makeNewer(work),
    throwAwaySigner(work),
    buildApp({ logLevel: 'error', build: { outDir: app } }),
  ]);
  // The build has written the licences of the npm packages into this file. The package `zxing-wasm` contains a program
  // with a licence of its own.
  appendFileSync(
    join(app, 'licenses.md'),
    `\n## OkHttp, Okio, Kotlin and ZXing-C++ (Apache-2.0)\n${readFileSync('android/sdk/LICENSE', 'utf8')}`,
  );
  return { app, ...code, newer, throwAway };
}

async function makeNewer(work: string): Promise<string> {
  const [source, compiled, newer] = ['android/sdk/newer', join(work, 'newer.zip'), join(work, 'newer.apk')];
  await run('aapt2', ['compile', '--dir', `${source}/res`, '-o', compiled]);
  const options = optionsOf({ manifest: `${source}/AndroidManifest.xml` });
  await run('aapt2', ['link', '-x', ...options, compiled, '-o', newer]);
  return newer;
}

async function throwAwaySigner(work: string): Promise<Signer> {
  const signer = { keystore: join(work, 'keystore'), password: randomUUID() };
  const key = ['-alias', 'key', '-keyalg', 'EC', '-validity', '10000', '-dname', 'CN=throw-away'];
  const store = ['-keystore', signer.keystore, '-storetype', 'PKCS12', '-storepass:env', 'PASSWORD'];
  await run('keytool', ['-genkeypair', ...key, ...store], { PASSWORD: signer.password });
  return signer;
}

/** Compiles the Java code to a DEX file, the format that Android runs. */
async function compileCode(work: string): Promise<Pick<Parts, 'jar' | 'dex'>> {
  const [classes, jar, dex] = [join(work, 'classes'), join(work, 'app.jar'), join(work, 'classes.dex')];
  const java = readdirSync('android/src', { recursive: true, encoding: 'utf8' })
    .filter((name) => name.endsWith('.java'))
    .map((name) => join('android/src', name));
  const libraries = await unpackLibraries(work);
  const phone = ['android/sdk/android.jar', JSON_JAR];

  const path = [...phone, ...libraries].join(':');
  await run('javac', ['--release', '8', '-Xlint:-options', '-nowarn', '-cp', path, '-d', classes, ...java]);
  const given = ['-injars', [classes, ...libraries].join(':'), '-libraryjars', phone.join(':')];
  await run('proguard', ['@android/rules.pro', ...given, '-outjars', jar]);
  // The same version as in the manifest.
  const options = ['--dex', '--min-sdk-version=26', `--output=${dex}`];
  await run('java', ['-jar', 'android/sdk/dx.jar', ...options, jar]);
  return { jar, dex };
}

/**
 * Returns the jar files of all libraries in the app: those that Maven has downloaded, and the SDKs in `android/libs`. An
 * AAR file, the format of Android libraries, contains its code as `classes.jar`.
 */
async function unpackLibraries(work: string): Promise<string[]> {
  const downloaded = readFileSync(LIBRARIES, 'utf8').trim().split(':');
  const unpacked = downloaded.map(async (file) => {
    if (!file.endsWith('.aar')) return file;
    const folder = join(work, basename(file));
    mkdirSync(folder);
    await run('jar', ['xf', file, 'classes.jar'], {}, folder);
    return join(folder, 'classes.jar');
  });
  const own = existsSync('android/libs') ? readdirSync('android/libs') : [];
  return [...(await Promise.all(unpacked)), ...own.map((name) => join('android/libs', name))];
}

/** Builds and signs the package of one brand. The intermediate files stay in the folder `<file>.parts`. */
export async function makePackage(
  file: string,
  brand: string,
  settings: Settings,
  parts: Parts,
  signer = parts.throwAway,
): Promise<void> {
  const work = `${file}.parts`;
  const place = (name: string) => join(work, name);
  cpSync(parts.app, place('assets/www'), { recursive: true });
  writeFileSync(place('assets/settings.json'), JSON.stringify(settings));
  writeFileSync(place('manifest.xml'), manifestOf(settings));
  drawLogo(brand, place('res'));

  await run('aapt2', ['compile', '--dir', 'android/res', '-o', place('common.zip')]);
  await run('aapt2', ['compile', '--dir', place('res'), '-o', place('brand.zip')]);
  const options = optionsOf({
    manifest: place('manifest.xml'),
    'rename-manifest-package': settings.ANDROID_ID!,
    'version-code': config.buildNumber,
    'version-name': version,
  });
  const resources = [
    // The first definition of an attribute counts.
    '-I',
    parts.newer,
    '-I',
    FRAMEWORK,
    '-A',
    place('assets'),
    place('common.zip'),
    place('brand.zip'),
  ];
  // Only warns about unknown attributes, because the manifest contains some that Debian's `aapt2` doesn't know.
  await run('aapt2', [
    'link',
    '--warn-manifest-validation',
    ...options,
    ...resources,
    '-o',
    place('open.apk'),
  ]);
  await run('zip', ['-qj', place('open.apk'), parts.dex]);
  await run('zipalign', ['-f', '-p', '4', place('open.apk'), place('aligned.apk')]);
  await sign(place('aligned.apk'), file, signer);
}

async function sign(
  open: string,
  file: string,
  { keystore, password, alias, keyPassword }: Signer,
): Promise<void> {
  const options = optionsOf({
    ks: keystore,
    'ks-pass': 'env:PASSWORD',
    // Without this option, `apksigner` would ask for the password.
    'key-pass': 'env:KEY_PASSWORD',
    ...(alias && { 'ks-key-alias': alias }),
    'v1-signing-enabled': 'false',
    'v4-signing-enabled': 'false',
  });
  try {
    await run('apksigner', ['sign', ...options, '--in', open, '--out', file], {
      PASSWORD: password,
      KEY_PASSWORD: keyPassword ?? password,
    });
  } catch (error) {
    // The first line of the tool's message says what is wrong with the key. The rest is a Java stack trace.
    const [, why] = /signer #1":?\s+(?:[\w.]+: )?(.+)/.exec((error as Error).message) ?? [];
    throw why ? new Error(`The key in ${keystore} can't sign: ${why}`) : error;
  }
}

const optionsOf = (options: Readonly<Record<string, string>>) =>
  Object.entries(options).flatMap(([name, value]) => [`--${name}`, value]);

function manifestOf(settings: Settings): string {
  return readFileSync('android/AndroidManifest.xml', 'utf8').replace(/\{(\w+)\}/g, (_, name: string) => {
    const value = settings[name];
    if (!value) throw new Error(`The package needs a value for ${name}.`);
    return value.replace(/[&<"]/g, (char) => `&#${char.charCodeAt(0)};`);
  });
}

/**
 * Writes the brand's logo as resources: the complete logo, the logo without its background for the launcher icon, and
 * an enlarged one for notifications.
 */
function drawLogo(brand: string, folder: string): void {
  const logo = readFileSync(`assets/pictures/logo_${brand}_corner.svg`, 'utf8');
  const { colour, mark } = groundOf(logo);
  const files = {
    'drawable/logo.xml': drawable(logo, { size: 84, from: 0, width: 48 }),
    'drawable/mark.xml': drawable(mark, { size: 108, from: -12, width: 72 }),
    'drawable/notice.xml': drawable(mark, { size: 24, from: 11, width: 27 }),
    'values/brand.xml': `<resources><color name="brand">${colour}</color></resources>`,
  };
  for (const [name, content] of Object.entries(files)) {
    mkdirSync(dirname(join(folder, name)), { recursive: true });
    writeFileSync(join(folder, name), content);
  }
}

/**
 * Makes the Java tools start faster. They run so briefly that more compiler optimization would not pay off. Also makes
 * them read the sources as UTF-8, which isn't the default of each computer.
 */
export const JAVA_OPTIONS = {
  JAVA_TOOL_OPTIONS: '-XX:TieredStopAtLevel=1 -XX:+UseSerialGC -Dfile.encoding=UTF-8',
};

/** Runs a tool in the folder `cwd`, by default the project's. Its output is only shown if it fails. */
async function run(
  tool: string,
  args: readonly string[],
  env: Readonly<Record<string, string>> = {},
  cwd?: string,
): Promise<void> {
  try {
    await promisify(execFile)(tool, args, { cwd, env: { ...process.env, ...JAVA_OPTIONS, ...env } });
  } catch (error) {
    const { stdout, stderr, message } = error as Error & Readonly<Record<'stdout' | 'stderr', string>>;
    throw new Error([message, stdout, stderr].join('\n'));
  }
}

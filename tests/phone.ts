import { execFileSync, spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { cpSync, existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { connectHost, type Port } from '#/platform/bridge';
import type { Host } from '#/platform/host';
import { newFolder } from './desk';

/** The Android version of the phone, as an API level. */
export const SDK = Number(process.env.PHONE_SDK ?? 34);

/** The file with the paths of the libraries. `android/need_tools.sh` creates it. */
const LIBRARIES = 'node_modules/.phone_jars';

/** Robolectric's packages with the code of other Android versions. The list of libraries contains Android 14. */
const OTHERS: Readonly<Record<string, string>> = {
  26: '8.0.0_r4-robolectric-r1-i7',
  28: '9-robolectric-4913185-2-i7',
  35: '15-robolectric-13954326-i7',
};

/**
 * Whether all libraries are installed that run the app on this Android version. Downloads the code of another version
 * than Android 14.
 */
export function hasPhone(): boolean {
  if (!existsSync(LIBRARIES)) return false;
  const other = OTHERS[SDK];
  if (!other) return true;
  const artifact = `-Dartifact=org.robolectric:android-all-instrumented:${other}`;
  const { status } = spawnSync('mvn', ['dependency:get', '-Dtransitive=false', artifact]);
  if (status !== 0) process.stderr.write('Without Maven Central, the tests run only Android 14.\n');
  return status === 0;
}

/**
 * The tests are too short for the JVM's slower optimizations to pay off. Some computers don't use UTF-8 by default.
 */
const JVM_OPTIONS = ['-XX:TieredStopAtLevel=1', '-XX:+UseSerialGC', '-Dfile.encoding=UTF-8'];
/** Robolectric changes private fields of Java's own classes. */
const OPEN = ['lang', 'lang.reflect', 'io', 'net', 'nio', 'security', 'text', 'util'].map(
  (name) => `--add-opens=java.base/java.${name}=ALL-UNNAMED`,
);

/** Plays the user, the system and other apps. `tests/java/Phone.java` implements these calls. */
export interface Phone extends Pick<Host, 'listen'> {
  /** The address of the app's own page. It contains a new key after each start. */
  address(none: object): Promise<string>;
  /** Loads a file as the app's web view does. Resolves to null if the web view loads the address from the network. */
  load(request: { readonly url: string; readonly isForMainFrame?: boolean }): Promise<{
    readonly headers: Record<string, string>;
    readonly contentType: string;
    readonly body: Uint8Array;
  } | null>;
  /** The user has opened another page of the app. */
  visited(page: { readonly url: string }): Promise<void>;
  /** The system ends the app to free memory, and the user opens it again. */
  restart(none: object): Promise<void>;
  /** The system ends the process that draws all web views. */
  endRenderer(moment: { readonly isInBackground?: boolean }): Promise<void>;
  pressBack(none: object): Promise<void>;
  /** Whether the app hasn't closed itself. */
  isOpen(none: object): Promise<boolean>;
  /** Changes a field of Android's `Configuration`, as the system does after a change of its settings. */
  change(setting: { readonly name: string; readonly value: number }): Promise<void>;
  /** Changes the heights of the system bars and of the keyboard. Resolves to the script that the page then runs. */
  fit(sizes: { readonly top: number; readonly bottom: number; readonly keyboard: number }): Promise<string>;
  /** Opens the app again with a web view that is too old. Resolves to the message, which the user closes. */
  useOldWebView(none: object): Promise<string>;

  openLink(link: {
    readonly url: string;
    /** `ended`: the system has ended the app to free memory. */
    readonly app: 'open' | 'closed' | 'ended';
    /** Whether the user has opened the link earlier, and now opens the app from the list of recent apps. */
    readonly isOld?: boolean;
  }): Promise<void>;
  tapNotification(notification: { readonly id: number }): Promise<void>;

  /** The other app, or the question for permissions, that the app has opened. Null if there is none. */
  visit(none: object): Promise<{
    readonly action: string;
    readonly url?: string;
    readonly permissions?: readonly string[];
  } | null>;
  /** Answers the question for permissions. `granted` contains Android's names of the permissions. */
  decide(answer: { readonly granted: readonly string[]; readonly mayAskAgain?: boolean }): Promise<void>;
  /**
   * Ends the other app. The user has chosen files, or has taken a photo with this content. Without both, the user has
   * cancelled. Each file is called "cat.png". By default, it contains its own address.
   */
  comeBack(result: {
    readonly files?: readonly string[];
    readonly content?: Uint8Array;
    readonly photo?: string;
  }): Promise<void>;
  /** A third-party service opens another app, and uses this number for the result. */
  openFromService(request: { readonly number: number }): Promise<void>;
  /** From now on, the phone has the Alipay app. */
  installAlipay(none: object): Promise<void>;
  /** Ends a payment in the Alipay app. Resolves to the order, or to null if the app hasn't opened Alipay. */
  payInAlipay(payment: { readonly result: string }): Promise<string | null>;
  /** The numbers of the results that the app has passed to third-party services. */
  serviceResults(none: object): Promise<readonly number[]>;
  /** The text of the last message that Android has shown for the app. */
  toast(none: object): Promise<string | null>;
  /** Resolves to the text that the app has written to files of other apps. */
  written(none: object): Promise<string>;
  countPictures(none: object): Promise<number>;
  /** From now on, the gallery has no space for another picture. */
  fillStorage(none: object): Promise<void>;
  /** The user taps an `<input type="file">`. Resolves to the addresses of the chosen files. */
  chooseFiles(field: {
    readonly accept: string;
    readonly several?: boolean;
    readonly capture?: boolean;
  }): Promise<readonly string[]>;
  /** From now on, no other app can open a link. */
  removeApps(none: object): Promise<void>;
  /** How the prompt for a fingerprint ends from now on. `error` is Android's code, or 0 if the user confirms. */
  setFinger(end: { readonly error: number; readonly message?: string }): Promise<void>;

  /** The cookies of the embedded web pages for this address. */
  cookies(site: { readonly url: string }): Promise<string | null>;
  setCookie(cookie: { readonly url: string; readonly cookie: string }): Promise<void>;
  /** Resolves to the last request of an embedded web page, or to null if the page is closed. */
  web(page: { readonly web: number }): Promise<{
    readonly url: string;
    readonly headers: Readonly<Record<string, string>>;
  } | null>;
  /** An embedded web page opens a link. Resolves to whether the app has prevented it. */
  follow(link: {
    readonly web: number;
    readonly url: string;
    readonly isForMainFrame: boolean;
  }): Promise<boolean>;
  download(file: { readonly web: number; readonly url: string }): Promise<void>;
  /** An embedded web page asks for the camera and for protected media. Resolves to what the page gets. */
  askForDevices(page: { readonly web: number; readonly url: string }): Promise<readonly string[]>;
  /** The server of an embedded web page has a wrong certificate. Resolves to whether the app refuses it. */
  showBadCertificate(page: { readonly web: number; readonly url: string }): Promise<boolean>;

  /** The next calls of the device's keystore fail. */
  failKeystore(next: { readonly calls: number }): Promise<void>;
  /**
   * Deletes all keys of the device, as if its owner had copied the app's files to a new phone. With `bits`, the keystore
   * then contains a key of this size for the secrets, as older versions of the app have created it.
   */
  replaceKeys(key: { readonly bits?: number }): Promise<void>;
  /** Sets a proxy for the network of the phone, as the system does it for each app. */
  useProxy(proxy: { readonly port: number }): Promise<void>;
  /** Uses up the memory of the JVM, until only so much is left. */
  fillMemory(rest: { readonly megabytes: number }): Promise<void>;
}

interface StartOptions {
  /** The settings of the app. By default those in the package. */
  readonly settings?: Readonly<Record<string, string>>;
  /** The folder for the app's data. By default a new one. */
  readonly folder?: string;
}

/** A start of the app. */
interface App {
  /** Takes the messages of the page, and sends messages to it. */
  readonly port: Port;
  readonly host: Host;
  readonly phone: Phone;
}

/**
 * Prepares a JVM that runs the Android app. `code` is the code of the package as a jar. `compiled` is the same code before
 * it was converted for phones, because the compiler needs the types that the conversion removes.
 *
 * `startApp` starts the app from a package. If the app is already running, it ends first. An uncaught error in the app
 * ends the JVM, and all open calls fail. The next start then uses a new JVM.
 */
export function preparePhone(code: string, compiled: string, options: readonly string[]) {
  const classes = newFolder();
  const libraries = readFileSync(LIBRARIES, 'utf8').trim();
  const sources = readdirSync('tests/java', { recursive: true, encoding: 'utf8' })
    .filter((name) => name.endsWith('.java'))
    .map((name) => join('tests/java', name));
  const compiler = [...JVM_OPTIONS.map((option) => `-J${option}`), '-nowarn', '-proc:none'];
  // Robolectric's own Android classes have additional abstract methods.
  const path = ['android/sdk/android.jar', compiled, libraries].join(':');
  execFileSync('javac', [...compiler, '-cp', path, '-d', classes, ...sources], { stdio: 'pipe' });

  let jvm: ReturnType<typeof boot> | undefined;
  const boot = () => {
    const mode = SDK < 29 ? 'LEGACY' : 'NATIVE'; // Robolectric's own SQLite and graphics need Android 10
    const program = spawn('java', [
      ...JVM_OPTIONS,
      ...OPEN,
      `-Drobolectric.enabledSdks=${SDK}`,
      `-Drobolectric.sqliteMode=${mode}`,
      `-Drobolectric.graphicsMode=${mode}`,
      `-Djava.io.tmpdir=${tmpdir()}`,
      '-Xmx700m',
      '-agentlib:jdwp=transport=dt_socket,server=y,suspend=n,quiet=y', // for `followSteps`
      ...options,
      '-cp',
      [classes, code, libraries].join(':'),
      'PhoneHost',
    ]);
    program.stdin.on('error', () => undefined); // the JVM has ended, which "close" reports
    let errors = '';
    program.stderr.on('data', (text: Buffer) => (errors += text.toString()));
    program.setMaxListeners(0).on('close', (code) => {
      jvm = undefined;
      if (code) console.error(errors);
    });
    return { program, lines: createInterface({ input: program.stdout }) };
  };

  const startApp = async (
    file: string,
    { settings, folder = newFolder() }: StartOptions = {},
  ): Promise<App> => {
    const { program, lines } = (jvm ??= boot());
    lines.removeAllListeners('line');
    const start = [settings ? withSettings(file, settings) : file, `${file}.parts/manifest.xml`, folder];
    program.stdin.write(`start\t${start.join('\t')}\n`);
    await new Promise<void>((done, fail) => {
      lines.on('line', (line) => line === 'started' && done());
      program.on('close', () => fail(new Error('The app has crashed at its start.')));
    });
    /** `mark` is the beginning of each line. */
    const portOf = (mark: string): Port => ({
      send: (message) => program.stdin.write(`${mark}${message}\n`),
      onMessage: (take) =>
        lines.on('line', (line) => {
          if (line.startsWith(`${mark}{`)) take(line.slice(mark.length));
        }),
      onClose: (react) => program.on('close', react),
    });
    const port = portOf('');
    return { port, host: connectHost(port), phone: connectHost<Phone>(portOf('!')) };
  };

  /**
   * Follows the changes that the app makes in a folder, and copies the folder after each change. Each copy contains the
   * data that would remain if the app was killed at this moment. Returns the folder of the copies, and a function that
   * stops the copying.
   */
  const followSteps = async (folder: string) => {
    const copies = newFolder();
    const program = ['-cp', classes, 'FileSteps', String(jvm!.program.pid), folder, copies];
    const follower = spawn('java', [...JVM_OPTIONS, ...program], { stdio: ['ignore', 'pipe', 'inherit'] });
    await once(follower.stdout, 'data');
    const stop = async () => {
      follower.kill();
      await once(follower, 'close');
    };
    return { copies, stop };
  };
  return { startApp, followSteps };
}

/** Copies a package and replaces its settings. */
function withSettings(file: string, settings: Readonly<Record<string, string>>): string {
  const work = newFolder();
  const copy = join(work, 'app.apk');
  cpSync(file, copy);
  mkdirSync(join(work, 'assets'));
  writeFileSync(join(work, 'assets/settings.json'), JSON.stringify(settings));
  execFileSync('zip', ['-q', copy, 'assets/settings.json'], { cwd: work });
  return copy;
}

/**
 * The host does everything for the app that a web page can't do itself. To add a call, add a line here. Then implement
 * the call in `android/` and in `host/desk.ts`. If the call needs the user, add it to `BrowserCall` instead of
 * `host/desk.ts`. Each call takes one input. Calls that can be aborted also take a signal. All calls fail with a
 * `HostError`.
 */
export interface Host {
  /** The settings of this deployment, from `brands/`. */
  settings(): Promise<Readonly<Record<string, string>>>;
  app(): Promise<AppPackage>;
  device(): Promise<AndroidDevice>;
  /**
   * Resolves to the device's Android id, or to an empty text if it has none. The app may read it only after the user has
   * accepted the privacy policy.
   */
  androidId(): Promise<string>;
  exit(): Promise<void>;

  /**
   * Sends one request with the given headers. Keeps no cookies and follows no redirects. A reply of more than 16 MB
   * fails.
   */
  http(request: HttpRequest, signal?: AbortSignal): Promise<HttpReply>;
  /** Loads a picture from any web address. The request contains no cookies and no headers of the app. */
  picture(query: { readonly url: string }): Promise<Uint8Array>;
  /**
   * Resolves to an address at which an iframe can show the HTML page. For the browser, the API is at the same origin, so
   * the page can read its replies. The page gets no cookies. Each call replaces the page of the previous call.
   */
  showAtApi(page: { readonly html: string }): Promise<string>;
  /** Resolves to the number of the socket. The events of the socket contain this number. */
  openSocket(request: SocketRequest, signal?: AbortSignal): Promise<number>;
  sendToSocket(message: { readonly socket: number; readonly text: string }): Promise<void>;
  closeSocket(end: { readonly socket: number }): Promise<void>;
  /** How many milliseconds the clock of a time server is ahead of the device's clock. */
  clockOffset(query: { readonly server: string; readonly timeoutMs: number }): Promise<number>;

  connections(): Promise<readonly ConnectionKind[]>;
  /** The device's network addresses, without loopback and link-local addresses. */
  networkInterfaces(): Promise<readonly NetworkInterface[]>;
  /** Resolves a host name to its IP addresses. */
  lookUp(query: { readonly name: string }): Promise<readonly string[]>;
  /** Reads the TLS certificate of a server. Fails if the device doesn't trust the certificate. */
  certificate(query: {
    readonly name: string;
    readonly port: number;
    readonly connectMs: number;
  }): Promise<Certificate>;

  /** All paths are relative to the app's own documents folder. Resolves to null if the file doesn't exist. */
  readFile(file: { readonly path: string }): Promise<Uint8Array | null>;
  /** Keeps the old content until the new content is completely written. */
  writeFile(file: { readonly path: string; readonly bytes: Uint8Array }): Promise<void>;
  deleteFile(file: { readonly path: string }): Promise<void>;
  /** Runs all statements in one transaction. Resolves to the rows of each statement. */
  sql(job: SqlJob): Promise<readonly (readonly SqlRow[])[]>;
  hasDatabase(database: { readonly file: string }): Promise<boolean>;
  deleteDatabase(database: { readonly file: string }): Promise<void>;
  /** Secrets are stored encrypted. Resolves to null if there is no secret with this name. */
  readSecret(secret: { readonly name: string }): Promise<string | null>;
  writeSecret(secret: { readonly name: string; readonly value: string | null }): Promise<void>;

  biometrics(): Promise<Biometrics>;
  /** Asks the user for a fingerprint or a face. */
  authenticate(prompt: BiometricPrompt): Promise<BiometricAnswer>;
  /** Creates a P-256 key pair. Each signature with it needs a prompt. `value` is the public key as PEM. */
  createKey(key: { readonly alias: string; readonly prompt: BiometricPrompt }): Promise<BiometricAnswer>;
  /** `value` is the signature: ECDSA with SHA-256, DER-encoded, in Base64. */
  signWithKey(job: {
    readonly alias: string;
    readonly payload: string;
    readonly prompt: BiometricPrompt;
  }): Promise<BiometricAnswer>;
  deleteKey(key: { readonly alias: string }): Promise<BiometricAnswer>;

  /** Resolves to false if no app can open the address. Nothing happens then. */
  openUrl(link: { readonly url: string; readonly mode: LaunchMode }): Promise<boolean>;
  /** Lets the user send a text to another app. Resolves to false if the device can't do this. */
  share(what: { readonly text: string }): Promise<boolean>;
  /** Opens a screen of the system settings. `action` is the name of Android's intent for that screen. */
  openSettings(screen: { readonly action: string }): Promise<boolean>;
  permission(query: { readonly name: Permission; readonly ask: boolean }): Promise<PermissionState>;
  notify(notification: LocalNotification): Promise<void>;
  clearNotifications(): Promise<void>;
  badge(mark: { readonly count: number }): Promise<void>;

  /** Lets the user choose a picture from the album, or take a photo. Resolves to null if the user cancels. */
  pickImage(choice: { readonly from: 'album' | 'camera' }): Promise<PickedFile | null>;
  pickFile(choice: { readonly extensions: readonly string[] }): Promise<PickedFile | null>;
  /** Lets the user choose where to save the file. Resolves to false if the user cancels. */
  saveFile(file: { readonly name: string; readonly bytes: Uint8Array }): Promise<boolean>;
  saveToGallery(picture: { readonly name: string; readonly bytes: Uint8Array }): Promise<boolean>;

  /**
   * Shows a web page above a part of the app's own page. Resolves to a number, which the events of the web page contain.
   * The web page can't call the host. It can only send texts to the app with `appPort.postMessage(text)`.
   *
   * All open web pages share their cookies. When the last web page closes, all cookies are deleted, because another user
   * may sign in next.
   */
  openWeb(view: WebView): Promise<number>;
  loadWeb(job: { readonly web: number; readonly page: WebPage }): Promise<void>;
  /** Moves or hides the web page. Null hides it, so that the user can see what the app shows below it. */
  placeWeb(job: { readonly web: number; readonly place: Rect | null }): Promise<void>;
  /** Resolves to the result of the script, as far as JSON can represent it. */
  runInWeb(job: { readonly web: number; readonly script: string }): Promise<unknown>;
  /** Answers a `web-permission` event. An empty list of `devices` refuses the request. */
  allowInWeb(answer: {
    readonly web: number;
    readonly question: number;
    readonly devices: readonly WebDevice[];
  }): Promise<void>;
  closeWeb(end: { readonly web: number }): Promise<void>;

  /**
   * Calls a third-party service. `channel` and `method` are the names that its native side uses. Fails with `refused`
   * if the service isn't installed.
   */
  plugin(call: PluginCall): Promise<unknown>;

  /** Calls `take` for each event until the signal is aborted. */
  listen(take: (event: HostEvent) => void, signal?: AbortSignal): void;
}

/** All calls that are sent over the bridge: all except `listen`. */
export type HostCall = Exclude<keyof Host, 'listen'>;

export type HostEvent =
  | { readonly type: 'socket-text'; readonly socket: number; readonly text: string }
  | {
      readonly type: 'socket-closed';
      readonly socket: number;
      readonly code: number;
      readonly reason: string;
    }
  /** A link to this app that was opened outside the app. If a link started the app, its event comes first. */
  | { readonly type: 'link'; readonly url: string }
  | { readonly type: 'notification'; readonly payload: string }
  | { readonly type: 'back' }
  /**
   * A photo or a file has arrived, but the page that asked for it is gone: the system had ended the app while the user
   * was in another app.
   */
  | { readonly type: 'result-lost' }
  | WebEvent
  | { readonly type: 'keyboard'; readonly height: number };

export type WebEvent = { readonly web: number } & (
  | { readonly type: 'web-progress'; readonly percent: number }
  | { readonly type: 'web-title'; readonly title: string }
  /**
   * Sent when a page starts to show, when it has loaded, and after each navigation within the page. If the page
   * couldn't load, `url` is the address of an error page, such as "chrome-error://chromewebdata/".
   */
  | { readonly type: 'web-loaded'; readonly url: string; readonly canGoBack: boolean }
  | { readonly type: 'web-failed'; readonly url: string; readonly status?: number; readonly message: string }
  /**
   * The page wanted to open this address. It hasn't been opened: the app decides what to do. Frames inside the page
   * open http and https addresses without this event. Forms that are sent with POST cause no event either, but redirects
   * after them do. `isRedirect` says whether a server has redirected the page to the address.
   */
  | { readonly type: 'web-link'; readonly url: string; readonly isRedirect?: boolean }
  | { readonly type: 'web-download'; readonly url: string }
  /**
   * A text that the page, or a frame in it, sent with `appPort`. `origin` is "null" if the host doesn't know the origin
   * for certain.
   */
  | { readonly type: 'web-message'; readonly origin: string; readonly text: string }
  | {
      readonly type: 'web-permission';
      readonly question: number;
      readonly origin: string;
      readonly devices: readonly WebDevice[];
    }
);

export type WebDevice = 'camera' | 'microphone';

export interface WebView {
  readonly page: WebPage;
  readonly place: Rect;
  /** Each `cookie` has the format of a `Set-Cookie` header and is set for its `url`. */
  readonly cookies: readonly { readonly url: string; readonly cookie: string }[];
}

export type WebPage =
  | { readonly url: string; readonly headers: Headers }
  /**
   * HTML that may come from anybody. The browser treats it as a foreign site, and its requests never contain cookies.
   */
  | { readonly html: string };

/** The position and size of a part of the screen, in CSS pixels of the app's page. */
export interface Rect {
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

export type Headers = readonly (readonly [name: string, value: string])[];

export interface HttpRequest {
  readonly method: string;
  readonly url: string;
  readonly headers: Headers;
  readonly body?: Uint8Array;
  /**
   * Opens a new connection for this request. On a used connection, a request can be lost, and the app can't know
   * whether the server has received it. By default, requests share connections, which is faster.
   */
  readonly ownConnection?: boolean;
  readonly connectMs: number;
  /** The request fails if the server sends nothing for this time. The whole reply may take ten times as long. */
  readonly silentMs: number;
}

export interface HttpReply {
  readonly status: number;
  readonly reason: string;
  readonly headers: Headers;
  readonly body: Uint8Array;
}

export interface SocketRequest {
  readonly url: string;
  readonly headers: Headers;
  readonly connectMs: number;
}

export type ConnectionKind =
  | 'bluetooth'
  | 'wifi'
  | 'ethernet'
  | 'mobile'
  | 'none'
  | 'vpn'
  | 'satellite'
  | 'other';

export interface NetworkInterface {
  readonly name: string;
  readonly addresses: readonly string[];
}

export interface Certificate {
  readonly subject: string;
  readonly issuer: string;
  /** The certificate is valid from this time, in milliseconds since 1970. `until` has the same format. */
  readonly from: number;
  readonly until: number;
  readonly sha1: Uint8Array;
}

export interface AppPackage {
  readonly buildNumber: string;
  readonly versionName: string;
}

export interface AndroidDevice {
  readonly release: string;
  readonly sdk: number;
  readonly brand: string;
  readonly id: string;
  readonly manufacturer: string;
  readonly model: string;
  readonly name: string;
  readonly isPhysical: boolean;
}

export type SqlValue = string | number | null | Uint8Array;
export type SqlRow = Readonly<Record<string, SqlValue>>;
export interface SqlStatement {
  readonly sql: string;
  readonly values?: readonly SqlValue[];
}
export interface SqlJob {
  readonly file: string;
  readonly statements: readonly SqlStatement[];
}

export interface Biometrics {
  readonly screenLock: boolean;
  readonly available: boolean;
  readonly kinds: readonly ('fingerprint' | 'face' | 'iris')[];
  /** Why biometrics aren't available. Empty if they are, or if the host doesn't know the reason. */
  readonly reason: BiometricFault | '';
}
export interface BiometricPrompt {
  readonly title: string;
  readonly text?: string;
  readonly cancel: string;
}
export interface BiometricAnswer {
  /** The reason why the call has failed. Undefined if it has succeeded. */
  readonly fault?: BiometricFault;
  readonly message?: string;
  readonly value?: string;
}
export type BiometricFault =
  | 'userCanceled'
  | 'systemCanceled'
  | 'notAvailable'
  | 'notSupported'
  | 'notEnrolled'
  | 'lockedOut'
  | 'lockedOutPermanent'
  | 'keyNotFound'
  | 'keyInvalidated'
  | 'keyAlreadyExists'
  | 'passcodeNotSet'
  | 'unknown';

export type LaunchMode =
  | 'platformDefault'
  | 'inAppWebView'
  | 'inAppBrowserView'
  | 'externalApplication'
  | 'externalNonBrowserApplication';

export type Permission = 'camera' | 'microphone' | 'photos' | 'notifications';
/**
 * `limited`: the user allowed only some of the photos. `blocked`: the user can allow it only in the system settings.
 */
export type PermissionState = 'granted' | 'limited' | 'denied' | 'blocked';

export interface LocalNotification {
  readonly id: number;
  /** The name of the notification category in the system settings, where the user can turn it off. */
  readonly kind: string;
  readonly title: string;
  readonly text: string;
  /** The `notification` event contains this text when the user taps the notification. */
  readonly payload: string;
}

export interface PickedFile {
  readonly name: string;
  readonly bytes: Uint8Array;
}

export interface PluginCall {
  readonly channel: string;
  readonly method: string;
  readonly args?: unknown;
}

/**
 * After `reply-timeout`, `cut` and `aborted`, the server may have received the request. After any other error, the
 * server hasn't received it. `refused`: the host doesn't allow the call. `failed`: the host tried, and it didn't work.
 */
export type HostFault =
  | 'refused'
  | 'failed'
  | 'unreachable'
  | 'insecure'
  | 'connect-timeout'
  | 'reply-timeout'
  | 'cut'
  | 'aborted';

export class HostError extends Error {
  constructor(
    readonly fault: HostFault,
    message: string = fault,
  ) {
    super(message);
  }
}

/** The host that the app runs on. Set before anything else at the start. */
export let host: Host;

export function setHost(own: Host): void {
  host = own;
}

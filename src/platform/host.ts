/**
 * What a web page cannot do itself. The desk host, the Android app and the tests each bring these calls; a new one is
 * a line here. All take one input and, where ending early makes sense, a signal. They fail with a `HostError`.
 */
export interface Host {
  /** What the deployment decides; see `brands/`. */
  settings(): Promise<Readonly<Record<string, string>>>;
  app(): Promise<AppPackage>;
  device(): Promise<AndroidDevice>;
  exit(): Promise<void>;

  /** One exchange: any headers, no cookies of its own, no redirect followed, and a reply of some megabytes at most. */
  http(request: HttpRequest, signal?: AbortSignal): Promise<HttpReply>;
  /** A picture from wherever on the web it is, got without a cookie or a header of the app's. */
  picture(query: { readonly url: string }): Promise<Uint8Array>;
  /** Answers the number of the socket, which its events carry. */
  openSocket(request: SocketRequest, signal?: AbortSignal): Promise<number>;
  sendToSocket(message: { readonly socket: number; readonly text: string }): Promise<void>;
  closeSocket(end: { readonly socket: number }): Promise<void>;
  /** The milliseconds by which the clock of a time server is ahead of this device's. */
  clockOffset(query: { readonly server: string; readonly timeoutMs: number }): Promise<number>;

  /** The kinds of connection that the device has now. */
  connections(): Promise<readonly ConnectionKind[]>;
  /** With their addresses, but for those that lead back to the device. */
  networkInterfaces(): Promise<readonly NetworkInterface[]>;
  /** The addresses of a host name. */
  lookUp(query: { readonly name: string }): Promise<readonly string[]>;
  /** What a server shows in a TLS handshake that this device trusts. */
  certificate(query: {
    readonly name: string;
    readonly port: number;
    readonly connectMs: number;
  }): Promise<Certificate>;

  /** Files below the app's own documents folder. A file that isn't there reads as null. */
  readFile(file: { readonly path: string }): Promise<Uint8Array | null>;
  /** The old content stays until the new one is complete. */
  writeFile(file: { readonly path: string; readonly bytes: Uint8Array }): Promise<void>;
  deleteFile(file: { readonly path: string }): Promise<void>;
  /** Runs all statements in one transaction and answers the rows of each. */
  sql(job: SqlJob): Promise<readonly (readonly SqlRow[])[]>;
  hasDatabase(database: { readonly file: string }): Promise<boolean>;
  deleteDatabase(database: { readonly file: string }): Promise<void>;
  /** Texts behind the device's own lock; null when there is none of this name. */
  readSecret(secret: { readonly name: string }): Promise<string | null>;
  writeSecret(secret: { readonly name: string; readonly value: string | null }): Promise<void>;

  biometrics(): Promise<Biometrics>;
  /** Lets the user prove to be there. */
  authenticate(prompt: BiometricPrompt): Promise<BiometricAnswer>;
  /** Makes a P-256 key that signs behind a prompt only; the value is its public half as PEM. */
  createKey(key: { readonly alias: string; readonly prompt: BiometricPrompt }): Promise<BiometricAnswer>;
  /** The value is the signature: SHA-256, DER, Base64. */
  signWithKey(job: {
    readonly alias: string;
    readonly payload: string;
    readonly prompt: BiometricPrompt;
  }): Promise<BiometricAnswer>;
  deleteKey(key: { readonly alias: string }): Promise<BiometricAnswer>;

  /** Whether an app took the address; nothing happens when none would. */
  openUrl(link: { readonly url: string; readonly mode: LaunchMode }): Promise<boolean>;
  /** Lets the user hand a text to another app; false where there is none. */
  share(what: { readonly text: string }): Promise<boolean>;
  /** Opens a screen of the system's settings. */
  openSettings(screen: { readonly action: string }): Promise<boolean>;
  permission(query: { readonly name: Permission; readonly ask: boolean }): Promise<PermissionState>;
  notify(notification: LocalNotification): Promise<void>;
  clearNotifications(): Promise<void>;
  badge(mark: { readonly count: number }): Promise<void>;

  /** Null when the user chose nothing. */
  pickImage(choice: { readonly from: 'album' | 'camera' }): Promise<PickedFile | null>;
  pickFile(choice: { readonly extensions: readonly string[] }): Promise<PickedFile | null>;
  /** Lets the user choose the place; false when they chose none. */
  saveFile(file: { readonly name: string; readonly bytes: Uint8Array }): Promise<boolean>;
  saveToGallery(picture: { readonly name: string; readonly bytes: Uint8Array }): Promise<boolean>;

  /**
   * Lays a page of the web over a part of the app's own, without the cookies of an earlier one, and answers the number
   * that its events carry. The page sees no host but `appPort.postMessage(text)`.
   */
  openWeb(view: WebView): Promise<number>;
  loadWeb(job: { readonly web: number; readonly page: WebPage }): Promise<void>;
  /** Without a place it hides, so that what the app shows meanwhile can be seen. */
  placeWeb(job: { readonly web: number; readonly place: Rect | null }): Promise<void>;
  /** Answers what the script gives, as far as JSON can carry it. */
  runInWeb(job: { readonly web: number; readonly script: string }): Promise<unknown>;
  /** Answers a `web-permission`, with nothing to refuse it. */
  allowInWeb(answer: {
    readonly web: number;
    readonly question: number;
    readonly devices: readonly WebDevice[];
  }): Promise<void>;
  closeWeb(end: { readonly web: number }): Promise<void>;

  /** A service of an outside party, by the names that its native side knows; refused where it isn't installed. */
  plugin(call: PluginCall): Promise<unknown>;

  /** Tells what happens by itself, until the signal ends it. */
  listen(take: (event: HostEvent) => void, signal?: AbortSignal): void;
}

/** The calls that go over a bridge: all but `listen`. */
export type HostCall = Exclude<keyof Host, 'listen'>;

export type HostEvent =
  | { readonly type: 'socket-text'; readonly socket: number; readonly text: string }
  | {
      readonly type: 'socket-closed';
      readonly socket: number;
      readonly code: number;
      readonly reason: string;
    }
  /** A link that somebody outside opened; the one that started the app comes first. */
  | { readonly type: 'link'; readonly url: string }
  | { readonly type: 'notification'; readonly payload: string }
  | { readonly type: 'back' }
  | WebEvent
  | { readonly type: 'keyboard'; readonly height: number };

export type WebEvent = { readonly web: number } & (
  | { readonly type: 'web-progress'; readonly percent: number }
  | { readonly type: 'web-title'; readonly title: string }
  /** When a page begins to show, when it is complete, and after each step that it makes within itself. */
  | { readonly type: 'web-loaded'; readonly url: string; readonly canGoBack: boolean }
  | { readonly type: 'web-failed'; readonly url: string; readonly status?: number; readonly message: string }
  /** The page wanted to go there and stays: the app decides. Frames in it go by themselves, by http and https. */
  | { readonly type: 'web-link'; readonly url: string }
  | { readonly type: 'web-download'; readonly url: string }
  /** From `appPort` of the page or a frame in it; the origin is "null" where the host can't be sure of it. */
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
  /** As a server sets them, each for an address. */
  readonly cookies: readonly { readonly url: string; readonly cookie: string }[];
}

export type WebPage =
  | { readonly url: string; readonly headers: Headers }
  | { readonly html: string; readonly baseUrl: string };

/** In the pixels of the app's page. */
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
  readonly connectMs: number;
  /** How long the server may be silent; its whole reply may take ten times as long. */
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
  /** Milliseconds since 1970. */
  readonly from: number;
  readonly until: number;
  readonly sha1: Uint8Array;
}

export interface AppPackage {
  readonly buildNumber: string;
  readonly versionName: string;
}

export interface AndroidDevice {
  /** Empty when the device has none. */
  readonly androidId: string;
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
  readonly reason: string;
}
export interface BiometricPrompt {
  readonly title: string;
  readonly text?: string;
  readonly cancel: string;
}
export interface BiometricAnswer {
  /** None when it worked. */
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

export type Permission = 'camera' | 'microphone' | 'photos' | 'storage' | 'notifications';
/** `limited` stands for some of the photos; `blocked` for an answer that only the system's settings can change. */
export type PermissionState = 'granted' | 'limited' | 'denied' | 'blocked';

export interface LocalNotification {
  readonly id: number;
  /** The kind's name in the system's settings, where the user can silence it. */
  readonly kind: string;
  readonly title: string;
  readonly text: string;
  /** Comes back when the user taps it. */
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
 * After `reply-timeout`, `cut` and `aborted` the server may have got the request; after the others it has not.
 * `refused` is what the host won't do, `failed` what it tried in vain.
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

/** The host of this run. There from the first line of the start on. */
export let host: Host;

export function setHost(own: Host): void {
  host = own;
}

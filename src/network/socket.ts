import { md5Hex } from '#/base/crypto';
import { deviceId } from '#/base/device_id';
import { log, logTitled, masked } from '#/base/log';
import { int, type JsonObject, record, text } from '#/base/record';
import { settings } from '#/base/settings';
import { sleep } from '#/base/sleep';
import { SocketEvent, socketLogged } from '#/base/topics';
import { appName, HEADERS } from '#/base/wire_names';
import { isForeground, isOnline } from '#/platform/device';
import { host } from '#/platform/host';
import { knownAccounts, preferences } from '#/storage';
import type { MessageSocket } from './socket_connection';
import { maskTokens, SocketAnswer, SocketMessageType } from './socket_message';

/** The messages and dialogs that the socket client can show. */
export interface SocketUi {
  /** Shows a short message of the server. */
  toast(text: string): void;
  /** Shows a message as a notification of the device. */
  showNotification(message: JsonObject): void;
  /**
   * Tells the user that the app can't reconnect, and offers to try again. Returns false if the dialog can't be shown
   * now.
   */
  showSocketReconnectFailed(failure: SocketReconnectFailure): boolean;
  dismissSocketReconnectFailed(): void;
}
export interface SocketReconnectFailure {
  /** How often this dialog has been shown since the connection last worked, including this time. */
  readonly attempt: number;
  /** Whether the app has failed so often that the user should sign in again. */
  readonly escalate: boolean;
  readonly retry: () => void;
}

const HEARTBEAT_MS = 59_000;
const RETRY_MS = 5_000;
/** If a connection ends sooner, the client waits before it connects again. */
const LASTING_MS = 5_000;
const FIRST_PAUSE_MS = 1_000;
const LONGEST_PAUSE_MS = 60_000;
/** The longest time that a timer can wait: 24 days. */
const FOREVER_MS = 2 ** 31 - 1;
const QUESTIONS_BEFORE_ESCALATION = 3;
const TOKEN_EXPIRED = -2;

const CHANGES_UNREAD_COUNT: ReadonlySet<string> = new Set([
  SocketMessageType.socketLogin,
  SocketMessageType.userLogin,
  SocketMessageType.sendOne3,
  SocketMessageType.sendOne2,
  SocketMessageType.sendMany3,
]);
/** If one of these requests fails, the app shows no message, because the user isn't waiting for the reply. */
const QUIET: ReadonlySet<string> = new Set([
  SocketMessageType.ping,
  SocketMessageType.socketLogout,
  SocketMessageType.messageUnreadCount,
]);

/** A chat message. `hhlx` says whether it belongs to a `SINGLE` chat or to a `GROUP` chat. */
const Chat = record({ data: record({ hhlx: int }) });
const SINGLE = 3;
const GROUP = 4;

/**
 * The app's only connection to the message server. One loop, `keepConnected`, connects, waits until the connection ends,
 * pauses if necessary, and begins again. All other functions can only close the connection or end the pause.
 *
 * A connection belongs to one account. When another account signs in, the client opens a new connection. So the replies
 * to the previous account no longer arrive.
 */
export class SocketClient {
  private screen: SocketUi | undefined;
  /**
   * Aborted to end the pause before the next attempt to connect. If it is aborted before the pause begins, there is no
   * pause.
   */
  private pause = new AbortController();
  /** How many attempts have failed since the client was last connected, or since `connectNow` was called. */
  private failures = 0;
  /** How often the user was asked since the client was last connected. */
  private questions = 0;

  private connection: MessageSocket | undefined;
  /** Whether the client has signed in on the connection. */
  private isConnected = false;
  private device = { id: '', version: '' };
  /**
   * The account to which the connection belongs. Its `socket_msg_token` signs it in on the message server. Undefined if
   * there is no connection, or if only the device is signed in.
   */
  private account: knownAccounts.KnownAccount | undefined;

  private lastWhich = 0;
  private isCounting = false;
  /** Whether the number of unread messages may have changed since it was last requested. */
  private isCountOld = false;

  /** Connects to the server, and keeps the connection alive until `signal` is aborted. Further calls do nothing. */
  initialize(screen: SocketUi, signal?: AbortSignal): void {
    if (this.screen) return;
    this.screen = screen;
    const unfollow = [
      isOnline.subscribe((isOnline) => (isOnline ? this.connectNow() : this.disconnect())),
      isForeground.subscribe(() => this.connectNow()),
    ];
    signal?.addEventListener('abort', () => {
      for (const stop of unfollow) stop();
      this.forgetFailures();
      this.disconnect();
      this.pause.abort();
    });
    void this.keepConnected(signal);
  }

  /**
   * Sends a request and returns the reply. Never throws: if no reply comes, the result is an empty object, which reads
   * as code 0.
   */
  async send(type: SocketMessageType, fields: JsonObject = {}): Promise<JsonObject> {
    try {
      const reply = await this.request(type, fields);
      if (int(reply.code) === TOKEN_EXPIRED) this.onMessageHandler(reply);
      return reply;
    } catch (error) {
      log(`WebSocket 消息失败: ${type}: ${String(error)}`, 'warning');
      return {};
    }
  }

  /** Called when an account has signed in to the app. Connects again, and signs in this account. */
  async socketLogin(): Promise<void> {
    this.disconnect();
    this.connectNow();
  }

  /**
   * Requests the number of unread messages. If no reply comes, the old number stays. The reply to a running request can
   * be too old, so one more request follows it. This is enough for any number of calls.
   */
  async requestUnreadCount(): Promise<void> {
    this.isCountOld = true;
    if (this.isCounting) return;
    this.isCounting = true;
    while (this.isCountOld) {
      this.isCountOld = false;
      const reply = await this.send(SocketMessageType.messageUnreadCount);
      if (isDone(reply)) SocketEvent.messageUnreadCount.publish(int(reply.data));
    }
    this.isCounting = false;
  }

  /**
   * Forgets the failed attempts to connect, and closes the question about them. Also called when the user signs out.
   */
  forgetFailures(): void {
    this.failures = 0;
    this.questions = 0;
    withoutThrowing(() => this.screen?.dismissSocketReconnectFailed());
  }

  // --- When the client connects ---

  private async keepConnected(signal: AbortSignal | undefined): Promise<void> {
    let pauseMs = 0; // the last pause after a connection
    while (!signal?.aborted) {
      this.pause = new AbortController();
      const connection = await this.connect();
      if (connection) {
        const connectedAt = Date.now();
        await this.keepAlive(connection);
        const isShort = Date.now() - connectedAt < LASTING_MS; // a server in trouble can close each connection soon
        pauseMs = isShort ? Math.min(Math.max(FIRST_PAUSE_MS, 2 * pauseMs), LONGEST_PAUSE_MS) : 0;
      }
      this.disconnect();
      await sleep(connection ? pauseMs : this.afterFailure(), this.pause.signal);
      if (this.pause.signal.aborted) pauseMs = 0; // earlier short connections no longer count
    }
  }

  /** Returns how long to wait after a failed attempt. Asks the user after the second one. */
  private afterFailure(): number {
    if (this.pause.signal.aborted) return 0;
    if (!isOnline.peek() || !isSignedIn()) return FOREVER_MS; // until `connectNow` is called
    this.failures++;
    if (this.failures === 1) return RETRY_MS;
    if (this.failures === 2 && isForeground.peek()) withoutThrowing(() => this.askUser());
    return LONGEST_PAUSE_MS;
  }

  private askUser(): void {
    const attempt = this.questions + 1;
    const isShown = this.screen?.showSocketReconnectFailed({
      attempt,
      escalate: attempt > QUESTIONS_BEFORE_ESCALATION,
      retry: () => {
        this.connectNow();
        this.failures = 1; // if the next attempt fails, the client asks again
      },
    });
    if (isShown) this.questions = attempt;
  }

  /** Ends the pause, and forgets the failures before it. If the running attempt fails, the next one follows at once. */
  private connectNow(): void {
    this.failures = 0;
    this.pause.abort();
  }

  private disconnect(): void {
    const { connection } = this;
    this.connection = undefined;
    this.isConnected = false;
    this.account = undefined;
    connection?.disconnect();
  }

  // --- The connection ---

  /** Opens a connection and signs in. Returns undefined if this fails. */
  private async connect(): Promise<MessageSocket | undefined> {
    if (!isOnline.peek()) return undefined;
    try {
      this.device = { id: await deviceId(), version: (await host.app()).buildNumber || 'unknown' };
      const { MessageSocket: Socket } = await import('./socket_connection'); // loaded late, because its ciphers are large
      const connection = await Socket.connectSocket(settings.SOCKET_URL, this.headers(), (message) => {
        logTitled(maskTokens(message), 'WebSocket 收到监听消息');
        this.onMessageHandler(message);
      });
      this.connection = connection;
      const account = isSignedIn() ? await knownAccounts.getCurrentAccount() : undefined;
      if (isSignedIn()) this.account = account; // the user may have signed out while the storage was reading
      if (!(await this.signIn())) throw new Error('登录失败');
      this.isConnected = true;
      this.forgetFailures();
      SocketEvent.connected.publish();
      return connection;
    } catch (error) {
      log(`WebSocket 恢复失败: ${String(error)}`, 'warning');
      socketLogged.publish('WebSocket 重连失败');
      return undefined;
    }
  }

  /** Sends heartbeats until the connection ends or no longer works. */
  private async keepAlive(connection: MessageSocket): Promise<void> {
    let isAlive = true;
    while (isAlive) {
      await sleep(HEARTBEAT_MS, connection.closeSignal);
      isAlive = !connection.closeSignal.aborted && (await this.sendHeartbeat());
    }
    socketLogged.publish('WebSocket 连接已断开');
  }

  /** Returns whether the connection still works. If the message token has expired, replaces it. */
  private async sendHeartbeat(): Promise<boolean> {
    // The message server has missed a sign-in or a sign-out, so a new connection is necessary.
    if (isSignedIn() !== !!this.account) return false;
    try {
      const reply = await this.exchange({ czlx: SocketMessageType.ping, ...this.sender() });
      socketLogged.publish(`WebSocket 心跳验证：${JSON.stringify(masked(reply))}`);
      const { code, czlx } = SocketAnswer.parse(reply);
      if (czlx !== SocketMessageType.ping) return false;
      if (code !== TOKEN_EXPIRED) return code === 1;
      if (!isSignedIn()) return true; // the token has ended with the sign-out
      this.takeNewToken(reply);
      return await this.signIn();
    } catch (error) {
      socketLogged.publish(`WebSocket 心跳失败：${String(error)}`);
      return false;
    }
  }

  /**
   * Signs in on the open connection. If the server refuses the message token, requests a new one. Returns whether the
   * server has accepted the sign-in. Throws if no reply comes: the token may still be valid.
   */
  private async signIn(): Promise<boolean> {
    const isAccepted =
      (await this.sendSignIn()) || ((await this.requestToken()) && (await this.sendSignIn()));
    if (isAccepted && isSignedIn()) void this.requestUnreadCount();
    return isAccepted;
  }

  /** Signs in the account with its message token or, if no user is signed in, only the device. */
  private async sendSignIn(): Promise<boolean> {
    return isDone(await this.request(isSignedIn() ? SocketMessageType.userLogin : SocketMessageType.sbLogin));
  }

  /** Returns whether the account has got a new message token. The user can sign out while this function waits. */
  private async requestToken(): Promise<boolean> {
    if (this.account?.socket_msg_token) await this.request(SocketMessageType.socketLogout);
    if (!isSignedIn()) return false;
    const kvapptoken = this.account?.app_msg_token ?? '';
    const reply = await this.request(SocketMessageType.socketLogin, { xxtoken: undefined, kvapptoken });
    if (!isDone(reply) || !isSignedIn()) return false;
    this.saveToken(text(reply.data));
    return true;
  }

  /** Stores the token that the server can send when it says that the old one has expired. */
  private takeNewToken(message: JsonObject): void {
    const token = text(message.xxtoken);
    if (token) this.saveToken(token);
    else logTitled(message, 'WebSocket token refresh missing xxtoken', 'error');
  }

  private saveToken(token: string): void {
    if (!this.account) return;
    this.account = { ...this.account, socket_msg_token: token };
    const saved = knownAccounts.saveMessageToken(this.account.user_id, token);
    saved.catch((error: unknown) => log(error, 'warning'));
  }

  private async request(type: SocketMessageType, fields: JsonObject = {}): Promise<JsonObject> {
    const reply = await this.exchange({ ...this.sender(), ...fields, czlx: type });
    logTitled(maskTokens({ czlx: type, ...reply }), 'WebSocket 消息响应');
    return reply;
  }

  private async exchange(message: JsonObject): Promise<JsonObject> {
    if (!this.connection) throw new Error('未连接到服务器');
    // `which` connects a reply with its request. The time alone isn't unique: two requests in the same millisecond
    // would get the same reply.
    this.lastWhich = Math.max(Date.now(), this.lastWhich + 1);
    return this.connection.request({ which: String(this.lastWhich), ...message });
  }

  private headers() {
    const { id, version } = this.device;
    const proof = md5Hex(`${id}android${version}${settings.VERIFY_SALT}${settings.SOCKET_SECRET}`);
    return [
      [HEADERS.deviceType, 'android'],
      [HEADERS.deviceId, id],
      [HEADERS.proof, proof],
      [HEADERS.versionCode, version],
      [HEADERS.appName, appName()],
    ] as const;
  }

  /** The fields about the device and the account that every message contains. */
  private sender(): JsonObject {
    const { id, version } = this.device;
    return {
      sbtoken: id,
      sblx: 'android',
      sbxx: `deviceId=${id}&systemName=Android&deviceType=android`,
      appxx: version,
      xxtoken: this.account?.socket_msg_token || null,
    };
  }

  // --- Messages from the server ---

  private onMessageHandler(message: JsonObject): void {
    const { code, msg, czlx } = SocketAnswer.parse(message);
    if (code === 1) this.handleSuccess(czlx, message);
    else if (code === TOKEN_EXPIRED) {
      if (!isSignedIn()) return;
      this.takeNewToken(message);
      // The next connection signs in again. While the client is still signing in, it replaces the token there.
      if (this.isConnected) this.disconnect();
    } else if (msg && !QUIET.has(czlx)) this.screen?.toast(msg);
  }

  private handleSuccess(czlx: string, message: JsonObject): void {
    if (CHANGES_UNREAD_COUNT.has(czlx)) void this.requestUnreadCount();
    const chat = Chat.parse(message).data?.hhlx;
    switch (czlx) {
      case SocketMessageType.sendOne2:
      case SocketMessageType.sendMany2:
      case SocketMessageType.sendAll2:
        return this.screen?.showNotification(message);
      case SocketMessageType.sendAll:
        return SocketEvent.bidHallMessage.publish(message);
      case SocketMessageType.sendOne3:
      case SocketMessageType.sendOne3Mdr:
        return chat === SINGLE ? SocketEvent.singleChatMessage.publish() : undefined;
      case SocketMessageType.sendMany3:
      case SocketMessageType.sendMany3Mdr:
        return chat === GROUP ? SocketEvent.groupChatMessage.publish() : undefined;
    }
  }
}

const isSignedIn = (): boolean => preferences.getBool('is_login');
const isDone = (reply: JsonObject): boolean => int(reply.code) === 1;

/** An error in a dialog is only logged, because it must not end the loop in `keepConnected`. */
function withoutThrowing(updateDialog: () => void): void {
  try {
    updateDialog();
  } catch (error) {
    log(error, 'error');
  }
}

export const socketClient = new SocketClient();

import { md5Hex } from '#/base/crypto';
import { deviceId } from '#/base/device_id';
import { t } from '#/base/i18n';
import { log, logTitled, masked } from '#/base/log';
import { int, type JsonObject, record, text } from '#/base/record';
import { settings } from '#/base/settings';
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
  readonly reason: string;
  readonly retry: () => void;
}

const HEARTBEAT_MS = 59_000;
const RECOVER_MS = 5_000;
/** If a connection ends sooner, the client waits before it connects again. */
const LASTING_MS = 5_000;
const FIRST_PAUSE_MS = 1_000;
const LONGEST_PAUSE_MS = 60_000;
const PROMPTS_BEFORE_ESCALATION = 3;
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
 * The app's only connection to the message server. If the connection is lost, the client reconnects in three steps:
 *
 * 1. It connects and signs in at once.
 * 2. If that fails, it tries again after 5 seconds. If necessary, it then also requests a new message token.
 * 3. If that fails too, it asks the user. In the background, it goes on trying every minute instead.
 *
 * The client also begins with step 1 when it starts, when the network is back, and when the app becomes visible or goes
 * to the background. It does the same when a heartbeat gets no reply. Without a network, the client does nothing. Only
 * one attempt to connect runs at a time.
 *
 * A server in trouble can accept each connection and close it soon after. So after a short connection, the client waits
 * before step 1. The pause doubles with each short connection, up to a minute.
 */
export class SocketClient {
  private screen: SocketUi | undefined;
  private connection: MessageSocket | undefined;
  private connectedAt = 0;
  /** The last pause before a new connection. 0 if the connection before it was long enough. */
  private pauseMs = 0;
  private reconnection: ReturnType<typeof setTimeout> | undefined;
  private recovering = false;
  private thoroughRecovery: ReturnType<typeof setTimeout> | undefined;
  /** Whether the client has failed without asking the user, because the dialog couldn't be shown. */
  private hasFailedUnseen = false;
  private promptsShown = 0;

  private device = { id: '', version: '' };
  /**
   * The message token, which signs the account in on the message server. Undefined while a new token is being
   * requested.
   */
  private token: string | null | undefined;
  /** Whether the client has already replaced an expired token since the last heartbeat. */
  private hasRefreshed = false;
  private lastWhich = 0;
  private isCounting = false;
  /** Whether the number of unread messages may have changed since it was last requested. */
  private isCountOld = false;

  /** Connects to the server, and keeps the connection alive until `signal` is aborted. Further calls do nothing. */
  initialize(screen: SocketUi, signal?: AbortSignal): void {
    if (this.screen) return;
    this.screen = screen;
    const unfollow = [
      isOnline.subscribe((isOnline) => (isOnline ? this.ensureConnected() : this.disconnect())),
      isForeground.subscribe(() =>
        this.hasFailedUnseen ? this.retryFailedRecovery() : this.ensureConnected(),
      ),
    ];
    signal?.addEventListener('abort', () => {
      for (const stop of unfollow) stop();
      this.forgetFailures();
      this.disconnect();
      this.screen = undefined;
    });
  }

  /**
   * Sends a request and returns the reply. Never throws: if no reply comes, the result is an empty object, which reads
   * as code 0.
   */
  async send(type: SocketMessageType, fields: JsonObject = {}): Promise<JsonObject> {
    try {
      const reply = await this.exchange({ ...this.sender(), ...fields, czlx: type });
      logTitled(maskTokens({ czlx: type, ...reply }), 'WebSocket 消息响应');
      return reply;
    } catch (error) {
      log(`WebSocket 消息失败: ${type}: ${String(error)}`, 'warning');
      return {};
    }
  }

  /** Requests a message token for the current account. Returns whether the server has sent one. */
  async socketLogin({ shouldLogoutPrevious = false } = {}): Promise<boolean> {
    this.ensureConnected();
    const account = await knownAccounts.getCurrentAccount();
    if (shouldLogoutPrevious && account?.socket_msg_token) await this.send(SocketMessageType.socketLogout);
    this.token = undefined;
    if (account) await knownAccounts.saveMessageToken(account.user_id, '');

    const kvapptoken = account?.app_msg_token ?? '';
    const reply = await this.send(SocketMessageType.socketLogin, { xxtoken: undefined, kvapptoken });
    if (!isDone(reply)) return false;
    if (account) await this.useToken(text(reply.data), account.user_id);
    return true;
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
   * Forgets the failed attempts to reconnect, and closes the dialog about them. Also called when the user signs out.
   */
  forgetFailures(): void {
    clearTimeout(this.thoroughRecovery);
    this.thoroughRecovery = undefined;
    this.hasFailedUnseen = false;
    this.promptsShown = 0;
    this.screen?.dismissSocketReconnectFailed();
  }

  // --- Reconnecting ---

  private ensureConnected(): void {
    if (!this.connection) this.resume();
  }

  /** Connects again after the connection was lost. If the connection was short, waits first. */
  private reconnect(): void {
    const hasLasted = Date.now() - this.connectedAt >= LASTING_MS;
    this.pauseMs = hasLasted ? 0 : Math.min(Math.max(FIRST_PAUSE_MS, 2 * this.pauseMs), LONGEST_PAUSE_MS);
    if (hasLasted) this.resume();
    else this.reconnection = setTimeout(() => this.ensureConnected(), this.pauseMs);
  }

  private resume(): void {
    void this.recover(
      () => this.connect(),
      () => this.retryIn(RECOVER_MS),
    );
  }

  private retryIn(ms: number): void {
    this.thoroughRecovery ??= setTimeout(() => this.retryFailedRecovery(), ms);
  }

  private retryFailedRecovery(): void {
    clearTimeout(this.thoroughRecovery);
    this.thoroughRecovery = undefined;
    this.hasFailedUnseen = false;
    void this.recover(
      async () =>
        (await this.connect()) ||
        (preferences.getBool('is_login') && ((await this.connect()) || (await this.signInWithNewToken()))),
      () => this.askUser(t('连接恢复失败')),
    );
  }

  /**
   * Runs `attempt`, unless another attempt is running or there is no network. If it fails and the user is signed in,
   * `failed` is called.
   */
  private async recover(attempt: () => Promise<boolean>, failed: () => unknown): Promise<void> {
    if (!this.screen || this.recovering || !isOnline.peek()) return;
    this.recovering = true;
    let recovered = false;
    try {
      recovered = await attempt();
    } catch (error) {
      log(`WebSocket 恢复失败: ${String(error)}`, 'warning');
    }
    this.recovering = false;
    if (!recovered) socketLogged.publish('WebSocket 重连失败');

    const signedIn = preferences.getBool('is_login');
    // The new connection may already be lost again.
    if (recovered && this.connection) {
      this.forgetFailures();
      SocketEvent.connected.publish();
      if (signedIn) await this.requestUnreadCount();
    } else if (signedIn && isOnline.peek()) failed();
  }

  /**
   * Shows a dialog about the failed attempts. In the background, the client tries again every minute instead, and once
   * more when the app is visible again.
   */
  private askUser(reason: string): void {
    const attempt = this.promptsShown + 1;
    const isShown =
      isForeground.value &&
      this.screen?.showSocketReconnectFailed({
        attempt,
        escalate: attempt > PROMPTS_BEFORE_ESCALATION,
        reason,
        retry: () => this.retryFailedRecovery(),
      });
    if (isShown) this.promptsShown = attempt;
    else this.hasFailedUnseen = true;
    if (!isForeground.value) this.retryIn(LONGEST_PAUSE_MS);
  }

  // --- The connection ---

  /**
   * Opens a new connection, and signs in the account. Without an account, it signs in only the device. Returns whether
   * the server has accepted that.
   */
  private async connect(): Promise<boolean> {
    this.disconnect();
    this.token ||= (await knownAccounts.getCurrentAccount())?.socket_msg_token || null;
    this.device = { id: await deviceId(), version: (await host.app()).buildNumber || 'unknown' };
    const { MessageSocket: Socket } = await import('./socket_connection'); // loaded late, because its ciphers are large
    const connection = await Socket.connectSocket(settings.SOCKET_URL, this.headers(), (message) => {
      logTitled(maskTokens(message), 'WebSocket 收到监听消息');
      this.onMessageHandler(message);
    });
    this.connection = connection;
    this.connectedAt = Date.now();
    const heartbeat = setInterval(() => void this.sendHeartbeat(connection), HEARTBEAT_MS);
    connection.closeSignal.addEventListener('abort', () => {
      clearInterval(heartbeat);
      this.replaceConnection(connection);
    });
    const type = preferences.getBool('is_login') ? SocketMessageType.userLogin : SocketMessageType.sbLogin;
    return isDone(await this.send(type));
  }

  private disconnect(): void {
    const { connection } = this;
    this.connection = undefined;
    clearTimeout(this.reconnection);
    connection?.disconnect();
  }

  /** Replaces a connection that no longer works. Does nothing if the connection was already replaced. */
  private replaceConnection(connection: MessageSocket): void {
    if (this.connection !== connection) return;
    socketLogged.publish('WebSocket 连接已断开');
    this.disconnect();
    // If the connection is lost during an attempt, the attempt fails, and decides itself when the next one begins.
    if (!this.recovering) this.reconnect();
  }

  private async sendHeartbeat(connection: MessageSocket): Promise<void> {
    this.hasRefreshed = false;
    try {
      const reply = await this.exchange({ czlx: SocketMessageType.ping, ...this.sender() });
      socketLogged.publish(`WebSocket 心跳验证：${JSON.stringify(masked(reply))}`);
      const { code, czlx } = SocketAnswer.parse(reply);
      this.onMessageHandler(reply);
      // If the server replies but rejects the token, the connection still works.
      if (czlx === SocketMessageType.ping && (code === 1 || code === TOKEN_EXPIRED)) return;
    } catch (error) {
      socketLogged.publish(`WebSocket 心跳失败：${String(error)}`);
    }
    this.replaceConnection(connection);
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
      xxtoken: this.token,
    };
  }

  // --- Messages from the server ---

  private onMessageHandler(message: JsonObject): void {
    const { code, msg, czlx } = SocketAnswer.parse(message);
    if (code === 1) this.handleSuccess(czlx, message);
    else if (code === TOKEN_EXPIRED) {
      // After the user has signed out, the app must not sign in again. A server in trouble can reject each new token at
      // once. Then the client waits for the next heartbeat, which shows whether the token is valid.
      if (!preferences.getBool('is_login') || this.hasRefreshed) return;
      void this.recover(
        () => this.refreshToken(message),
        () => (this.connection ? this.askUser(msg || t('连接恢复失败')) : this.reconnect()),
      );
    } else if (msg && !QUIET.has(czlx)) this.screen?.toast(msg);
  }

  private handleSuccess(czlx: string, message: JsonObject): void {
    if (czlx === SocketMessageType.userLogin) this.forgetFailures();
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

  /**
   * Signs in with the token that the server has sent. If there is none, uses the last token. If that fails, requests a
   * new token.
   */
  private async refreshToken(message: JsonObject): Promise<boolean> {
    this.hasRefreshed = true;
    const issued = text(message.xxtoken);
    if (!issued) logTitled(message, 'WebSocket token refresh missing xxtoken', 'error');
    const account = await knownAccounts.getCurrentAccount();
    const token = issued || account?.socket_msg_token || this.token;
    if (token) {
      await this.useToken(token, account?.user_id);
      if (isDone(await this.send(SocketMessageType.userLogin))) return true;
    }
    return this.signInWithNewToken();
  }

  private async signInWithNewToken(): Promise<boolean> {
    // Without a connection, the client can't request a new token. So it keeps the old token, which may still be valid.
    if (!this.connection || !(await this.socketLogin({ shouldLogoutPrevious: true }))) return false;
    return isDone(await this.send(SocketMessageType.userLogin));
  }

  /** Stores the token for its account. The client uses it only if this is still the current account. */
  private async useToken(token: string, userId = ''): Promise<void> {
    await knownAccounts.saveMessageToken(userId, token);
    const current = await knownAccounts.getCurrentAccount();
    if ((current?.user_id ?? '') === userId) this.token = token;
  }
}

const isDone = (reply: JsonObject): boolean => int(reply.code) === 1;

export const socketClient = new SocketClient();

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

/** What the socket needs of the screen. */
export interface SocketUi {
  /** Shows a message of the server for a moment. */
  toast(text: string): void;
  /** Puts a message among the device's notifications. */
  showNotification(message: JsonObject): void;
  /** Lets the user try again; answers whether they see it now. */
  showSocketReconnectFailed(failure: SocketReconnectFailure): boolean;
  dismissSocketReconnectFailed(): void;
}
export interface SocketReconnectFailure {
  /** Counts from 1 since the socket worked last. */
  readonly attempt: number;
  /** So many attempts have failed that signing in anew may help. */
  readonly escalate: boolean;
  readonly reason: string;
  readonly retry: () => void;
}

const HEARTBEAT_MS = 59_000;
const RECOVER_MS = 5_000;
const PROMPTS_BEFORE_ESCALATION = 3;
const TOKEN_EXPIRED = -2;

const CHANGES_UNREAD_COUNT: ReadonlySet<string> = new Set([
  SocketMessageType.socketLogin,
  SocketMessageType.userLogin,
  SocketMessageType.sendOne3,
  SocketMessageType.sendOne2,
  SocketMessageType.sendMany3,
]);
/** Nobody asked for these, so nobody hears of their failure. */
const QUIET: ReadonlySet<string> = new Set([
  SocketMessageType.ping,
  SocketMessageType.socketLogout,
  SocketMessageType.messageUnreadCount,
]);

/** The chat that a pushed message belongs to. */
const Chat = record({ data: record({ hhlx: int }) });
const SINGLE = 3;
const GROUP = 4;

/**
 * The app's one line to the message server. It keeps itself alive:
 *
 * - recovering: connects and signs in. At the start, when the line breaks or a heartbeat stays without an answer, and
 *   when the network is back or the app in front again without a line.
 * - connected: when that worked.
 * - waiting: when it failed; after 5 s a thorough recovery begins, which also gets a new message token.
 * - at rest: when that failed too, and the user is asked; and without a network.
 *
 * One recovery runs at a time; a call for another one meanwhile does nothing.
 */
export class SocketClient {
  private screen: SocketUi | undefined;
  private connection: MessageSocket | undefined;
  private recovering = false;
  private thoroughRecovery: ReturnType<typeof setTimeout> | undefined;
  /** The reason to show the user; empty once it was shown. */
  private promptReason = '';
  private promptsShown = 0;

  private device = { id: '', version: '' };
  /** Signs the account in on a connection; left out while another one is fetched. */
  private token: string | null | undefined;
  private lastWhich = 0;

  /** Starts the line, once in a run of the app. */
  initialize(screen: SocketUi, signal?: AbortSignal): void {
    if (this.screen) return;
    this.screen = screen;
    const unfollow = [
      isOnline.subscribe((isOnline) => (isOnline ? this.ensureConnected() : this.disconnect())),
      isForeground.subscribe((isInFront) => {
        if (!isInFront) return;
        this.ensureConnected();
        this.showReconnectFailed();
      }),
    ];
    signal?.addEventListener('abort', () => {
      for (const stop of unfollow) stop();
      this.forgetFailures();
      this.disconnect();
      this.screen = undefined;
    });
  }

  /** Sends a request. It never fails: without an answer the reply is empty, which reads as code 0. */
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

  /** Gets a message token for the current account; answers whether the server gave one. */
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

  /** Asks for the number of unread messages. Without an answer the last one stands. */
  async requestUnreadCount(): Promise<void> {
    const reply = await this.send(SocketMessageType.messageUnreadCount);
    if (isDone(reply)) SocketEvent.messageUnreadCount.publish(int(reply.data));
  }

  /** Forgets that recoveries have failed. A sign-out does this too. */
  forgetFailures(): void {
    clearTimeout(this.thoroughRecovery);
    this.thoroughRecovery = undefined;
    this.promptReason = '';
    this.promptsShown = 0;
    this.screen?.dismissSocketReconnectFailed();
  }

  // --- Recovery ---

  private ensureConnected(): void {
    if (!this.connection) this.resume();
  }

  private resume(): void {
    void this.recover(
      () => this.connect(),
      () => (this.thoroughRecovery ??= setTimeout(() => this.retryFailedRecovery(), RECOVER_MS)),
    );
  }

  private retryFailedRecovery(): void {
    clearTimeout(this.thoroughRecovery);
    this.thoroughRecovery = undefined;
    this.promptReason = '';
    void this.recover(
      async () =>
        (await this.connect()) ||
        (preferences.getBool('is_login') && ((await this.connect()) || (await this.signInWithNewToken()))),
      () => this.askUser(t('连接恢复失败')),
    );
  }

  /** Runs one attempt at a time, and none without a network. `failed` runs afterwards if a user is signed in. */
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
    // The line may have broken again meanwhile.
    if (recovered && this.connection) {
      this.forgetFailures();
      SocketEvent.connected.publish();
      if (signedIn) await this.requestUnreadCount();
    } else if (signedIn && isOnline.peek()) failed();
  }

  private askUser(reason: string): void {
    this.promptReason = reason;
    this.showReconnectFailed();
  }

  /** Shows it when the user can see it, at the latest when the app is in front again. */
  private showReconnectFailed(): void {
    if (!this.promptReason || !isForeground.value || !preferences.getBool('is_login')) return;
    const attempt = this.promptsShown + 1;
    const shown = this.screen?.showSocketReconnectFailed({
      attempt,
      escalate: attempt > PROMPTS_BEFORE_ESCALATION,
      reason: this.promptReason,
      retry: () => this.retryFailedRecovery(),
    });
    if (!shown) return;
    this.promptsShown = attempt;
    this.promptReason = '';
  }

  // --- The line ---

  /** Opens a new line and signs the account in on it, or the device alone; answers whether the server took that. */
  private async connect(): Promise<boolean> {
    this.disconnect();
    this.token ||= (await knownAccounts.getCurrentAccount())?.socket_msg_token || null;
    this.device = { id: await deviceId(), version: (await host.app()).buildNumber || 'unknown' };
    const { MessageSocket: Socket } = await import('./socket_connection'); // its ciphers are large
    const connection = await Socket.connectSocket(settings.SOCKET_URL, this.headers(), (message) => {
      logTitled(maskTokens(message), 'WebSocket 收到监听消息');
      this.onMessageHandler(message);
    });
    this.connection = connection;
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
    connection?.disconnect();
  }

  /** Replaces a line that is of no use any more, unless that has happened already. */
  private replaceConnection(connection: MessageSocket): void {
    if (this.connection !== connection) return;
    socketLogged.publish('WebSocket 连接已断开');
    this.disconnect();
    this.resume();
  }

  private async sendHeartbeat(connection: MessageSocket): Promise<void> {
    try {
      const reply = await this.exchange({ czlx: SocketMessageType.ping, ...this.sender() });
      socketLogged.publish(`WebSocket 心跳验证：${JSON.stringify(masked(reply))}`);
      const { code, czlx } = SocketAnswer.parse(reply);
      this.onMessageHandler(reply);
      // A server that asks for another token is alive too.
      if (czlx === SocketMessageType.ping && (code === 1 || code === TOKEN_EXPIRED)) return;
    } catch (error) {
      socketLogged.publish(`WebSocket 心跳失败：${String(error)}`);
    }
    this.replaceConnection(connection);
  }

  private async exchange(message: JsonObject): Promise<JsonObject> {
    if (!this.connection) throw new Error('未连接到服务器');
    // The clock alone would give two requests of one moment the same reply.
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

  /** What every message tells of the sender. */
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

  // --- What the server says by itself ---

  private onMessageHandler(message: JsonObject): void {
    const { code, msg, czlx } = SocketAnswer.parse(message);
    if (code === 1) this.handleSuccess(czlx, message);
    else if (code === TOKEN_EXPIRED) {
      // Who has signed out stays out.
      if (!preferences.getBool('is_login')) return;
      void this.recover(
        () => this.refreshToken(message),
        () => (this.connection ? this.askUser(msg || t('连接恢复失败')) : this.resume()),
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

  /** Signs in with the token that the server names, else with the last one, else with a new one. */
  private async refreshToken(message: JsonObject): Promise<boolean> {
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
    // If it was the line that failed, the token may still be good.
    if (!this.connection || !(await this.socketLogin({ shouldLogoutPrevious: true }))) return false;
    return isDone(await this.send(SocketMessageType.userLogin));
  }

  /** Keeps the token with its account, and uses it if that one is still in use. */
  private async useToken(token: string, userId = ''): Promise<void> {
    await knownAccounts.saveMessageToken(userId, token);
    const current = await knownAccounts.getCurrentAccount();
    if ((current?.user_id ?? '') === userId) this.token = token;
  }
}

const isDone = (reply: JsonObject): boolean => int(reply.code) === 1;

export const socketClient = new SocketClient();

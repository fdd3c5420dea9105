import { md5Encrypt } from '#/base/crypto';
import { deviceId } from '#/base/device_info';
import { LOG, masked } from '#/base/log';
import { int, record, type Source, text } from '#/base/record';
import { settings } from '#/base/settings';
import { t } from '#/base/texts';
import { SocketEvent, SocketLogEvent } from '#/base/topics';
import { appName, HEADERS } from '#/base/wire_names';
import { inFront, online } from '#/platform/device';
import { host } from '#/platform/host';
import { KVStorage, LoginUserDao } from '#/storage';
import { ImWebSocket } from './socket_connection';
import { forLog, RespObjectWs, SocketMessageType } from './socket_message';

/** What the socket needs of the screen. */
export interface SocketScreen {
  /** Says in passing what the server has to say. */
  toast(text: string): void;
  /** Puts a message among the device's notifications. */
  showNotification(message: Source): void;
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
const TOKEN_IS_OVER = -2;

const NEWS_OF_UNREAD: ReadonlySet<string> = new Set([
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

/** The kind of chat that a pushed message belongs to. */
const Chat = record({ data: record({ hhlx: int }) });

/**
 * The app's one line to the message server, which keeps itself alive:
 *
 *     at rest ──start, network back, app in front──▶ recovering ──▶ connected
 *                                                        ▲ │            │
 *                     at once, when the line breaks ─────┼─┼────────────┘
 *                                                        │ ▼
 *                        after 5 s, and more thoroughly ─┴─ failed ──again──▶ at rest, and the user is asked
 */
export class WsClient {
  private screen: SocketScreen | undefined;
  private connection: ImWebSocket | undefined;
  private recovery: Promise<boolean> | undefined;
  private recoveryTimer: ReturnType<typeof setTimeout> | undefined;
  /** Why the user is to be asked, until they have been. */
  private promptReason: string | undefined;
  private promptsShown = 0;

  private device = { id: '', version: '' };
  /** Signs the account in on every new connection. None while another one is fetched. */
  private token: string | null | undefined;
  private lastWhich = 0;

  /** Starts the line, once in a run of the app. */
  async initialize(screen: SocketScreen, until?: AbortSignal): Promise<void> {
    if (this.screen) return;
    this.screen = screen;
    this.token = (await LoginUserDao.getCurrentLoginUser())?.socket_msg_token || null;
    const unfollow = [
      online.subscribe((isOnline) => (isOnline ? this.ensureForegroundReady() : this.disconnect())),
      inFront.subscribe((isInFront) => {
        if (!isInFront) return;
        this.ensureForegroundReady();
        this.showPrompt();
      }),
    ];
    until?.addEventListener('abort', () => {
      for (const stop of unfollow) stop();
      this.clearRecoveryFailureState();
      this.disconnect();
    });
  }
}

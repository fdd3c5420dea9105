import {
  aesDecrypt,
  aesEncrypt,
  decryptWithPublicKeyInChunks,
  encryptWithPublicKeyInChunks,
} from '#/base/ciphers';
import { parseJson } from '#/base/json';
import { log } from '#/base/log';
import { isJsonObject, type JsonObject, text } from '#/base/record';
import { type Headers, host } from '#/platform/host';

const CONNECT_MS = 10_000;
const REPLY_MS = 10_000;

interface Waiting {
  readonly reply: Promise<JsonObject>;
  readonly answer: (reply: JsonObject) => void;
  readonly fail: (error: Error) => void;
}

/**
 * One connection to the message server. Passes each reply to the caller of its request, and all other messages to
 * `push`.
 */
export class MessageSocket {
  private readonly waiting = new Map<string, Waiting>();
  private readonly end = new AbortController();
  /** Aborted when the connection ends, no matter which side has closed it. */
  readonly closeSignal = this.end.signal;

  static async connectSocket(
    url: string,
    headers: Headers,
    push: (message: JsonObject) => void,
  ): Promise<MessageSocket> {
    return new MessageSocket(await host.openSocket({ url, headers, connectMs: CONNECT_MS }), push);
  }

  private constructor(
    private readonly socket: number,
    private readonly push: (message: JsonObject) => void,
  ) {
    host.listen((event) => {
      if (!('socket' in event) || event.socket !== socket) return;
      if (event.type === 'socket-text') this.receiveMessage(event.text);
      else this.handleClose();
    }, this.closeSignal);
  }

  /**
   * Sends a message, and returns the reply that has the same `which`. Throws if no reply comes in time, or if the
   * connection ends.
   */
  async request(message: JsonObject): Promise<JsonObject> {
    const frame = encryptMessage(message);
    const which = text(message.which);
    const { reply } = this.waiting.get(which) ?? this.expect(which);
    host.sendToSocket({ socket: this.socket, text: frame }).catch(() => this.handleClose());
    return reply;
  }

  disconnect(): void {
    this.handleClose();
    host.closeSocket({ socket: this.socket }).catch((error: unknown) => log(error, 'warning'));
  }

  private expect(which: string): Waiting {
    let settle!: Pick<Waiting, 'answer' | 'fail'>;
    const reply = new Promise<JsonObject>((answer, fail) => {
      settle = { answer, fail };
    });
    const limit = setTimeout(() => settle.fail(new Error('发送消息超时')), REPLY_MS);
    const waiting = {
      ...settle,
      reply: reply.finally(() => {
        clearTimeout(limit);
        this.waiting.delete(which);
      }),
    };
    this.waiting.set(which, waiting);
    return waiting;
  }

  private receiveMessage(frame: string): void {
    let message: JsonObject;
    try {
      message = decryptMessage(frame);
    } catch (error) {
      return log(`WebSocket 消息解码错误: ${String(error)}`, 'warning');
    }
    const waiting = this.waiting.get(text(message.which));
    if (waiting) waiting.answer(message);
    else this.push(message);
  }

  private handleClose(): void {
    this.end.abort();
    for (const { fail } of this.waiting.values()) fail(new Error('通道已关闭'));
  }
}

const encryptMessage = (message: JsonObject): string =>
  encryptWithPublicKeyInChunks(aesEncrypt(JSON.stringify(message)));

/** Throws if the text isn't a valid message of the server. */
function decryptMessage(frame: string): JsonObject {
  const message = parseJson(aesDecrypt(decryptWithPublicKeyInChunks(frame)));
  if (!isJsonObject(message)) throw new Error('Not a message');
  return message;
}

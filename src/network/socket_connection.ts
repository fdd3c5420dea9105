import {
  aesDecrypt,
  aesEncrypt,
  decryptWithPublicKeyInChunks,
  encryptWithPublicKeyInChunks,
} from '#/base/ciphers';
import { parseJson } from '#/base/json';
import { LOG } from '#/base/log';
import { isSource, type Source, text } from '#/base/record';
import { type Headers, host } from '#/platform/host';

const CONNECT_MS = 10_000;
const REPLY_MS = 10_000;

interface Waiting {
  readonly reply: Promise<Source>;
  readonly answer: (reply: Source) => void;
  readonly fail: (error: Error) => void;
}

/** One connection to the message server: a reply goes to its request, everything else is a push. */
export class MessageSocket {
  private readonly waiting = new Map<string, Waiting>();
  private readonly end = new AbortController();
  /** Aborted when the connection is over, whoever ended it. */
  readonly closed = this.end.signal;

  static async connectSocket(
    url: string,
    headers: Headers,
    push: (message: Source) => void,
  ): Promise<MessageSocket> {
    return new MessageSocket(await host.openSocket({ url, headers, connectMs: CONNECT_MS }), push);
  }

  private constructor(
    private readonly socket: number,
    private readonly push: (message: Source) => void,
  ) {
    host.listen((event) => {
      if (!('socket' in event) || event.socket !== socket) return;
      if (event.type === 'socket-text') this.receiveMessage(event.text);
      else this.over();
    }, this.closed);
  }

  /** Answers the reply with the same `which`; fails when there is none in time, or can't be any more. */
  async ask(message: Source): Promise<Source> {
    const frame = seal(message);
    const which = text(message.which);
    const { reply } = this.waiting.get(which) ?? this.expect(which);
    host.sendToSocket({ socket: this.socket, text: frame }).catch(() => this.over());
    return reply;
  }

  disconnect(): void {
    this.over();
    host.closeSocket({ socket: this.socket }).catch((error: unknown) => LOG(error, 'warning'));
  }

  private expect(which: string): Waiting {
    let settle!: Pick<Waiting, 'answer' | 'fail'>;
    const reply = new Promise<Source>((answer, fail) => {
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
    let message: Source;
    try {
      message = open(frame);
    } catch (error) {
      return LOG(`WebSocket 消息解码错误: ${String(error)}`, 'warning');
    }
    const waiting = this.waiting.get(text(message.which));
    if (waiting) waiting.answer(message);
    else this.push(message);
  }

  private over(): void {
    this.end.abort();
    for (const { fail } of this.waiting.values()) fail(new Error('通道已关闭'));
  }
}

const seal = (message: Source): string => encryptWithPublicKeyInChunks(aesEncrypt(JSON.stringify(message)));

/** Fails for whatever the server can't have written. */
function open(frame: string): Source {
  const message = parseJson(aesDecrypt(decryptWithPublicKeyInChunks(frame)));
  if (!isSource(message)) throw new Error('Not a message');
  return message;
}

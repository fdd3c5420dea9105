/*
 * Runs the message server on the upgrade requests of an existing HTTP server. A connection must
 * first prove itself in the headers of its handshake, and then gets a line that remembers its
 * device and, once known, its account. Each frame is decrypted, logged, checked and passed to an
 * operation, and the answer goes back encrypted with the message's own id. Pushes take the same
 * way out, but start from the server and find their receivers through the lines.
 */
import type { IncomingMessage, Server } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import { aesDecrypt, aesEncrypt, md5, type ServerKey } from './ciphers';
import { type Fields, type Line, openOperations, operations } from './endpoints/messages/messages';
import { toHardData } from './hard_data';
import { done, refused, type Reply } from './reply';
import type { World } from './world';

/**
 * `key` and `aesKey` are the outer and inner layer of the encryption of messages. The other two
 * only go into the proof of the handshake.
 */
interface Secrets {
  readonly key: ServerKey;
  readonly aesKey: string;
  readonly verifySalt: string;
  readonly socketSecret: string;
}

/** An error handler for connections. It does nothing, but an error without a handler would end the process. */
const endsByItself = () => undefined;

/** The message server: a WebSocket server whose requests, replies and pushes are encrypted. */
export class MessageServer {
  /** The messages from apps, oldest first. */
  readonly log: Fields[] = [];
  /** Whether the server ignores heartbeats. */
  dropHeartbeats = false;
  /**
   * Has no server of its own, so that `connect` can check the headers before the handshake is
   * completed.
   */
  private readonly sockets = new WebSocketServer({ noServer: true });
  /**
   * The open connections. An entry is added after the handshake and removed by the socket's close
   * event.
   */
  private readonly lines = new Map<WebSocket, Line>();
  private closing: ReturnType<typeof setInterval> | undefined;

  constructor(
    server: Server,
    private readonly world: World,
    private readonly secrets: Secrets,
  ) {
    server.on('upgrade', (request, socket, head) => this.connect(request, socket, head));
  }

  /** Sends a push message to all connections. With `uid`, only the connections of this account get it. */
  push(czlx: string, data: unknown, uid?: number): void {
    // A connection without an account gets only the pushes that have no `uid`.
    for (const [socket, { account }] of this.lines)
      if (uid === undefined || account?.uid === uid) this.send(socket, { ...done, czlx, data });
  }

  /** Tells all apps that their message tokens have expired, although the tokens are still valid. */
  rejectTokens(): void {
    for (const socket of this.lines.keys())
      this.send(socket, { ...refused('消息令牌已过期', -2), czlx: 'zhlogin' });
  }

  /** Closes all connections. */
  closeAll(): void {
    for (const socket of this.lines.keys()) socket.close();
  }

  /** Closes all connections every `ms` milliseconds, until it is called without `ms`. */
  closeEvery(ms?: number): void {
    // Clears the old timer first, so that there is never more than one.
    clearInterval(this.closing);
    if (ms !== undefined) this.closing = setInterval(() => this.closeAll(), ms);
  }

  /**
   * The timer must go too, because a running interval keeps the process alive. `terminate` cuts
   * the connections without waiting for the apps to answer a close frame.
   */
  stop(): void {
    this.closeEvery();
    for (const socket of this.lines.keys()) socket.terminate();
  }

  private connect(request: IncomingMessage, stream: Duplex, head: Buffer): void {
    // Attached before anything is written, because the app can drop the connection during the
    // handshake too.
    stream.on('error', endsByItself);
    const fault = this.faultOf(request);
    if (fault) {
      console.error(`sandbox: web-socket: ${fault}`);
      // An upgrade event comes with the bare stream and no response object, so the HTTP reply is
      // written by hand.
      stream.end(`HTTP/1.1 403 Forbidden\r\nconnection: close\r\n\r\n${fault}`);
      return;
    }
    const device = String(request.headers['korvan-deviceid']);
    this.sockets.handleUpgrade(request, stream, head, (socket) => {
      // The line starts without an account. Until one is set, only the open operations answer.
      const line: Line = { device };
      this.lines.set(socket, line);
      socket.on('error', endsByItself);
      socket.on('close', () => this.lines.delete(socket));
      socket.on('message', (frame: Buffer) => this.take(socket, line, frame.toString()));
    });
  }

  private faultOf({ headers }: IncomingMessage): string | undefined {
    // The names are in lower case because Node stores header names that way. Their order must
    // match the variables on the left.
    const [id, type, version, proof, app] = [
      'deviceid',
      'devicetype',
      'versioncode',
      'verifymd5',
      'appname',
    ].map((name) => headers[`korvan-${name}`]?.toString());
    const { verifySalt, socketSecret } = this.secrets;
    if (!id || !version) return 'the header Korvan-DeviceID or Korvan-VersionCode is missing';
    if (type !== 'android') return `Korvan-DeviceType is "${type}", not "android"`;
    if (app !== 'korvan' && app !== 'sorvi') return `there is no app with the Korvan-AppName "${app}"`;
    // The parts are joined without separators, so their order matters: device "d1" with version
    // "7" gives "d1android7", followed by the salt and the socket secret.
    return proof === md5(`${id}${type}${version}${verifySalt}${socketSecret}`)
      ? undefined
      : 'Korvan-verifymd5 is not the MD5 of device id, device type, version code, salt and socket secret';
  }

  private take(socket: WebSocket, line: Line, frame: string): void {
    let fields: Fields;
    try {
      // Undoes `send` in reverse: first the outer layer, then AES, then JSON.
      fields = JSON.parse(aesDecrypt(this.secrets.key.open(frame), this.secrets.aesKey)) as Fields;
    } catch (error) {
      console.error(`sandbox: web-socket: a message can't be read: ${String(error)}`);
      // No reply is possible, because the id that it would have to repeat can't be read.
      return;
    }
    // Logged before the next check, so that the log also has the heartbeats that get no reply.
    this.log.push(fields);
    const { czlx, which } = fields;
    if (czlx === 'ping' && this.dropHeartbeats) return;
    // `czlx` and `which` come last, so they override fields of the same name in the answer. The
    // app gets back exactly the values that it sent.
    this.send(socket, { ...this.answer(fields, line), czlx, which });
  }

  /**
   * The order of the checks decides the answer: first the basic fields, then the token, then
   * whether the operation exists, and last whether the line has an account.
   */
  private answer(fields: Fields, line: Line): Reply {
    const czlx = String(fields.czlx);
    const fault = baseFault(fields, line);
    if (fault) {
      console.error(`sandbox: web-socket: ${czlx}: ${fault}`);
      return refused(fault);
    }
    const renewal = this.world.messageTokens.renewal(fields.xxtoken);
    // `tuilogin` is exempt, so it still reaches its operation when the token needs a renewal.
    if (renewal && czlx !== 'tuilogin') return { ...refused('消息令牌已过期', -2), ...renewal };

    const open = openOperations[czlx];
    // Open operations get the whole line and work without an account. The others get only the
    // account.
    if (open) return open(this.world, fields, line);
    const operation = operations[czlx];
    if (!operation) {
      console.error(
        `sandbox: there is no operation ${czlx} yet: it is one row in sandbox/endpoints/messages.ts`,
      );
      return refused(`there is no operation ${czlx}`);
    }
    return line.account ? operation(this.world, fields, line.account) : refused('请先登录');
  }

  private send(socket: WebSocket, message: object): void {
    const { key, aesKey } = this.secrets;
    socket.send(
      key.seal(aesEncrypt(JSON.stringify(message, this.world.isHard ? toHardData : undefined), aesKey)),
    );
  }
}

/** Returns what is wrong with the fields that every message needs, or undefined. */
function baseFault({ which, sbtoken, sblx, sbxx, appxx }: Fields, { device }: Line): string | undefined {
  if (typeof which !== 'string' || which === '') return 'the message has no id in the field which';
  // Ties each message to the device that was proven in the handshake.
  if (sbtoken !== device) return 'sbtoken is not the device of the handshake';
  if (sblx !== 'android' || typeof appxx !== 'string') return 'sblx or appxx is missing';
  // Compared as a whole text, so the order of the parts counts. For device "d1" it is
  // "deviceId=d1&systemName=Android&deviceType=android".
  const about = `deviceId=${device}&systemName=Android&deviceType=android`;
  return sbxx === about ? undefined : `sbxx is "${String(sbxx)}", not "${about}"`;
}

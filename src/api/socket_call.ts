import { type FieldReader, type JsonObject, record } from '#/base/record';
import { sleep } from '#/base/sleep';
import { SocketEvent } from '#/base/topics';
import { socketClient } from '#/network/socket';
import { SocketAnswer, type SocketMessageType } from '#/network/socket_message';

interface SocketCallSpec<Args extends unknown[], Result> {
  /** What the server gets for the caller's arguments. */
  readonly fields?: (...args: Args) => JsonObject;
  /** Reads the whole answer; without it the caller learns whether the server has done it. */
  readonly reply?: (json: JsonObject) => Result;
}

/** An operation of the message server as a function. It never fails: without an answer, the reply has code 0. */
export const socketCall =
  <Args extends unknown[] = [], Result = boolean>(
    type: SocketMessageType,
    { fields, reply: read }: SocketCallSpec<Args, Result> = {},
  ) =>
  async (...args: Args): Promise<Result> => {
    const reply = await socketClient.send(type, fields?.(...args));
    return read ? read(reply) : ((SocketAnswer.parse(reply).code === 1) as Result);
  };

/** An answer with its data. */
export const socketAnswer = <Data>(data: FieldReader<Data>) => record({ ...SocketAnswer.fields, data });

/** So long may the line take until it is up. */
const LINE_MS = 5000;

/** For what a page shows: while the line isn't up yet, the question goes again as soon as it is. */
export async function whenConnected<Answer extends { readonly code: number }>(
  ask: () => Promise<Answer>,
): Promise<Answer> {
  const answer = await ask();
  if (answer.code === 1) return answer;
  const up = new AbortController();
  SocketEvent.connected.subscribe(() => up.abort(), up.signal);
  await sleep(LINE_MS, up.signal);
  up.abort();
  return ask();
}

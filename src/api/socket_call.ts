import { type FieldReader, type JsonObject, record } from '#/base/record';
import { sleep } from '#/base/sleep';
import { SocketEvent } from '#/base/topics';
import { socketClient } from '#/network/socket';
import { SocketAnswer, type SocketMessageType } from '#/network/socket_message';

interface SocketCallSpec<Args extends unknown[], Result> {
  /** Converts the caller's arguments to the fields of the request. By default, the request has no fields. */
  readonly fields?: (...args: Args) => JsonObject;
  /**
   * Converts the JSON of the reply to the result. By default the call returns whether the server has replied with code
   * 1.
   */
  readonly reply?: (json: JsonObject) => Result;
}

/**
 * Creates a function that sends a request to the message server. It never throws: if there is no reply, the code is 0.
 */
export const socketCall =
  <Args extends unknown[] = [], Result = boolean>(
    type: SocketMessageType,
    { fields, reply: read }: SocketCallSpec<Args, Result> = {},
  ) =>
  async (...args: Args): Promise<Result> => {
    const reply = await socketClient.send(type, fields?.(...args));
    return read ? read(reply) : ((SocketAnswer.parse(reply).code === 1) as Result);
  };

/** Creates the schema of a reply that contains `data`. */
export const socketAnswer = <Data>(data: FieldReader<Data>) => record({ ...SocketAnswer.fields, data });

/** How long to wait for the connection. */
const LINE_MS = 5000;

/**
 * Sends a request for data that a page shows. If the request fails, waits for the connection, but no longer than
 * `LINE_MS`. Then sends the request again.
 */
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

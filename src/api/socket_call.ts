import { type Field, record, type Source } from '#/base/record';
import { wsClient } from '#/network/socket';
import { RespObjectWs, type SocketMessageType } from '#/network/socket_message';

interface SocketCallSpec<Args extends unknown[], Result> {
  /** What the server gets for the caller's arguments. */
  readonly fields?: (...args: Args) => Source;
  /** Reads the whole answer; without it the caller learns whether the server has done it. */
  readonly reply?: (json: Source) => Result;
}

/** An operation of the message server as a function. It never fails: without an answer, the reply has code 0. */
export const socketCall =
  <Args extends unknown[] = [], Result = boolean>(
    type: SocketMessageType,
    { fields, reply: read }: SocketCallSpec<Args, Result> = {},
  ) =>
  async (...args: Args): Promise<Result> => {
    const reply = await wsClient.send(type, fields?.(...args));
    return read ? read(reply) : ((RespObjectWs.of(reply).code === 1) as Result);
  };

/** An answer with its data. */
export const answer = <Data>(data: Field<Data>) => record({ ...RespObjectWs.fields, data });

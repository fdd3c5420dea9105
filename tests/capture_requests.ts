import { vi } from 'vitest';
import { int, type JsonObject } from '#/base/record';
import * as client from '#/network/client';
import { formParts } from '#/network/multipart';
import type { ApiRequest, Reply } from '#/network/request';
import * as currentAccount from '#/storage/current_account';

/** Returns what a call sends: its path, then its fields in the order of the form. The server replies with `json`. */
export async function captureRequests(
  run: () => Promise<unknown>,
  json: JsonObject | Promise<JsonObject> = {},
): Promise<string> {
  const sent: string[] = [];
  const send = async ({ path, fields }: ApiRequest): Promise<Reply> => {
    const shown = formParts(fields).map(
      ([name, value]) => `${name}=${typeof value === 'string' ? value : value.name}`,
    );
    sent.push([path, ...shown].join(' '));
    const answer: JsonObject = { code: 1, ...(await json) };
    return { code: int(answer.code), msg: '', json: answer, headers: [] };
  };
  const module: { readonly send: unknown } = client;
  const server = vi.spyOn(module, 'send', 'get').mockReturnValue(send);
  const account = vi.spyOn(currentAccount, 'uid').mockResolvedValue('1');
  await run().finally(() => {
    server.mockRestore();
    account.mockRestore();
  });
  return sent.join('\n');
}

/** Returns how a call reads the reply `json`. */
export async function readReply<T>(run: () => Promise<T>, json: JsonObject): Promise<T> {
  let result: T;
  await captureRequests(async () => (result = await run()), json);
  return result!;
}

import { vi } from 'vitest';
import { int, type Source } from '#/base/record';
import { partsOf } from '#/network/form';
import type { ApiRequest, Reply } from '#/network/request';
import * as road from '#/network/road';
import * as currentAccount from '#/storage/current_account';

/** What a call sends: its path, then its fields in the order of the form. The server's answer is `json`. */
export async function sentBy(
  run: () => Promise<unknown>,
  json: Source | Promise<Source> = {},
): Promise<string> {
  const sent: string[] = [];
  const send = async ({ path, fields }: ApiRequest): Promise<Reply> => {
    const shown = partsOf(fields).map(
      ([name, value]) => `${name}=${typeof value === 'string' ? value : value.name}`,
    );
    sent.push([path, ...shown].join(' '));
    const answer: Source = { code: 1, ...(await json) };
    return { code: int(answer.code), msg: '', json: answer, headers: [] };
  };
  const module: { readonly send: unknown } = road;
  const server = vi.spyOn(module, 'send', 'get').mockReturnValue(send);
  const account = vi.spyOn(currentAccount, 'uid').mockResolvedValue('1');
  await run().finally(() => {
    server.mockRestore();
    account.mockRestore();
  });
  return sent.join('\n');
}

/** What a call makes of the server's answer `json`. */
export async function readBy<T>(run: () => Promise<T>, json: Source): Promise<T> {
  let result: T;
  await sentBy(async () => (result = await run()), json);
  return result!;
}

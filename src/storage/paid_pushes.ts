import { isJsonObject, type JsonObject, text } from '#/base/record';
import { host } from '#/platform/host';
import * as currentAccount from './current_account';
import { withFallback } from './with_fallback';

// Domain pushes (transfers to another account) that the user has paid for in the payment app, or may have paid for.
// They are kept until the server reports that the push has ended.

/** `receipt` is the payment app's proof of the payment. Undefined if there is none. */
export interface PaidPush {
  readonly id: string;
  readonly receipt?: JsonObject;
}

const nameOf = (uid: string): string => `paid_pushes_${uid}`;

async function read(uid: string): Promise<readonly PaidPush[]> {
  const stored: unknown = JSON.parse((await host.readSecret({ name: nameOf(uid) })) ?? '[]');
  const pushes = Array.isArray(stored) ? stored.filter(isJsonObject) : [];
  return pushes.map(({ id, receipt }) => ({ id: text(id), ...(isJsonObject(receipt) && { receipt }) }));
}

/** The paid pushes of the current account. */
export const all = (): Promise<readonly PaidPush[]> =>
  withFallback('读取已支付PUSH失败', [], async () => read(await currentAccount.uid()));

let changing: Promise<unknown> = Promise.resolve();

function change(to: (pushes: readonly PaidPush[]) => readonly PaidPush[]): Promise<void> {
  const changed = changing.then(() =>
    withFallback('保存已支付PUSH失败', undefined, async () => {
      const uid = await currentAccount.uid();
      const pushes = to(await read(uid));
      await host.writeSecret({ name: nameOf(uid), value: pushes.length > 0 ? JSON.stringify(pushes) : null });
    }),
  );
  changing = changed;
  return changed;
}

export const keep = (push: PaidPush): Promise<void> =>
  change((pushes) => [...pushes.filter(({ id }) => id !== push.id), push]);

export const forget = (...ids: readonly string[]): Promise<void> =>
  change((pushes) => pushes.filter(({ id }) => !ids.includes(id)));

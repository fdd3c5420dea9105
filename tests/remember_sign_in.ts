import { currentAccount, knownAccounts, preferences } from '#/storage';
import type { Sandbox } from '../sandbox/sandbox';

/** Stores the same data on the device as a sign-in, with a valid message token. Returns the user id. */
export async function rememberSignIn({ world }: Sandbox, account = world.trader): Promise<string> {
  const userId = String(account.uid);
  const appMsgToken = world.appToken(account);
  await knownAccounts.add({ userId, email: '', appMsgToken, suid: '', kfappid: '' });
  await knownAccounts.saveMessageToken(userId, world.messageTokens.issue(account));
  await currentAccount.update(userId);
  await preferences.setBool('is_login', true);
  return userId;
}

import { KVStorage, LoginUidDao, LoginUserDao } from '#/storage';
import type { Sandbox } from '../sandbox/sandbox';

/** Leaves on the device what a sign-in does, with a valid message token; answers the user id. */
export async function rememberSignIn({ world }: Sandbox, account = world.trader): Promise<string> {
  const userId = String(account.uid);
  const appMsgToken = world.appToken(account);
  await LoginUserDao.add({ userId, email: '', appMsgToken, suid: '', kfappid: '' });
  await LoginUserDao.saveSocketMsgToken(userId, world.messageTokens.issue(account));
  await LoginUidDao.update(userId);
  await KVStorage.setBool('is_login', true);
  return userId;
}

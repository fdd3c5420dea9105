import { loadSettings } from '#/base/settings';
import { useHost } from '#/platform/host';
import { KVStorage, LoginUidDao, LoginUserDao } from '#/storage';
import { readSettings, toSandbox } from '../host/settings';
import { Sandbox } from '../sandbox/sandbox';
import { deskHost } from './desk';

/** A new device beside a sandbox of its own; nobody has signed in, and the web-socket isn't started. */
export async function deviceBySandbox(): Promise<Sandbox> {
  const deployment = readSettings('korvan');
  const sandbox = await new Sandbox(deployment).start();
  const settings = toSandbox(deployment, sandbox.url);
  loadSettings(settings);
  useHost(deskHost(settings));
  await KVStorage.preInit();
  return sandbox;
}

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

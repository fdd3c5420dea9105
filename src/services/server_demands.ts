import { puzzles } from '#/api/captcha';
import { ServerAnswer } from '#/api/replies';
import { ProtectionAnswer } from '#/api/security/removal';
import { hkString, t } from '#/base/texts';
import { orderLookedFor } from '#/base/topics';
import { type Entry, open, stack, toNamed } from '#/navigation';
import type { RoadScreen } from '#/network/road';
import type { SocketReconnectFailure, SocketScreen } from '#/network/socket';
import { protectionRemove } from '#/pages/security/routes';
import { knownAccounts } from '#/storage';
import { ask, askEither, cover, say, tell } from '#/ui';
import { showAppGrantDialog } from './privacy_consent';
import { signOut } from './session';
import { renewSignIn } from './sign_in';
import { user } from './user';

/** Lets the account's owner prove to be there, before the server does what was asked. */
async function verifyPerson(reply: Parameters<RoadScreen['verifyPerson']>[0]): Promise<void> {
  const { msg, cz } = ServerAnswer.of(reply);
  if (!(await ask(hkString(msg) || t('为了保障您的账户和资金安全，此操作需验证您的身份。')))) return;
  const { verifyFace } = await import('./face_check');
  await verifyFace(cz);
}

/** What the servers have to say in passing. */
const sayText = (msg: string): void => say({ msg }, '');

/** What the road of a request needs of the screen. */
export const roadScreen: RoadScreen = {
  toast: sayText,
  tell: (text) => void tell(text).then(() => orderLookedFor.send()),
  cover,
  ask: askEither,
  open: toNamed,
  slide: async () => (await import('#/ui/form/slide_captcha')).slideCaptcha(puzzles),
  showAppGrantDialog,
  sessionExpired: renewSignIn,
  verifyPerson,
  unlocksQuickly: async () => (await knownAccounts.getCurrentAccount())?.finger_finger_on === '1',
  unlock: (demand) => open(protectionRemove, ProtectionAnswer.of(demand)),
};

let reconnectDialog: Entry | undefined;

function showSocketReconnectFailed({ attempt, escalate, reason, retry }: SocketReconnectFailure): boolean {
  if (reconnectDialog || !user.isLogin) return false;
  const lines = [
    escalate
      ? t('消息服务连接多次恢复失败，建议退出登录后重新登录!')
      : t('消息服务连接恢复失败，请检查网络后点击重试!'),
    t('失败次数：{attempt}次', { attempt }),
    reason && t('原因：{reason}', { reason }),
  ];
  const answer = ask(lines.filter(Boolean).join('\n'), {
    ok: escalate ? t('重新登录') : t('重试'),
    align: 'start',
    light: true,
  });
  reconnectDialog = stack.entries.at(-1);
  void answer.then((agreed) => {
    reconnectDialog = undefined;
    if (agreed && escalate) void signOut({ isManual: true });
    else if (agreed) retry();
  });
  return true;
}

/** What the message server's line needs of it. */
export const socketScreen: SocketScreen = {
  toast: sayText,
  showNotification: async (message) => (await import('./notifications')).showNotification(message),
  showSocketReconnectFailed,
  dismissSocketReconnectFailed: () => reconnectDialog?.close(),
};

import { ServerAnswer } from '#/api/replies';
import { ProtectionAnswer } from '#/api/security/removal';
import { t, tServer } from '#/base/i18n';
import { unknownOutcomeSeen } from '#/base/topics';
import { app, type Entry, open, openAddress, stack, whileOpen } from '#/navigation';
import { pageTitles } from '#/navigation/page_scope';
import { type RequestUi, session } from '#/network/client';
import type { ExpiredRequest } from '#/network/reply';
import type { SocketReconnectFailure, SocketUi } from '#/network/socket';
import { protectionRemove } from '#/pages/security/routes';
import { knownAccounts } from '#/storage';
import { askEither, showAlert, showAnswer, showConfirm, showLoading } from '#/ui';
import { showPrivacyDialog } from './privacy_consent';
import { signOut } from './session';
import { user } from './user';

/** Asks the account's owner to prove their identity. Called when the server refuses a request for this reason. */
async function verifyIdentity(reply: Parameters<RequestUi['verifyIdentity']>[0]): Promise<void> {
  const { msg, cz } = ServerAnswer.parse(reply);
  const question = tServer(msg) || t('为了保障您的账户和资金安全，此操作需验证您的身份。');
  if (!(await whileOpen(app, showConfirm)(question))) return;
  const { verifyFace } = await import('./face_check');
  await verifyFace(cz);
}

/**
 * Signs the user in again, if possible. The code for this isn't part of the start of the app. While it loads, the user
 * can already open pages or sign in, so the state of the session is read first.
 */
function onSessionExpired(request: ExpiredRequest): Promise<boolean> {
  const expired = { number: session.number, hadUser: user.isSignedIn };
  const renewal = import('./sign_in')
    .then(({ renewSignIn }) => renewSignIn(request, expired))
    .finally(() => (user.pendingSignIn = undefined));
  user.pendingSignIn = renewal;
  return renewal;
}

/** Shows short messages from the server and from the HTTP client. */
const sayText = (msg: string): void => showAnswer({ msg }, '');

/** The dialogs and pages that the HTTP client can open. */
export const requestUi: RequestUi = {
  toast: sayText,
  showAlert: (text, page) => {
    const title = page?.aborted ? pageTitles.get(page) : undefined;
    void showAlert(text, { title }).then(() => unknownOutcomeSeen.publish());
  },
  showLoading,
  showConfirm: whileOpen(app, askEither),
  openAddress,
  showCaptcha: async (signal) =>
    whileOpen(app, (await import('#/ui/form/slide_captcha')).showCaptcha)(signal),
  showPrivacyDialog,
  onSessionExpired,
  verifyIdentity,
  canUnlockByFinger: async () => (await knownAccounts.getCurrentAccount())?.finger_finger_on === '1',
  unlock: (demand) => whileOpen(app, open)(protectionRemove, ProtectionAnswer.parse(demand)),
};

let reconnectDialog: Entry | undefined;

function showSocketReconnectFailed({ attempt, escalate, retry }: SocketReconnectFailure): boolean {
  if (reconnectDialog || !user.isSignedIn) return false;
  const lines = [
    escalate
      ? t('消息服务连接多次恢复失败，建议退出登录后重新登录!')
      : t('消息服务连接恢复失败，请检查网络后点击重试!'),
    t('失败次数：{attempt}次', { attempt }),
    t('原因：连接恢复失败'),
  ];
  const answer = whileOpen(app, showConfirm)(lines.join('\n'), {
    ok: escalate ? t('重新登录') : t('重试'),
    align: 'start',
    closeOnMaskTap: true,
  });
  reconnectDialog = stack.entries.at(-1);
  void answer.then((agreed) => {
    reconnectDialog = undefined;
    if (agreed && escalate) void signOut({ isManual: true });
    else if (agreed) retry();
  });
  return true;
}

/** The messages, notifications and dialogs that the web socket can show. */
export const socketUi: SocketUi = {
  toast: sayText,
  showNotification: async (message) => (await import('./notifications')).showNotification(message),
  showSocketReconnectFailed,
  dismissSocketReconnectFailed: () => reconnectDialog?.close(),
};

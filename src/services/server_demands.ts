import { RespBase } from '#/api/replies';
import { RespOperateProtect } from '#/api/security/removal';
import { flavor } from '#/base/settings';
import { hkString, t } from '#/base/texts';
import { type Entry, open, stack, toNamed, toWeb } from '#/navigation';
import type { RoadScreen } from '#/network/road';
import type { SocketReconnectFailure, SocketScreen } from '#/network/socket';
import { fixedPriceMarkupOpen } from '#/pages/agents/routes';
import { bidDomainSetting } from '#/pages/bids/routes';
import { recharge } from '#/pages/funds/routes';
import { templateAddContainer, templateTransfer } from '#/pages/registrants/routes';
import { renewDomain } from '#/pages/renewal/routes';
import { operateProtectRemove } from '#/pages/security/routes';
import { LoginUserDao } from '#/storage';
import { ask, askEither, cover, tell, toast } from '#/ui';
import { showNotification } from './notifications';
import { showAppGrantDialog } from './privacy_consent';
import { handleLogout } from './session';
import { handleApiTokenError } from './sign_in';
import { user } from './user';

/** What the servers have to say in passing; with tags in it, it stays until it is read. */
function showToast(text: string): void {
  const own = flavor() === 'soRvi' ? hkString(text) : text;
  if (/<[^>]+>/.test(own)) void tell(own, { onLink: followMessage, closesOnLink: true });
  else toast(own);
}

/** Where links of messages lead; any other is a page of the web. */
const PAGES: readonly (readonly [link: RegExp, path: string])[] = [
  [/^\/user\/#\/ym_mbguohu$/, templateTransfer.path],
  [/^\/user\/#\/agent_13$/, fixedPriceMarkupOpen.path],
  [/^\/user\/#\/qiang_set$/, bidDomainSetting.path],
  [/user\/#\/chong/, recharge.path],
  [/\/user\/#\/xufei\/ymlb/, renewDomain.path],
  [/\/user\/#\/ym_mbadd/, templateAddContainer.path],
];

function followMessage(link: string): Promise<unknown> {
  const path = PAGES.find(([pattern]) => pattern.test(link))?.[1];
  if (!path) return toWeb(link);
  const domains = path === renewDomain.path && /ymlb=([^&]+)/.exec(link)?.[1];
  return toNamed(domains ? `${path}?data=${encodeURIComponent(domains)}` : path);
}

/** Lets the account's owner prove to be there, before the server does what was asked. */
async function verifyPerson(reply: Parameters<RoadScreen['verifyPerson']>[0]): Promise<void> {
  const { msg, cz } = RespBase.of(reply);
  if (!(await ask(msg || t('为了保障您的账户和资金安全，此操作需验证您的身份。')))) return;
  const { verifyFace } = await import('./face_check');
  await verifyFace(cz);
}

/** What the road of a request needs of the screen. */
export const roadScreen: RoadScreen = {
  toast: showToast,
  tell,
  cover,
  ask: askEither,
  open: toNamed,
  slide: async () => (await import('#/ui/form/slide_captcha')).slideCaptcha(),
  showAppGrantDialog,
  sessionExpired: handleApiTokenError,
  verifyPerson,
  unlocksQuickly: async () => (await LoginUserDao.getCurrentLoginUser())?.finger_finger_on === '1',
  unlock: (demand) => open(operateProtectRemove, RespOperateProtect.of(demand)),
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
    if (agreed && escalate) void handleLogout({ isManual: true });
    else if (agreed) retry();
  });
  return true;
}

/** What the message server's line needs of it. */
export const socketScreen: SocketScreen = {
  toast: showToast,
  showNotification: (message) => void showNotification(message),
  showSocketReconnectFailed,
  dismissSocketReconnectFailed: () => reconnectDialog?.close(),
};

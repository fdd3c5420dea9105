import { Cancelled } from '#/base/failure';
import { t, tServer } from '#/base/i18n';
import type { JsonObject } from '#/base/record';
import { type ApiRequest, type Interceptor, type Reply, requireOpenPage } from './request';

export interface ProtectionUi {
  /**
   * Asks the user a question. Resolves to undefined if the user or `signal` closes it. `text` can contain HTML tags. If
   * `cancel` is empty, the dialog has only one button.
   */
  showConfirm(
    text: string,
    answers: { readonly ok: string; readonly cancel: string; readonly signal?: AbortSignal },
  ): Promise<boolean | undefined>;
  /** Opens a page of the app by its link. */
  openAddress(link: string): unknown;
  /** Whether the user can lift the operation protection with a fingerprint on this device. */
  canUnlockByFinger(): Promise<boolean>;
  /**
   * Lets the user lift the operation protection. Resolves when the user has closed the dialog, even if the protection
   * wasn't lifted.
   */
  unlock(demand: JsonObject): Promise<unknown>;
}

const NOT_SET_UP = -101;
const LOCKED = new Set([-102, -103, -310, -320]);

/**
 * Whether the user already knows that a fingerprint can lift the protection. The app suggests this only once per start.
 */
export const quickUnlockTip = { shown: false };

/**
 * Handles requests that the server refuses because of the account's operation protection. Shows the user where to lift
 * the protection, or where to set it up.
 *
 * The request isn't sent again automatically, and the app shows no error for it. The user can start the operation
 * again.
 */
export function liftProtection(screen: ProtectionUi): Interceptor {
  let lifting = false;
  let dialogsEnded = 0;

  async function lift({ code, msg, json }: Reply, { signal }: ApiRequest): Promise<void> {
    if (code === NOT_SET_UP) {
      const text = tServer(msg) || t('您还没设置操作保护，设置后才能继续操作此功能！');
      if (await screen.showConfirm(text, { ok: t('去设置'), cancel: '', signal }))
        screen.openAddress('/app/user/operate_protect/edit');
      return;
    }
    if (!quickUnlockTip.shown && !(await screen.canUnlockByFinger())) {
      const way = `<font color="blue">"${t('我的->设置->快捷解除')}"</font>`;
      const text = t('解除操作保护支持指纹或面容ID解锁啦，您可在') + way + t('中设置');
      const wanted = await screen.showConfirm(text, { ok: t('去开启'), cancel: t('不了'), signal });
      if (wanted === undefined) return;
      quickUnlockTip.shown = true;
      if (wanted) return void screen.openAddress('/app/user/setting/safe_center?type=quick');
    }
    await screen.unlock(json);
  }

  return async (request, next) => {
    const endedBefore = dialogsEnded;
    const reply = await next(request);
    if (reply.code !== NOT_SET_UP && !LOCKED.has(reply.code)) return reply;
    requireOpenPage(request);
    // If several requests were sent together, the server refuses all of them for the same reason. The user is asked
    // only once.
    if (!lifting && dialogsEnded === endedBefore) {
      lifting = true;
      await lift(reply, request).finally(() => {
        lifting = false;
        dialogsEnded++;
      });
    }
    throw new Cancelled();
  };
}

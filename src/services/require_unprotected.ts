import { checkNotProtected } from '#/api/security/protection';
import { t } from '#/base/i18n';
import { type PageScope, whileOpen } from '#/navigation';
import { toast } from '#/ui';

/**
 * Call this after the user has confirmed an operation, and before it is sent. If the account protection is on, it ends
 * the action, and the app asks the user to lift the protection.
 *
 * If the user leaves the page during this check, nothing is sent. The user is told so, because they have already
 * confirmed the operation.
 */
export async function requireUnprotected(page: PageScope): Promise<void> {
  try {
    await whileOpen(page, checkNotProtected)();
  } finally {
    if (page.closeSignal.aborted) toast(t('您已离开页面，本次操作未提交，请重新操作！'));
  }
}

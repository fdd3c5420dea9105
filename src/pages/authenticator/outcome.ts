import { t } from '#/base/i18n';
import type { ChangeResult } from '#/storage/authenticator/changes';
import { toast } from '#/ui';

/** Closes the page if the account was saved. Otherwise shows a toast: `failure`, or that the secret is invalid. */
export function tellOutcome({ code }: ChangeResult, page: { close(): void }, failure: string): void {
  if (code === 200) page.close();
  else toast(code === 422 ? t('请填写合法的密钥!') : failure);
}

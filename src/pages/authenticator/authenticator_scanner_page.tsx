/*
 * Passes the text of a scanned code to `addFromLink`, then lets `tellOutcome` close the page if
 * the result code is 200, or show a toast while the scanner stays open.
 */
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { requestCameraPermission } from '#/services/permissions';
import { addFromLink } from '#/storage/authenticator/changes';
import { Scanner } from '#/ui';
import { tellOutcome } from './outcome';

class AuthenticatorScannerLogic extends PageLogic {
  async take(text: string): Promise<void> {
    tellOutcome(await addFromLink(text), this, t('扫码添加账号失败'));
  }
}

export default page(AuthenticatorScannerLogic, function AuthenticatorScannerPage({ logic }) {
  return <Scanner mayUseCamera={requestCameraPermission} onCode={(text) => logic.take(text)} />;
});

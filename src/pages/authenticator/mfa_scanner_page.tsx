/*
 * Hands the text of a scanned code to `onScannedAddService`, waits for the result and passes it to
 * `resHandler` together with the page's logic, but without a failure text.
 */
import { page, PageLogic } from '#/navigation';
import { requestCameraPermission } from '#/services/permissions';
import { onScannedAddService } from '#/storage/authenticator/changes';
import { Scanner } from '#/ui';
import { resHandler } from './outcome';

class MFAScannerLogic extends PageLogic {
  async take(text: string): Promise<void> {
    resHandler(await onScannedAddService(text), this);
  }
}

export default page(MFAScannerLogic, function MFAScannerPage({ logic }) {
  return <Scanner mayUseCamera={requestCameraPermission} onCode={(text) => logic.take(text)} />;
});

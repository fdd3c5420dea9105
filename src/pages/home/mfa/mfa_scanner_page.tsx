/*
 * Scans a code with the camera and passes its text to onScannedAddService. Once that has finished,
 * resHandler gets the result together with this page's logic.
 */
import { page, PageLogic } from '#/navigation';
import { requestCameraPermission } from '#/services/kv_permission_service';
import { onScannedAddService } from '#/storage/mfa/mfa_util';
import { Scanner } from '#/ui';
import { resHandler } from './res_handler';

class MFAScannerLogic extends PageLogic {
  async take(text: string): Promise<void> {
    resHandler(await onScannedAddService(text), this);
  }
}

export default page(MFAScannerLogic, function MFAScannerPage({ logic }) {
  return <Scanner mayUseCamera={requestCameraPermission} onCode={(text) => logic.take(text)} />;
});

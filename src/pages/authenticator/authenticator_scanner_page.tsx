import { page, PageLogic } from '#/navigation';
import { requestCameraPermission } from '#/services/permissions';
import { addFromLink } from '#/storage/authenticator/changes';
import { Scanner } from '#/ui';
import { tellOutcome } from './outcome';

class AuthenticatorScannerLogic extends PageLogic {
  async take(text: string): Promise<void> {
    tellOutcome(await addFromLink(text), this);
  }
}

export default page(AuthenticatorScannerLogic, function AuthenticatorScannerPage({ logic }) {
  return <Scanner mayUseCamera={requestCameraPermission} onCode={(text) => logic.take(text)} />;
});

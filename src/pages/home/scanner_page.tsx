import { checkScannedLink, ScannedCode } from '#/api/home';
import { Failure } from '#/base/failure';
import { parseJson } from '#/base/json';
import { log } from '#/base/log';
import { isJsonObject, type JsonObject } from '#/base/record';
import { open, openAddress, openWebPage, page, PageLogic } from '#/navigation';
import { verifyFace } from '#/services/face_check';
import { requestCameraPermission } from '#/services/permissions';
import { Scanner } from '#/ui';
import { webview } from '../web/routes';
import { scanResult } from './routes';

export class ScannerLogic extends PageLogic {
  /** Does what a scanned text says; one that means nothing to the app is shown. */
  async take(text: string): Promise<void> {
    if (!text) return;
    if (text.includes('http')) return this.openLink(text);
    const code = jsonOf(text);
    if (code) await this.takeCode(ScannedCode.parse(code));
    else this.show(text);
  }

  /** The registrar says where a link may lead; the scanned one itself is never opened. */
  private async openLink(text: string): Promise<void> {
    try {
      const { url, header, cookie_set } = await this.whileOpen(checkScannedLink)(text);
      if (!url) return this.show(text);
      const query = new URLSearchParams({ url: forApp(url), setheader: header, setcookie: cookie_set });
      void this.whileOpen(openAddress)(`${webview.path}?${query.toString()}`);
      this.close();
    } catch (error) {
      if (!(error instanceof Failure)) throw error;
      log(`scanned link: ${error.message}`, 'warning');
      if (!this.closeSignal.aborted) this.show(text);
    }
  }

  /** A code of the registrar's web site. */
  private async takeCode({ type, cz, token }: ScannedCode): Promise<void> {
    if (type === 'srrz') await verifyFace(cz);
    if (type !== 'smdl' || !token) return;
    void this.whileOpen(openWebPage)(`user_zh/smlogin_sao?token=${encodeURIComponent(token)}`);
    this.close();
  }

  private show(str: string): void {
    void this.whileOpen(open)(scanResult, { str });
    this.close();
  }
}

/** The same page on the host that is made for the app. */
const forApp = (url: string): string => url.replace(/^(https?:\/\/)www\./i, '$1app-http.');

function jsonOf(text: string): JsonObject | undefined {
  try {
    const value = parseJson(text);
    return isJsonObject(value) ? value : undefined;
  } catch {
    return undefined;
  }
}

export default page(ScannerLogic, function ScannerPage({ logic }) {
  return <Scanner mayUseCamera={requestCameraPermission} onCode={(text) => logic.take(text)} />;
});

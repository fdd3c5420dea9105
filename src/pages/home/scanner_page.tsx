import { checkScannedLink, ScannedCode } from '#/api/home';
import { Failure } from '#/base/failure';
import { parseJson } from '#/base/json';
import { log } from '#/base/log';
import { isJsonObject, type JsonObject } from '#/base/record';
import { openAddress, openWebPage, page, PageLogic } from '#/navigation';
import { verifyFace } from '#/services/face_check';
import { requestCameraPermission } from '#/services/permissions';
import { Scanner } from '#/ui';
import { webview } from '../web/routes';
import { scanResult } from './routes';

export class ScannerLogic extends PageLogic {
  /** Handles the text of a scanned code. If the app can't use the text, it shows the text to the user. */
  async take(text: string): Promise<void> {
    if (!text) return;
    if (text.includes('http')) return this.openLink(text);
    const code = jsonOf(text);
    if (code) await this.takeCode(ScannedCode.parse(code));
    else this.show(text);
  }

  /**
   * Asks the server which address to open for a scanned link. The app never opens the scanned address without this
   * check.
   */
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

  /**
   * Handles a code from the registrar's web site: "srrz" starts a face verification, "smdl" a sign-in on the web site.
   */
  private async takeCode({ type, cz, token }: ScannedCode): Promise<void> {
    if (type === 'srrz') await verifyFace(cz);
    if (type !== 'smdl' || !token) return;
    void this.whileOpen(openWebPage)(`user_zh/smlogin_sao?token=${encodeURIComponent(token)}`);
    this.close();
  }

  private show(str: string): void {
    void this.open(scanResult, { str });
    this.close();
  }
}

/**
 * Returns the address of the same page on the registrar's server for apps. The name of this server begins with
 * "app-http." instead of "www.".
 */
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

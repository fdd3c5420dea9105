import { bytesToHex, randomBytes } from '@noble/hashes/utils.js';
import { t } from '#/base/i18n';
import { log } from '#/base/log';
import { settings } from '#/base/settings';
import { authentication } from '#/platform/authentication_national';
import { toast } from '#/ui';

/** The proof of the user's identity. The server expects its fields under these names. */
export interface NationalAuthResult {
  readonly sfpz: string;
  readonly rzsj: string;
  /** A random id, new for each proof. */
  readonly ywxlh: string;
  readonly yymc: string;
}

/**
 * Opens the national identity app. If the user returns without a proof, the result is undefined, and a message shows
 * the reason. If the app can't be opened, only `showsError` adds the text of the error to the message.
 */
export async function getNationalAuthResult({ showsError = false } = {}): Promise<
  NationalAuthResult | undefined
> {
  const { CN_NET_APP_ID_ANDROID: appID, CN_NET_ORG_ID: orgID, APP_SCHEME: scheme } = settings;
  const bizReq = bytesToHex(randomBytes(16));
  log('national auth start');
  try {
    const result = await authentication({ appID, orgID, scheme, bizReq });
    const { isSuccess, resultCode, resultDesc = '', authResult } = result;
    log(`national auth result:${resultCode} ${resultDesc}`);
    if (isSuccess) {
      const { certPwdData: sfpz = '', idCardAuthData: rzsj = '' } = authResult ?? {};
      return { sfpz, rzsj, ywxlh: bizReq, yymc: appID };
    }
    toast(resultDesc);
  } catch (error) {
    log(`认证失败：${String(error)}`, 'error');
    toast(showsError ? `${t('认证失败')} ${(error as Error).message}` : t('认证失败'));
  }
  return undefined;
}

import { getAdvertisingCertificate } from '#/api/start';
import { log } from '#/base/log';
import { updateOaid } from '#/network/identity';
import * as sdk from '#/platform/oaid_plugin';
import { preferences } from '#/storage';

/** The SDK's code for success. */
const OK = 1;

/**
 * Gets the advertising id (OAID) of the device for the headers of requests. If the SDK fails, the last known id is
 * used. Returns whether there is an id.
 */
export async function initOaid(): Promise<boolean> {
  log(`init oaid ${await sdk.init()}`);
  try {
    const oaid = await askSdk();
    updateOaid(oaid);
    await preferences.setString('oaid', oaid);
    return true;
  } catch (error) {
    log(`获取OAID证书或初始化失败: ${String(error)}`, 'warning');
  }
  const last = preferences.getString('oaid');
  updateOaid(last);
  return last !== '';
}

async function askSdk(): Promise<string> {
  const cert = await sdk.initCert(certificate(await getAdvertisingCertificate()));
  if (cert !== OK) throw new Error(`initCert ${cert}`);
  const start = await sdk.initSDK();
  if (start !== OK) throw new Error(`initSDK ${start}`);
  const oaid = await sdk.getOAID();
  if (oaid === null) throw new Error('getOAID');
  return oaid;
}

/**
 * Returns the certificate as a PEM file. The server sends it without the first line, the last line and the line breaks.
 */
export const certificate = (key: string): string =>
  ['-----BEGIN CERTIFICATE-----', ...(key.match(/.{1,64}/g) ?? []), '-----END CERTIFICATE-----'].join('\n');

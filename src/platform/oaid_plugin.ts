import { host } from './host';

/** Calls the SDK that reads the device's advertising id. Calls that return a number return 1 for success. */
const oaid = <Answer>(method: string, args?: unknown) =>
  host.plugin({ channel: 'com.korvan.plugins.oaid', method, args }) as Promise<Answer | null>;

export const init = () =>
  oaid<number>('init', { isSDKLog: false, isGetOAID: true, isGetVAID: false, isGetAAID: false });
export const initCert = (cert: string) => oaid<number>('initCert', { cert });
export const initSDK = () => oaid<number>('initSDK');
export const getOAID = () => oaid<string>('getOAID');

import { currentBrand } from './settings';

// Names with the brand in them. A real server may spell them otherwise; this is the one place to change them.

export const HEADERS = {
  deviceId: 'Korvan-DeviceID',
  deviceType: 'Korvan-DeviceType',
  platform: 'Korvan-Platform',
  versionCode: 'Korvan-VersionCode',
  /** Proves the device headers. */
  proof: 'Korvan-verifymd5',
  appName: 'Korvan-AppName',
  advertisingId: 'Korvan-Oaid',
  /** Of an encrypted request. */
  requestId: 'Korvan-reqId',
  requestTime: 'Korvan-reqTime',
} as const;

export const FIELDS = {
  platform: 'kv_app_platform',
  appName: 'kv_app_name',
  versionCode: 'kv_app_ver_code',
  /** All that an encrypted request has: its own fields, and their signature. */
  encrypted: 'appkv_data',
  encryptedSign: 'appkv_sign',
  /** The name of a file on the device of the user who adds it to a ticket. */
  fileName: 'kv',
} as const;

/** What every request says of the app and the moment. */
export const COMMON_FIELDS = new Set<string>(['time', FIELDS.platform, FIELDS.appName, FIELDS.versionCode]);

/** Of the registrar's pages inside the app. */
export const COOKIES = { userId: 'korvan_uidx', isApp: 'Korvan_isapp' } as const;

/** Links to a brand's mobile site begin with its scheme when they are meant for the app. */
export const SCHEMES = { korvan: 'korvan', sorvi: 'sorvi' } as const;

/** What the server calls this app. */
export const appName = (): string => ({ korvan: 'korvan', sorvi: 'sorvi' })[currentBrand()];

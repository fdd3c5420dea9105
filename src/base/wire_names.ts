import { currentBrand } from './settings';

// Names that contain the brand. If a server spells them differently, this is the only place to change.

export const HEADERS = {
  deviceId: 'Korvan-DeviceID',
  deviceType: 'Korvan-DeviceType',
  platform: 'Korvan-Platform',
  versionCode: 'Korvan-VersionCode',
  /** A hash that proves to the server that the device headers are genuine. */
  proof: 'Korvan-verifymd5',
  appName: 'Korvan-AppName',
  advertisingId: 'Korvan-Oaid',
  /** The id and the time of an encrypted request. */
  requestId: 'Korvan-reqId',
  requestTime: 'Korvan-reqTime',
} as const;

export const FIELDS = {
  platform: 'kv_app_platform',
  appName: 'kv_app_name',
  versionCode: 'kv_app_ver_code',
  /** An encrypted request has only these two fields: its own fields in encrypted form, and their signature. */
  encrypted: 'appkv_data',
  encryptedSign: 'appkv_sign',
  /** The original name of a file that is uploaded for a ticket. */
  fileName: 'kv',
} as const;

/** The fields that every request contains. */
export const COMMON_FIELDS = new Set<string>(['time', FIELDS.platform, FIELDS.appName, FIELDS.versionCode]);

/** The cookies for the registrar's pages inside the app. */
export const COOKIES = { userId: 'korvan_uidx', isApp: 'Korvan_isapp' } as const;

/** Links with these schemes open the app: `korvan://…`. */
export const SCHEMES = { korvan: 'korvan', sorvi: 'sorvi' } as const;

/** Returns the server's name for this app. */
export const appName = (): string => ({ korvan: 'korvan', sorvi: 'sorvi' })[currentBrand()];

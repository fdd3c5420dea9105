import { host, type KVLaunchMode } from './host';

/** Opens an address in the app that is made for it; false when there is none. */
export const openUrlString = (url: string, mode: KVLaunchMode = 'platformDefault') =>
  host.openUrl({ url, mode });

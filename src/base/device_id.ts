import { sha1 } from '@noble/hashes/legacy.js';
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { host } from '#/platform/host';
import { settings } from './settings';

/** Returns the device id that is sent to the servers. All devices without an Android id have the same device id. */
export async function deviceId(): Promise<string> {
  return (await host.androidId()) || nameBasedUuid(settings.FALLBACK_DEVICE_NAME);
}

const URL_NAMESPACE = hexToBytes('6ba7b8119dad11d180b400c04fd430c8');

/** Returns a version 5 UUID (RFC 4122). */
export function nameBasedUuid(name: string): string {
  const bytes = sha1(Uint8Array.of(...URL_NAMESPACE, ...utf8ToBytes(name))).subarray(0, 16);
  bytes[6] = (bytes[6]! & 0x0f) | 0x50;
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  return bytesToHex(bytes).replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}

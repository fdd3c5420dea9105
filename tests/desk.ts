import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Host } from '#/platform/host';
import { type Person, withPerson } from '#/platform/person';
import { deskCalls } from '../host/desk';
import type { Settings } from '../host/settings';

/** Agrees to everything and chooses nothing. */
const person = (): Person => ({
  exit: async () => undefined,
  authenticate: async () => ({}),
  openUrl: async () => true,
  openSettings: async () => true,
  permission: async () => 'granted',
  notify: async () => undefined,
  clearNotifications: async () => undefined,
  badge: async () => undefined,
  pickImage: async () => null,
  pickFile: async () => null,
  saveFile: async () => true,
  saveToGallery: async () => true,
  plugin: async () => null,
});

export const newFolder = (): string => mkdtempSync(join(tmpdir(), 'desk-'));

/**
 * The desk's host in this process, with an agreeable person before it. Over the folder of an earlier one the app has
 * restarted. A test that needs another answer puts it on the host: `host.pickImage = async () => picture`.
 */
export function deskHost(settings: Settings, folder = newFolder()): Host {
  const app = { buildNumber: '100', versionName: '1.0.0' };
  return withPerson(deskCalls({ settings, app, folder }), person);
}

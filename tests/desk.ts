import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserCalls, type NodeHost, withBrowserCalls } from '#/platform/browser_calls';
import { type Host, HostError } from '#/platform/host';
import { createNodeHost } from '../host/desk';
import type { Settings } from '../host/settings';

/** Agrees to everything and chooses nothing. */
export const browserCalls = (): BrowserCalls => ({
  exit: async () => undefined,
  authenticate: async () => ({}),
  openUrl: async () => true,
  share: async () => true,
  openSettings: async () => true,
  permission: async () => 'granted',
  notify: async () => undefined,
  clearNotifications: async () => undefined,
  badge: async () => undefined,
  pickImage: async () => null,
  pickFile: async () => null,
  saveFile: async () => true,
  saveToGallery: async () => true,
  openWeb: async () => 1,
  loadWeb: async () => undefined,
  placeWeb: async () => undefined,
  runInWeb: async () => null,
  allowInWeb: async () => undefined,
  closeWeb: async () => undefined,
  plugin: async () => null,
});

/** Gives this process time for what it may still do: a twentieth of a second, or as long as a busy machine takes for it. */
export async function flushTasks(): Promise<void> {
  for (let turn = 0; turn < 50; turn++) await new Promise((over) => setTimeout(over, 1));
}

export const newFolder = (): string => mkdtempSync(join(tmpdir(), 'desk-'));

/** The calls that Node answers. Over the folder of an earlier one the app has restarted. */
export const nodeHost = (settings: Settings, folder = newFolder()): NodeHost =>
  createNodeHost({ settings, app: { buildNumber: '100', versionName: '1.0.0' }, folder });

/**
 * The desk's host in this process, with an agreeable person before it. A test that needs another answer puts it on the
 * host: `host.pickImage = async () => picture`.
 */
export const deskHost = (settings: Settings, folder = newFolder()): Host =>
  withBrowserCalls(nodeHost(settings, folder), browserCalls);

/** How a device refuses what it can't do. */
export const refuse = async (): Promise<never> =>
  Promise.reject(new HostError('failed', 'the device is broken'));

/** From now on, this device has no room for anything new. What is there can be read. */
export function fillStorage(host: Host): void {
  const sql = host.sql.bind(host);
  const changes = /^\s*(insert|update|delete|create|alter|drop|pragma \w+ =)/i;
  host.sql = (job) => (job.statements.some((each) => changes.test(each.sql)) ? refuse() : sql(job));
  host.writeSecret = host.writeFile = refuse;
}

import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserCalls, type NodeHost, withBrowserCalls } from '#/platform/browser_calls';
import { type Host, HostError } from '#/platform/host';
import { createNodeHost } from '../host/desk';
import type { Settings } from '../host/settings';

/**
 * Test versions of the host calls that the browser handles. The simulated user agrees to everything and picks no file.
 */
export const browserCalls = (): BrowserCalls => ({
  exit: async () => undefined,
  connections: async () => ['ethernet'],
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

/** Waits 50 ms or longer, so that tasks that are already running can finish. On a busy machine it waits longer. */
export async function flushTasks(): Promise<void> {
  for (let turn = 0; turn < 50; turn++) await new Promise((over) => setTimeout(over, 1));
}

export const newFolder = (): string => mkdtempSync(join(tmpdir(), 'desk-'));

/**
 * Creates the host for the calls that Node handles. If an earlier host used `folder`, the new host has its data, like
 * the app after a restart.
 */
export const nodeHost = (settings: Settings, folder = newFolder()): NodeHost =>
  createNodeHost({ settings, app: { buildNumber: '100', versionName: '1.0.0' }, folder });

/**
 * Creates the complete desk host in this process. The simulated user agrees to everything. A test can replace single
 * calls: `host.pickImage = async () => picture`.
 */
export const deskHost = (settings: Settings, folder = newFolder()): Host =>
  withBrowserCalls(nodeHost(settings, folder), browserCalls);

/** Rejects like a host call that the device can't execute. */
export const refuse = async (): Promise<never> =>
  Promise.reject(new HostError('failed', 'the device is broken'));

/** From now on the device is full: every write fails, and existing data can still be read. */
export function fillStorage(host: Host): void {
  const sql = host.sql.bind(host);
  const changes = /^\s*(insert|update|delete|create|alter|drop|pragma \w+ =)/i;
  host.sql = (job) => (job.statements.some((each) => changes.test(each.sql)) ? refuse() : sql(job));
  host.writeSecret = host.writeFile = refuse;
}

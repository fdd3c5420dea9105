import { signInByPassword } from '#/api/sign_in/sign_in';
import { hashPassword } from '#/base/crypto';
import { loadSettings } from '#/base/settings';
import { type RequestUi, startClient } from '#/network/client';
import { setHost } from '#/platform/host';
import { appState, preferences } from '#/storage';
import { readSettings, type Settings, withSandboxServers } from '../host/settings';
import { Sandbox } from '../sandbox/sandbox';
import { deskHost, newFolder } from './desk';
import { sixtyDomains } from './sixty_domains';

export const signIn = (account = 'trader', password = 'sandbox') =>
  signInByPassword(account, hashPassword(password));

/**
 * Starts a device with the real HTTP client. If an earlier device used `folder`, the new device has its data, like the
 * app after a restart. `user` replaces single functions of the simulated user interface.
 */
export async function openDevice(settings: Settings, folder = newFolder(), user: Partial<RequestUi> = {}) {
  const host = deskHost(settings, folder);
  const toasts: string[] = [];
  const alerts: string[] = [];
  setHost(host);
  loadSettings(settings);
  await preferences.open();
  await appState.setAppMode('normal');
  const screen: RequestUi = {
    toast: (text) => void toasts.push(text),
    showAlert: (text) => void alerts.push(text),
    showLoading: () => () => undefined,
    showConfirm: async () => true,
    openAddress: () => undefined,
    showCaptcha: async () => undefined,
    showPrivacyDialog: () => undefined,
    onSessionExpired: async () => true,
    verifyIdentity: () => undefined,
    canUnlockByFinger: async () => true,
    unlock: async () => undefined,
    ...user,
  };
  startClient(screen);
  return { host, screen, toasts, alerts };
}

/** Starts a new device and its own sandbox. No account is signed in, and the web-socket isn't started. */
export async function openSandboxDevice(user?: Partial<RequestUi>, brand = 'korvan') {
  const deployment = readSettings(brand);
  const sandbox = await new Sandbox(deployment).start();
  return { sandbox, ...(await openDevice(withSandboxServers(deployment, sandbox.url), undefined, user)) };
}

/** Like `openSandboxDevice`, but signed in to an account with sixty domains. */
export async function openSignedInDevice(user?: Partial<RequestUi>, brand?: string) {
  const device = await openSandboxDevice(user, brand);
  sixtyDomains(device.sandbox.world);
  await signIn();
  device.sandbox.log.length = 0;
  return device;
}

import type { BrowserCalls, NodeHost } from './browser_calls';
import { HostError, type HostEvent, type Permission, type PickedFile } from './host';
import { mockPlugins } from './mock_plugins';
import { pluginCaller, type Plugins } from './plugins';
import { showChoice } from './show_choice';
import { webFrames } from './web_frames';

/** Creates the host calls that Node can't do. They use the features of the browser. */
export function createBrowserCalls(
  emit: (event: HostEvent) => void,
  mayFrame: NodeHost['mayFrame'],
): BrowserCalls {
  const shown = new Set<Notification>();
  return {
    exit: async () => {
      close();
      // `close()` has no effect on a browser tab that the user has opened.
      location.replace('about:blank');
    },
    // Doesn't ask Node, so that the developer tools of the browser can switch off the network.
    connections: async () => [navigator.onLine ? 'ethernet' : 'none'],
    // A confirm dialog of the browser replaces the fingerprint sensor.
    authenticate: async ({ title, text = '' }) =>
      confirm(`${title}\n${text}`) ? {} : { fault: 'userCanceled' },

    openUrl: async ({ url }) => {
      if (!/^(https?|mailto|tel):/i.test(url)) return false;
      // If the user's last tap was some seconds ago, the browser blocks the new window. It then needs another tap.
      const isAllowed =
        navigator.userActivation.isActive ||
        (await showChoice('浏览器已阻止新窗口', { 打开网页: true, 取消: false }));
      // Without "noopener", the new window could control this one. Chromium would also omit the `popstate` event if the app
      // goes back at the same time. The address bar would then wait for this event forever.
      if (isAllowed) open(url, '_blank', 'noopener');
      return true;
    },
    share: async () => false,
    openSettings: async () => false,
    permission: async ({ name, ask }) => {
      const answer = ask ? await PERMISSIONS[name].ask() : await PERMISSIONS[name].look();
      return answer === 'granted' ? 'granted' : answer === 'denied' ? 'blocked' : 'denied';
    },
    notify: async ({ id, title, text, payload }) => {
      const notification = new Notification(title, { body: text, tag: String(id) });
      shown.add(notification);
      notification.onclose = () => shown.delete(notification);
      notification.onclick = () => {
        focus();
        notification.close();
        emit({ type: 'notification', payload });
      };
    },
    clearNotifications: async () => {
      for (const notification of shown) notification.close();
    },
    badge: async ({ count }) => {
      if ('setAppBadge' in navigator) await navigator.setAppBadge(count); // Firefox has no `setAppBadge`
    },

    pickImage: () => pick('image/*'),
    pickFile: ({ extensions }) => pick(extensions.map((extension) => `.${extension}`).join()),
    saveFile: save,
    saveToGallery: save,
    ...webFrames(emit, mayFrame),
    plugin: pluginCaller({ 'com.korvan.domain.nativeMethod': ownMethods, ...mockPlugins }),
  };
}

/** The app's own native methods, as far as a browser can replace them. */
const ownMethods: Plugins[string] = {
  getChannelName: () => null,
  getAppMsgToken: () => null,
  getCookieStringForHost: () => null,
  restartApp: () => location.reload(),
  isInstallQQ: () => false,
  openWxScanner: () => false,
};

type Answer = 'granted' | 'denied' | 'prompt' | 'default';
interface Way {
  look(): Promise<Answer>;
  ask(): Promise<Answer>;
}

/**
 * If a computer has no such device, or if another program uses it, the user hasn't refused anything: the answer is
 * 'granted'.
 */
const device = (name: 'camera' | 'microphone'): Way => ({
  look: async () => (await navigator.permissions.query({ name })).state,
  ask: async () => {
    try {
      const stream = await navigator.mediaDevices.getUserMedia(
        name === 'camera' ? { video: true } : { audio: true },
      );
      for (const track of stream.getTracks()) track.stop();
      return 'granted';
    } catch (error) {
      return (error as Error).name === 'NotAllowedError' ? 'denied' : 'granted';
    }
  },
});
/** The answers for permissions that a browser doesn't need: its file pickers work without a permission. */
const free: Way = { look: async () => 'granted', ask: async () => 'granted' };

const PERMISSIONS: Readonly<Record<Permission, Way>> = {
  camera: device('camera'),
  microphone: device('microphone'),
  notifications: {
    look: async () => Notification.permission,
    ask: () => Notification.requestPermission(),
  },
  photos: free,
};

/**
 * Keeps the file inputs alive while the user chooses. Otherwise the browser could garbage-collect the input, and its
 * `change` event would never come.
 */
const choosing = new Set<HTMLInputElement>();

const pick = (accept: string): Promise<PickedFile | null> =>
  new Promise<PickedFile | null>((done, fail) => {
    const input = document.createElement('input');
    choosing.add(input);
    input.type = 'file';
    input.accept = accept;
    input.oncancel = () => done(null);
    input.onchange = async () => {
      const file = input.files?.[0];
      try {
        done(file ? { name: file.name, bytes: new Uint8Array(await file.arrayBuffer()) } : null);
      } catch (error) {
        fail(new HostError('failed', String(error))); // for example, the file was deleted in the meantime
      }
    };
    input.click();
  }).finally(() => choosing.clear());

/** Starts a download. The browser asks where to save the file, or puts it into the user's download folder. */
async function save({ name, bytes }: PickedFile): Promise<boolean> {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(new Blob([bytes as BlobPart]));
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
  return true;
}

import { Events } from './events';
import type { Host, HostEvent } from './host';

/** What a desk's host can't do without a person at a browser. Tests answer in their place. */
type BrowserCall =
  | 'exit'
  | 'authenticate'
  | 'openUrl'
  | 'share'
  | 'openSettings'
  | 'permission'
  | 'notify'
  | 'clearNotifications'
  | 'badge'
  | 'pickImage'
  | 'pickFile'
  | 'saveFile'
  | 'saveToGallery'
  | 'openWeb'
  | 'loadWeb'
  | 'placeWeb'
  | 'runInWeb'
  | 'allowInWeb'
  | 'closeWeb'
  | 'plugin';
export type BrowserCalls = Pick<Host, BrowserCall>;
/** The calls that Node answers; its keys sign without a prompt. */
export type NodeHost = Omit<Host, BrowserCall> & {
  /** Whether a page of the web lets others show it in a frame. */
  readonly mayFrame: (page: { readonly url: string }) => Promise<boolean>;
};

/** Puts a person before the calls of Node: together they are a whole host. */
export function withBrowserCalls(
  node: NodeHost,
  personWith: (emit: (event: HostEvent) => void) => BrowserCalls,
): Host {
  const events = new Events();
  node.listen((event) => events.emit(event));

  // `node` may be a proxy, whose calls can't be listed and copied; so the host inherits from it.
  const host: Host = Object.assign(Object.create(node) as Host, {
    ...personWith((event) => events.emit(event)),
    listen: (take, signal) => events.listen(take, signal),
    createKey: async (job) => {
      const answer = await host.authenticate(job.prompt);
      return answer.fault ? answer : node.createKey(job);
    },
    signWithKey: async (job) => {
      const answer = await host.authenticate(job.prompt);
      return answer.fault ? answer : node.signWithKey(job);
    },
  } satisfies Partial<Host>);
  return host;
}

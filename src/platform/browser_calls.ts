import { Events } from './events';
import type { Host, HostEvent } from './host';

/** The calls that run in the browser, because Node can't reach the user. Tests replace them. */
type BrowserCall =
  | 'exit'
  | 'connections'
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
/** The calls that run in Node. There, `createKey` and `signWithKey` show no prompt. */
export type NodeHost = Omit<Host, BrowserCall> & {
  /** Whether a web page allows other sites to show it in a frame. */
  readonly mayFrame: (page: { readonly url: string }) => Promise<boolean>;
};

/**
 * Joins the calls of Node and of the browser into a complete host. The user must confirm before Node creates a key or
 * signs.
 */
export function withBrowserCalls(
  node: NodeHost,
  personWith: (emit: (event: HostEvent) => void) => BrowserCalls,
): Host {
  const events = new Events();
  node.listen((event) => events.emit(event));

  // `node` may be a proxy, whose calls can't be listed and copied. So the new host inherits from `node`.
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

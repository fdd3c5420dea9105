import { host } from './host';

/** Calls the SDK that compares the user's face with the photo on their identity card. */
const face = <Answer>(method: string, args?: unknown) =>
  host.plugin({ channel: 'aliyun_face_plugin', method, args }) as Promise<Answer>;

export const init = () => face<unknown>('init');
/** Describes this device. The server needs this description to start a face check. */
export const getMetaInfos = () => face<string | null>('getMetaInfos');
/** Resolves to comma-separated texts. The first one is the result code. */
export const verify = (job: { readonly certifyId: string }) => face<string>('verify', job);

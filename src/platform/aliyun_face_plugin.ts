import { host } from './host';

/** The SDK that compares the user's face with their identity card. */
const face = <Answer>(method: string, args?: unknown) =>
  host.plugin({ channel: 'aliyun_face_plugin', method, args }) as Promise<Answer>;

export const init = () => face<unknown>('init');
/** What the server must know of the device to begin. */
export const getMetaInfos = () => face<string | null>('getMetaInfos');
/** Answers texts with a comma between them; the first is the result code. */
export const verify = (job: { readonly certifyId: string }) => face<string>('verify', job);

import { call } from './call';

/** Returns a picture with characters that the user has to type. Only the newest picture of the session is valid. */
export const getCharacterPicture = call('xcode', {
  canRetry: true,
  method: 'GET',
  fields: () => ({ fs: 160, nocache: Date.now() }),
  responseType: 'bytes',
  reply: ({ data }) => data as Uint8Array,
});

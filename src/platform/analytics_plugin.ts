import { host } from './host';

/** Calls the SDK for usage statistics. */
const analytics = (method: string, args: unknown) =>
  host.plugin({ channel: 'com.korvan.plugins.analytics', method, args });

/** `pages: 'manual'` means that the app reports page views itself. */
export const init = (app: {
  readonly androidKey: string;
  readonly iosKey: string;
  readonly channel: string;
  readonly pages: 'manual';
}) => analytics('init', app);

export const onEvent = (event: {
  readonly key: string;
  readonly values: Readonly<Record<string, unknown>>;
}) => analytics('onEvent', event);

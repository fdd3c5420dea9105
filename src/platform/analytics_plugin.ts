import { host } from './host';

/** The SDK that counts what users do. */
const analytics = (method: string, args: unknown) =>
  host.plugin({ channel: 'com.korvan.plugins.analytics', method, args });

/** With the app's keys; `manual` leaves it to the app which pages count. */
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

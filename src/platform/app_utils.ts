import { host } from './host';

/** Calls a native function of the app itself. */
const native = (method: string, args?: unknown) =>
  host.plugin({ channel: 'com.korvan.domain.nativeMethod', method, args });

let channelName: string | undefined;

/** The app store that this app was installed from. "official" if it isn't known. */
export async function getChannelName(): Promise<string> {
  channelName ??= textOf(await native('getChannelName'));
  return channelName ?? 'official';
}

/** The device's push token from the phone maker's message service. */
export const getAndroidAppMsgToken = async () => textOf(await native('getAppMsgToken'));

/** The cookies that an older version of the app left in the web view, in the format of a `Cookie` header. */
export const getCookieStringForHost = async (name: string) =>
  textOf(await native('getCookieStringForHost', { host: name }));

export async function restartApp(): Promise<void> {
  await native('restartApp');
}

export const isInstallQQ = async () => yesOrNo(await native('isInstallQQ'));

/** Opens the QR code scanner of WeChat. Resolves to false if it can't be opened. */
export const openWxScanner = async () => yesOrNo(await native('openWxScanner'));

const textOf = (answer: unknown) => (typeof answer === 'string' ? answer : undefined);

function yesOrNo(answer: unknown): boolean {
  if (typeof answer !== 'boolean') throw new TypeError(`neither yes nor no: ${String(answer)}`);
  return answer;
}

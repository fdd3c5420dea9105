import { host } from './host';

/** The app's own native functions. */
const native = (method: string, args?: unknown) =>
  host.plugin({ channel: 'com.korvan.domain.nativeMethod', method, args });

let channelName: string | undefined;

/** Through which shop the app came to this device. */
export async function getChannelName(): Promise<string> {
  channelName ??= textOf(await native('getChannelName'));
  return channelName ?? 'official';
}

/** The device's id at the shop's message service. */
export const getAndroidAppMsgToken = async () => textOf(await native('getAppMsgToken'));

/** The cookies that an earlier generation of the app left in the web view, as a header has them. */
export const getCookieStringForHost = async (name: string) =>
  textOf(await native('getCookieStringForHost', { host: name }));

export async function restartApp(): Promise<void> {
  await native('restartApp');
}

export const isInstallQQ = async () => yesOrNo(await native('isInstallQQ'));

/** Whether WeChat's scanner opened. */
export const openWxScanner = async () => yesOrNo(await native('openWxScanner'));

const textOf = (answer: unknown) => (typeof answer === 'string' ? answer : undefined);

function yesOrNo(answer: unknown): boolean {
  if (typeof answer !== 'boolean') throw new TypeError(`neither yes nor no: ${String(answer)}`);
  return answer;
}

/*
 * Contains the single checks of the network diagnosis and the functions that turn their results
 * into text. `shakeHands`, `askApi` and `openSite` each pass a job to `reach`, which first looks
 * up the host's addresses and then runs the job, both under the time limit of `within`. Errors
 * thrown on the way end up in `errorText`, so a check of a server resolves to a `Finding` that
 * says what went wrong.
 */
import { getMenus } from '#/api/home';
import { formatDate } from '#/base/dates';
import { Failure } from '#/base/failure';
import { text } from '#/base/record';
import { headerValues, MissingCode, Refused } from '#/network/request';
import {
  type Certificate,
  type ConnectionKind,
  host,
  HostError,
  type NetworkInterface,
} from '#/platform/host';

// The checks of the network diagnosis. Their texts are for the customer service, so they aren't translated.

/** The timeout of each request in a check. */
const LIMIT_MS = 12_000;

class TooSlow extends Failure {}

/** Rejects with `TooSlow` if the job takes longer than `LIMIT_MS`. */
export async function within<Result>(job: Promise<Result>): Promise<Result> {
  // Assigned inside the promise's executor, which runs at once. The timer is therefore set before
  // `finally` can clear it.
  let timer: ReturnType<typeof setTimeout>;
  const late = new Promise<never>((_, fail) => {
    timer = setTimeout(() => fail(new TooSlow()), LIMIT_MS);
  });
  // A job that loses the race isn't cancelled. Its result is just ignored. Clearing the timer
  // keeps it from running on after a quick job.
  return Promise.race([job, late]).finally(() => clearTimeout(timer));
}

/**
 * Cuts a text after 120 characters and shows an empty one as "-".
 */
const short = (text: string): string => (text.length > 120 ? `${text.slice(0, 120)}...` : text || '-');

export function errorText(error: unknown): string {
  // `TooSlow` is a `Failure` too, so it must be tested before the general case below. Otherwise a
  // timeout would be reported as a network error.
  if (error instanceof TooSlow) return '检测超时';
  if (error instanceof HostError) {
    if (error.fault === 'connect-timeout' || error.fault === 'reply-timeout') return '检测超时';
    return `${error.fault === 'insecure' ? 'TLS 握手失败' : 'Socket 异常'}：${short(error.message)}`;
  }
  if (error instanceof Refused) return `业务错误 ${error.reply.code}：${short(error.message)}`;
  if (error instanceof Failure) return `网络错误：${short(error.message)}`;
  return short(error instanceof Error ? error.name : String(error));
}

/** Parses an address from the settings. The address can be without a scheme. */
export function addressOf(text: string): URL | undefined {
  const own = text.trim();
  const addresses = [own, `https://${own}`].filter((each) => URL.canParse(each)).map((each) => new URL(each));
  return addresses.find(({ hostname }) => hostname !== '');
}

const CONNECTIONS: Readonly<Record<ConnectionKind, string>> = {
  bluetooth: '蓝牙网络',
  wifi: 'Wi-Fi',
  ethernet: '有线网络',
  mobile: '蜂窝网络',
  none: '无网络',
  vpn: 'VPN',
  satellite: '卫星网络',
  other: '其他网络',
};

/**
 * "none" outweighs other kinds in the list, and an empty list also counts as no network.
 */
export const networkTypeText = (kinds: readonly ConnectionKind[]): string =>
  kinds.length === 0 || kinds.includes('none') ? '无网络' : kinds.map((kind) => CONNECTIONS[kind]).join('、');

/**
 * Lists at most four interfaces with up to three addresses each, to keep the line short.
 * Interfaces without an address are left out first, so they don't use up places.
 */
export const interfacesText = (interfaces: readonly NetworkInterface[]): string =>
  interfaces
    .filter(({ addresses }) => addresses.length > 0)
    .slice(0, 4)
    .map(({ name, addresses }) => `${name}:${addresses.slice(0, 3).join(',')}`)
    .join('；') || '-';

function addressesText(addresses: readonly string[]): string {
  if (addresses.length === 0) return '无解析结果';
  const more = addresses.length > 4 ? '，仅展示前 4 个' : '';
  // The count covers all addresses, also those that aren't listed. With six addresses the text
  // says 6, shows four and adds the note.
  return `解析IP数：${addresses.length}，IP：${addresses.slice(0, 4).join(',')}${more}`;
}

function certificateText({ subject, issuer, from, until, sha1 }: Certificate): string {
  const days = [from, until].map((at) => formatDate(new Date(at))).join('~');
  // Each byte becomes two hexadecimal digits, so 10 gives "0a". Without the padding the
  // fingerprint couldn't be compared with other tools.
  const print = [...sha1].map((byte) => byte.toString(16).padStart(2, '0')).join(':') || '-';
  return `证书主体：${short(subject)}，签发者：${short(issuer)}，有效期：${days}，SHA1：${print}`;
}

/** The result of a check: whether it has succeeded, and a text for the report. */
export interface Finding {
  readonly good: boolean;
  readonly message: string;
}

/** Runs a check of a server. The result also contains the IP addresses of the server, even if the check fails. */
async function reach(where: string, name: string, job: () => Promise<Finding>): Promise<Finding> {
  // Stays in the message if the lookup fails, which shows that the error came before the server
  // was contacted.
  let dns = '未完成';
  try {
    dns = addressesText(await within(host.lookUp({ name })));
    // The lookup and the job have a limit each, so one check can take up to 24 seconds.
    const { good, message } = await within(job());
    return { good, message: `Host：${where}，DNS：${dns}，${message}` };
  } catch (error) {
    return { good: false, message: `Host：${where}，DNS：${dns}，错误：${errorText(error)}` };
  }
}

export function shakeHands({ hostname, port }: URL): Promise<Finding> {
  // `URL.port` is empty if the address names no port or the default one of its scheme.
  // `Number('')` is 0, which leads to 443.
  const door = Number(port) || 443;
  return reach(`${hostname}:${door}`, hostname, async () => {
    const shown = await host.certificate({ name: hostname, port: door, connectMs: LIMIT_MS });
    return { good: true, message: `TLS：成功，${certificateText(shown)}` };
  });
}

/** Checks the API with a request that needs no sign-in. */
export const askApi = ({ hostname }: URL, server?: 'PUBLIC_API_URL'): Promise<Finding> =>
  reach(hostname, hostname, async () => {
    try {
      const { code, msg } = await getMenus.with({ server, quiet: true, returnRefusal: true })();
      return { good: code >= 1, message: `业务码：${code}，${short(msg)}` };
    } catch (error) {
      // A reply without a code still proves that something answered, so its message is shown.
      // Other errors go on to `reach`.
      if (!(error instanceof MissingCode)) throw error;
      return { good: false, message: `业务码：-，${short(text(error.json.msg))}` };
    }
  });

const MOST_HOPS = 5;

export const openSite = (site: URL): Promise<Finding> =>
  reach(site.hostname, site.hostname, async () => {
    let url = site.href;
    // Follows redirects by hand. `hop` runs from 0 to 5, so at most six requests are sent, and the
    // limit in `reach` covers them together.
    for (let hop = 0; ; hop++) {
      const { status, headers } = await host.http({
        method: 'GET',
        url,
        headers: [],
        connectMs: LIMIT_MS,
        silentMs: LIMIT_MS,
      });
      const [next] = headerValues(headers, 'location');
      // Stops at a reply that isn't a redirect, at a redirect without a target, or at the last
      // allowed hop. A status of 3xx counts as good here, because the server did answer.
      if (status < 300 || status > 399 || !next || hop === MOST_HOPS)
        return { good: status >= 200 && status < 400, message: `HTTP：${status}` };
      // The target can be relative, so it's resolved against the current address.
      url = new URL(next, url).href;
    }
  });

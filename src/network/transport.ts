import { Cancelled, Failure, NoResponse } from '#/base/failure';
import { t } from '#/base/i18n';
import { parseJson } from '#/base/json';
import { isTrusted, parseWebUrl } from '#/base/own_hosts';
import { int, isJsonObject, type JsonObject, text } from '#/base/record';
import { settings } from '#/base/settings';
import { type Headers, host, HostError, type HttpReply } from '#/platform/host';
import { encodeMultipart, encodeQuery } from './multipart';
import { type ApiRequest, headerValues, MissingCode, type Reply, type Send } from './request';

/**
 * Returns the address of a request. The request always goes to one of the registrar's servers, whatever `path`
 * contains. Only a redirect can lead to another server.
 */
export const urlOf = ({ server, path, redirectedTo }: ApiRequest): string =>
  redirectedTo ?? settings[server ?? 'API_URL'] + path;

/** Whether the request goes to the registrar. Other servers must get no cookies and no data about the device. */
export const isOwnServer = ({ redirectedTo }: ApiRequest): boolean =>
  !redirectedTo || isTrusted(new URL(redirectedTo));

/**
 * Turns an address that the server has sent into the path for a call. Returns undefined if the address is on another
 * server.
 */
export function apiPathOf(address: string): string | undefined {
  const path = address.replace(settings.API_URL, '').replace(/^\//, '');
  const places = path.split('?')[0]!.split('/');
  return places.every((place) => /^\w[\w.-]*$/.test(place)) ? path : undefined;
}

/** The last step of every request: sends it as bytes, and decodes the reply. */
export const transport: Send = async (request) => {
  try {
    const { idempotencyKey, signal } = request;
    const isChange = idempotencyKey !== undefined;
    const answer = await host.http(
      { ...encodeRequest(request), ownConnection: isChange },
      isChange ? undefined : signal,
    );
    return decodeReply(answer, request);
  } catch (error) {
    throw error instanceof HostError ? withUnknownResult(failureOf(error), request) : error;
  }
};

/**
 * If a request that changes something gets no reply, its result is unknown. The message then tells the user to find out
 * whether the request has succeeded, before they try again.
 */
const withUnknownResult = (failure: Failure, { idempotencyKey }: ApiRequest): Failure =>
  idempotencyKey && failure instanceof NoResponse
    ? new NoResponse(t('操作结果未知，请先查看是否已成功，再决定是否重新操作！'))
    : failure;

function encodeRequest(request: ApiRequest) {
  const method = request.method ?? 'POST';
  const url = urlOf(request);
  const { timeoutMs: silentMs = 60_000 } = request;
  const limits = { connectMs: Math.min(silentMs, 30_000), silentMs };
  const headers = Object.entries(request.headers);
  if (method === 'GET') {
    const query = encodeQuery(request.fields);
    return { method, url: url + (query && (url.includes('?') ? '&' : '?')) + query, headers, ...limits };
  }
  const boundary = `form-${crypto.randomUUID()}`;
  const type = ['content-type', `multipart/form-data; boundary=${boundary}`] as const;
  return {
    method,
    url,
    headers: [...headers, type],
    body: encodeMultipart(request.fields, boundary),
    ...limits,
  };
}

function decodeReply({ status, reason, headers, body }: HttpReply, request: ApiRequest): Reply {
  const toReply = (json: JsonObject): Reply => ({
    code: int(json.code),
    msg: text(json.msg),
    json,
    headers,
  });
  const unreadable = (failure: Failure): Reply => ({
    ...toReply({}),
    failure: withUnknownResult(failure, request),
  });

  if (REDIRECT_STATUSES.has(status)) {
    const redirectedTo = request.method === 'GET' ? redirectTarget(headers, urlOf(request)) : undefined;
    return { ...unreadable(new NoResponse(t('请求出错，请稍后重试！'))), redirectedTo };
  }
  if (status !== 200) {
    const why = t(STATUS_TEXTS[status] ?? '') || reason || t('请求出错，请稍后重试！');
    const refused = status >= 400 && status < 500;
    return unreadable(refused ? new Failure(why) : new NoResponse(why));
  }
  if (body.length === 0) return unreadable(new NoResponse(t('响应数据为空')));
  if (request.responseType === 'bytes') return toReply({ code: 1, data: body });

  const json = parsed(body);
  if (request.responseType === 'list' && Array.isArray(json)) return toReply({ code: 1, data: json });
  const isReadable = hasValidCode(json) && (int(json.code) < 1 || request.isComplete?.(json) !== false);
  if (isReadable) return toReply(json);
  const hasNoCode = isJsonObject(json) && json.code == null;
  return unreadable(hasNoCode ? new MissingCode(json) : new NoResponse(t('数据解析失败')));
}

const REDIRECT_STATUSES = new Set([301, 302, 303, 307, 308]);

/** Returns the address to which a reply redirects. Returns undefined if it isn't a valid web address. */
function redirectTarget(headers: Headers, from: string): string | undefined {
  const [to] = headerValues(headers, 'location');
  return to !== undefined && URL.canParse(to, from) ? parseWebUrl(new URL(to, from).href)?.href : undefined;
}

function parsed(body: Uint8Array): unknown {
  try {
    return parseJson(new TextDecoder().decode(body));
  } catch {
    return undefined;
  }
}

const hasValidCode = (json: unknown): json is JsonObject =>
  typeof json === 'object' && json !== null && 'code' in json && /^-?\d+$/.test(String(json.code));

/** The messages to the user for HTTP status codes. */
const STATUS_TEXTS: Readonly<Record<number, string>> = {
  400: '请求语法错误',
  401: '没有权限',
  403: '服务器拒绝执行',
  404: '无法连接服务器',
  405: '请求方法被禁止',
  500: '服务器内部错误',
  502: '无效的请求',
  503: '服务器挂了',
  505: '不支持HTTP协议请求',
};

/** Returns the failure with the message for the user. Its `cause` is the error of the host. */
function failureOf(cause: HostError): Failure {
  switch (cause.fault) {
    case 'aborted':
      return new Cancelled();
    case 'connect-timeout':
      return new Failure(t('连接超时，请稍后重试！'), { cause });
    case 'reply-timeout':
      return new NoResponse(t('响应超时，请稍后重试！'), { cause });
    case 'cut':
    case 'failed':
      return new NoResponse(t('当前网络异常，请检查网络状态'), { cause });
    case 'unreachable':
    case 'insecure':
    case 'refused':
      return new Failure(t('当前网络异常，请检查网络状态'), { cause });
  }
}

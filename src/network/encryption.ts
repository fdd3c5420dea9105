import { md5Hex } from '#/base/crypto';
import { settings } from '#/base/settings';
import { FIELDS, HEADERS } from '#/base/wire_names';
import { formParts } from './multipart';
import type { Interceptor } from './request';

/** The paths of requests that contain passwords, verification codes or documents. */
const ENCRYPTED = new Set([
  'user_zh/p_login',
  'user_zh/p_reg',
  'user_baohu/close_baohu',
  'user_baohu/set_baohu',
  'user_zh/p_getpass',
  'user_main/gaipass',
  'user_ym/mb_add',
  'user_main/yz_shiming',
  'user_main/setemail',
  'user_main/renzheng_add',
  'user_ym/zj_add',
  'user_main/p_fapiao',
  'user_main/p_fapiaowt',
  'user_main/renzheng_sj_sms',
  'user_main/smrenzheng_sj_sms',
  'user_main/renzheng_sj_set',
  'user_zh/getyzm',
  'user_ym/mb_emailyz',
  'user_ym/csy_set',
  'user_zfb/bdzfb',
  'user_main/setemail_yzm',
  'user_main/tj_gjsfrz',
  'user_agent/tsagent_kai',
]);

/**
 * Encrypts the fields of the requests in `ENCRYPTED`, so that only the server can read them. Each request has its own
 * key.
 */
export function encrypt(): Interceptor {
  let requestCount = 0;

  return async (request, next) => {
    if (!ENCRYPTED.has(request.path)) return next(request);
    const seconds = Date.now() / 1000;
    const [reqId, reqTime] = [++requestCount + seconds, seconds].map(decimal) as [string, string];
    const texts = formParts(request.fields).filter(([, value]) => typeof value === 'string');
    const data = await encodeReq(reqId, reqTime, JSON.stringify(Object.fromEntries(texts)));
    return next({
      ...request,
      headers: { ...request.headers, [HEADERS.requestId]: reqId, [HEADERS.requestTime]: reqTime },
      fields: { [FIELDS.encrypted]: data, [FIELDS.encryptedSign]: getSign(reqId, reqTime, data) },
    });
  };
}

/**
 * The server calculates the key of the encryption from exactly this text. The text must always contain a decimal point.
 */
const decimal = (seconds: number): string => (Number.isInteger(seconds) ? `${seconds}.0` : String(seconds));

async function encodeReq(reqId: string, reqTime: string, plain: string): Promise<string> {
  const { aesEncrypt } = await import('#/base/ciphers');
  return aesEncrypt(plain, md5Hex(`${settings.REQUEST_SECRET}#${reqId}#${reqTime}`));
}

const getSign = (reqId: string, reqTime: string, data: string): string =>
  md5Hex(`${data}*${reqTime}*${reqId}*${settings.REQUEST_SECRET}`);

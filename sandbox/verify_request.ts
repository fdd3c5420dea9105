/*
 * Decides whether a request is acceptable and returns its fields in plain form. The headers come
 * first, because the later steps rely on them; then the fields are decrypted where the path
 * demands it, compared with the headers, and finally checked for signature and nonce. A failed
 * check throws `BadRequest`, so a returned form has passed them all. The only state that outlives
 * a call is `usedNonces`, which belongs to the caller.
 */
import type { KeyObject } from 'node:crypto';
import type { IncomingHttpHeaders } from 'node:http';
import { aesDecrypt, md5 } from './ciphers';
import type { Form } from './reply';
import { BadRequest } from './request';
import { signatureFault } from './signature';

/** The keys and secrets that the server needs to verify requests, and the nonces that were already used. */
export interface SharedSecrets {
  readonly signKey: KeyObject;
  readonly verifySalt: string;
  readonly requestSecret: string;
  readonly usedNonces: Set<string>;
}

/**
 * After a call, TypeScript treats the condition as true, which is how `own` can return `value` as
 * a string.
 */
function need(fits: boolean, text: string): asserts fits {
  if (!fits) throw new BadRequest(text);
}

/** The paths that only accept encrypted fields. */
const SENSITIVE = new Set([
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
  'user_main/p_zdtx_set',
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
 * The paths that only accept signed requests. `true` means that the request also needs a nonce, which is accepted once.
 */
const SIGNED = new Map([
  ['user_zh/swsb_challenge', true],
  ['user_zh/swsb_prepare_bind', true],
  ['user_zh/swsb_bind', true],
  ['user_zh/sf_jiebang', false],
]);

/**
 * Verifies a request and returns its decrypted fields. Throws `BadRequest` if the request doesn't come from one of our
 * apps.
 */
export function verifyRequest(
  path: string,
  headers: IncomingHttpHeaders,
  sent: Form,
  agreed: SharedSecrets,
): Form {
  checkHeaders(headers, agreed);
  // Decryption must precede `checkFields`, since on these paths the common fields are inside the
  // encrypted data.
  const form = SENSITIVE.has(path) ? decrypted(headers, sent, agreed) : sent;
  checkFields(path, headers, form);

  // `??` falls through only for paths that `SIGNED` doesn't list, so a listed `false` stays:
  // signature required, nonce optional.
  const withNonce = SIGNED.get(path) ?? (path === 'user_zh/p_login' && form.bs === 'zhiwen');
  if (SIGNED.has(path) || withNonce) need('app_sign' in form, 'app_sign is missing');
  if (withNonce) need('app_nonce' in form, 'app_ts and app_nonce are missing');
  // A signature that is present must be right, even on paths that don't require one.
  const fault = 'app_sign' in form && signatureFault(form, agreed.signKey);
  if (fault) throw new BadRequest(fault);
  // Comes last, so a request that fails an earlier check doesn't use up its nonce.
  if ('app_nonce' in form) {
    need(!agreed.usedNonces.has(form.app_nonce!), 'this app_nonce has been used');
    agreed.usedNonces.add(form.app_nonce!);
  }
  return form;
}

function checkHeaders(headers: IncomingHttpHeaders, { verifySalt }: SharedSecrets): void {
  const own = (name: string) => {
    // Node stores header names in lower case.
    const value = headers[`korvan-${name.toLowerCase()}`];
    need(typeof value === 'string', `the header Korvan-${name} is missing`);
    return value;
  };
  const name = own('AppName');
  need(name === 'korvan' || name === 'sorvi', `there is no app with the Korvan-AppName "${name}"`);
  for (const header of ['DeviceType', 'Platform'])
    need(own(header) === 'android', `Korvan-${header} is "${own(header)}", not "android"`);
  need(
    own('verifymd5') === md5(`${own('DeviceID')}android${own('VersionCode')}${verifySalt}`),
    'Korvan-verifymd5 is not the MD5 of device id, "android", version code and salt',
  );
}

function checkFields(path: string, headers: IncomingHttpHeaders, form: Form): void {
  // `checkHeaders` has ensured that both headers exist. Otherwise a missing header would equal a
  // missing field.
  const common = {
    kv_app_platform: 'android',
    kv_app_name: headers['korvan-appname'],
    kv_app_ver_code: headers['korvan-versioncode'],
  };
  for (const [name, value] of Object.entries(common))
    need(
      form[name] === value,
      `the field ${name} is "${form[name]}", not "${String(value)}" as in the headers`,
    );
  // A nonce goes with `app_ts` in seconds (1700000000), other requests with `time` in milliseconds
  // (1700000000000).
  if ('app_nonce' in form) {
    need(/^[0-9a-f]{32}$/.test(form.app_nonce!), 'app_nonce is not 32 hex digits');
    need(/^\d{10}$/.test(form.app_ts ?? ''), 'app_ts is not a time in whole seconds');
    need(!('time' in form), 'a request with app_nonce has no field time');
  } else {
    // The field `time` is 1 if the app asks for the server's time. In all other requests, it is a time in milliseconds.
    const isQuestion = path === 'user_ym/v_data' && form.time === '1';
    need(isQuestion || /^\d{13}$/.test(form.time ?? ''), 'the field time is not a time in milliseconds');
  }
}

function decrypted(headers: IncomingHttpHeaders, sent: Form, { requestSecret }: SharedSecrets): Form {
  const { appkv_data: data = '', appkv_sign: sign, ...open } = sent;
  const [id, time] = ['korvan-reqid', 'korvan-reqtime'].map((name) => headers[name]?.toString());
  need(data !== '', 'this path wants its fields encrypted, in appkv_data');
  // Fields sent in the open are refused, not merged.
  need(Object.keys(open).length === 0, `beside appkv_data there is ${Object.keys(open).join(', ')}`);
  need(id !== undefined && time !== undefined, 'the header Korvan-reqId or Korvan-reqTime is missing');
  // Covers the encrypted text, so altered data fails before decryption. Here the time precedes the
  // id; in the key below, the id comes first.
  need(sign === md5(`${data}*${time}*${id}*${requestSecret}`), "appkv_sign doesn't fit appkv_data");
  try {
    const fields = JSON.parse(aesDecrypt(data, md5(`${requestSecret}#${id}#${time}`))) as object;
    // Later checks compare strings, so 7 becomes "7" and null becomes "".
    return Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, String(value ?? '')]));
  } catch {
    // Bad decryption, malformed JSON and a bare `null` all end here.
    throw new BadRequest('appkv_data opens to no JSON under the key of Korvan-reqId and Korvan-reqTime');
  }
}

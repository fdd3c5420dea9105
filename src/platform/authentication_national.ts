import { host } from './host';

/** The answer of the national network identity app. */
interface AuthenticationRes {
  readonly isSuccess: boolean;
  readonly resultCode: string;
  readonly resultDesc?: string;
  readonly authResult?: AuthResult;
}
type AuthResult = Readonly<Partial<Record<(typeof AUTH_RESULT)[number], string>>>;

const AUTH_RESULT = ['idCardAuthData', 'certPwdData', 'verifyData', 'extrasData'] as const;
const SUCCESS = 'C0000000';
const FAILURE = 'C0000099';

const identityApp = (method: string, args: unknown) =>
  host.plugin({ channel: 'authentication_national', method, args });

/** Those who are at the identity app now. */
let away = 0;

/** Sends the user to the identity app and back. */
export async function authentication(app: {
  readonly appID: string;
  readonly orgID: string;
  readonly scheme: string;
  /** Names this one request. */
  readonly bizReq: string;
}): Promise<AuthenticationRes> {
  away++;
  try {
    return resultOf(await identityApp('authentication', { ...app, type: 1 }));
  } finally {
    away--;
  }
}

/** Hands over the link by which the identity app came back. Anybody can write one, so it counts only for who went there. */
export async function processAuth(uri: string): Promise<void> {
  if (away > 0) await identityApp('processAuth', { uri });
}

function resultOf(answer: unknown): AuthenticationRes {
  if (typeof answer !== 'object' || answer === null) {
    const resultDesc = typeof answer === 'string' ? answer : '国家网络身份认证失败';
    return { isSuccess: false, resultCode: FAILURE, resultDesc };
  }
  const { resultCode, resultDesc, authResult, ...rest } = answer as Readonly<Record<string, unknown>>;
  const code = textOf(resultCode);
  if (code === undefined) throw new TypeError('the identity app answers without a code');
  // Some versions have the data beside the code instead of inside `authResult`.
  const data = { ...(authResult as object | undefined), ...rest } as Readonly<Record<string, unknown>>;
  return {
    isSuccess: code === SUCCESS,
    resultCode: code,
    resultDesc: textOf(resultDesc),
    authResult: Object.fromEntries(AUTH_RESULT.map((key) => [key, textOf(data[key])])),
  };
}

function textOf(value: unknown): string | undefined {
  if (value === undefined || value === null) return undefined;
  if (typeof value !== 'string') throw new TypeError('the identity app answers something else than texts');
  return value;
}

import { host } from './host';

/** The result from the national identity app. */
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

/** How many calls of `authentication` are waiting for the identity app. */
let away = 0;

/** Opens the identity app and resolves when the user has come back. */
export async function authentication(app: {
  readonly appID: string;
  readonly orgID: string;
  readonly scheme: string;
  /** The id of this request. */
  readonly bizReq: string;
}): Promise<AuthenticationRes> {
  away++;
  try {
    return resultOf(await identityApp('authentication', { ...app, type: 1 }));
  } finally {
    away--;
  }
}

/**
 * Passes on the link with which the identity app opened this app again. Ignored while no authentication is running,
 * because any app or web page can open such a link.
 */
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
  // Some versions of the identity app put the data next to the code instead of inside `authResult`.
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

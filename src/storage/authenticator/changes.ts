import { log } from '#/base/log';
import { HostError } from '#/platform/host';
import { deleteAccount, updateAccountById, upsertAccount } from './accounts';
import { isValidSecret } from './codes';
import { accountFromForm, accountFromLink } from './new_account';
import { parseOtpLink } from './otp_link';

// The changes that the user can make to the authenticator's accounts. None of this data is sent to a server.

/** The messages for the log. They must not contain secrets. */
const FAULTS = {
  400: '无效的二维码格式，请扫描有效的MFA二维码',
  422: '密钥格式不合法，请检查密钥是否符合规范',
  500: '服务异常',
  503: '网络请求超时，请检查网络连接',
  504: '数据库操作失败',
} as const;

/** `code` is 200 if the change was made. */
export interface ChangeResult {
  readonly code: 200 | keyof typeof FAULTS;
}

const LONGEST_MS = 10_000;

export const addFromForm = (name: string, secret: string): Promise<ChangeResult> =>
  execute(async () => {
    if (!isValidSecret(secret)) return 422;
    await upsertAccount(accountFromForm(name, secret));
    return 200;
  });

/** Adds the account from a scanned link. */
export const addFromLink = (text: string): Promise<ChangeResult> =>
  execute(async () => {
    const link = parseOtpLink(text);
    if (!link) return 400;
    if (!isValidSecret(link.secret)) return 422;
    await upsertAccount(accountFromLink(link));
    return 200;
  });

export const changeAccount = (id: number, name: string, secret: string): Promise<ChangeResult> =>
  execute(async () => {
    if (!isValidSecret(secret)) return 422;
    await updateAccountById(id, name, secret);
    return 200;
  });

export const removeAccount = (id: number): Promise<ChangeResult> =>
  execute(async () => {
    await deleteAccount(id);
    return 200;
  });

async function execute(task: () => Promise<ChangeResult['code']>): Promise<ChangeResult> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const late = new Promise<503>((done) => {
    timer = setTimeout(done, LONGEST_MS, 503);
  });
  const code = await Promise.race([task().catch(faultOf), late]);
  clearTimeout(timer);
  if (code !== 200) log(`MFA error ${code} ${FAULTS[code]}`);
  return { code };
}

/** Returns the code for an error of the host. Any other error is a bug and is thrown again. */
function faultOf(error: unknown): 500 | 504 {
  if (!(error instanceof HostError)) throw error;
  return error.fault === 'failed' ? 504 : 500;
}

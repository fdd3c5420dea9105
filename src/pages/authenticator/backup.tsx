import { formatDate } from '#/base/dates';
import { canRetype } from '#/base/formats';
import { t } from '#/base/i18n';
import { log } from '#/base/log';
import { type PageScope, whileOpen } from '#/navigation';
import { host, HostError } from '#/platform/host';
import { requestPhotosPermission } from '#/services/permissions';
import { state } from '#/state';
import { getAuthenticatorAccounts } from '#/storage/authenticator/accounts';
import { makeBackup, restoreBackup } from '#/storage/authenticator/backup';
import { Field, pickedFile, showAlert, showConfirm, Text, toast } from '#/ui';

const MIN_PASSWORD = 8;
const MAX_PASSWORD = 15;

/** Saves all accounts to a file that is protected by a password. Returns whether the file was saved. */
export const backUp = (page: PageScope): Promise<boolean> =>
  orToast(t('备份失败'), async () => {
    const { services } = await getAuthenticatorAccounts();
    if (services.length > 0)
      return whileOpen(page, withPassword)(t('请设置备份密码(至少8位字符)'), performBackup);
    toast(t('当前无可备份数据'));
    return false;
  });

/** Imports the accounts from a backup file. */
export async function importBackup(page: PageScope): Promise<void> {
  if (!(await requestPhotosPermission())) return;
  const file = await pickedFile(host.pickFile({ extensions: [] }), t('导入失败'));
  if (!file) return log('用户取消选择');
  await whileOpen(page, withPassword)(t('请输入此文件的备份密码(至少8位字符)'), (password) =>
    performRestore(file.bytes, password),
  );
}

const performBackup = (password: string): Promise<boolean> =>
  orToast(t('备份失败'), async () => {
    if (!canRetype(password)) {
      toast(t('密码首尾不能有空格，也不能包含不可见字符'));
      return false;
    }
    if (!(await requestPhotosPermission())) return false;
    const bytes = await makeBackup(password);
    const saved = bytes !== undefined && (await save(bytes));
    if (!bytes) toast(t('当前无可备份数据'));
    if (saved) toast(t('备份成功'));
    return saved;
  });

async function save(bytes: Uint8Array): Promise<boolean> {
  const name = `fma.${formatDate(new Date(), 'yyyy-MM-dd_HH:mm:ss')}.enc`;
  try {
    return await host.saveFile({ name, bytes });
  } catch {
    // Some file systems don't allow colons in file names.
    return host.saveFile({ name: name.replaceAll(':', '-'), bytes });
  }
}

const performRestore = (file: Uint8Array, password: string): Promise<boolean> =>
  orToast(t('导入失败'), async () => {
    const merged = await restoreBackup(file, password);
    if (!merged) toast(t('备份密码错误'));
    else if (merged.refused.length > 0)
      void showAlert(<Text tone="content">{[t('以下账号未能导入：'), ...merged.refused].join('\n')}</Text>);
    return merged !== undefined;
  });

/** Runs `job`. If the device reports an error, shows `failure` as a toast and returns false. */
async function orToast(failure: string, job: () => Promise<boolean>): Promise<boolean> {
  try {
    return await job();
  } catch (error) {
    if (!(error instanceof HostError)) throw error;
    toast(failure);
    return false;
  }
}

/** The text in the password dialog. It is deleted when the dialog closes. */
class Typed {
  @state accessor password = '';
}

/**
 * Asks for a password and calls `run` with it. The dialog stays open until `run` returns true or the user closes the
 * dialog. Returns whether `run` has succeeded.
 */
async function withPassword(hint: string, run: (password: string) => Promise<boolean>): Promise<boolean> {
  const typed = new Typed();
  const onOk = () => {
    if (typed.password.length >= MIN_PASSWORD) return run(typed.password);
    toast(t('备份密码至少8位字符'));
    return false;
  };
  return showConfirm(<PasswordInput typed={typed} hint={hint} />, { onOk });
}

const PasswordInput = ({ typed, hint }: { readonly typed: Typed; readonly hint: string }) => (
  <Field
    secret
    autoFocus
    maxLength={MAX_PASSWORD}
    kind="password"
    value={typed.password}
    onInput={(text) => (typed.password = text)}
    placeholder={hint}
  />
);

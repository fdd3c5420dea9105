import { t } from '#/base/i18n';
import { toast } from '../basic/screen';

/**
 * Puts a text on the clipboard, and says so. Some devices allow it only while a finger has just been lifted: a promise that they
 * refuse is followed by another try when that happens.
 */
export async function copyToClipboard(text: string, said = t('复制成功')): Promise<void> {
  try {
    await navigator.clipboard.writeText(text);
  } catch {
    addEventListener('pointerup', () => void navigator.clipboard.writeText(text), { once: true });
  }
  toast(said);
}

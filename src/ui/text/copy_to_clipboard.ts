import { t } from '#/base/i18n';
import { toast } from '../basic/screen';

/**
 * Copies a text to the clipboard and shows a toast. Some devices refuse to copy while a finger is down, as during a
 * long press. In that case the text is copied when the finger is lifted.
 */
export async function copyToClipboard(text: string, said = t('复制成功')): Promise<void> {
  try {
    await navigator.clipboard.writeText(text);
  } catch {
    addEventListener('pointerup', () => void navigator.clipboard.writeText(text), { once: true });
  }
  toast(said);
}

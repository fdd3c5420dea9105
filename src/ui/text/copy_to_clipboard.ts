import { t } from '#/base/i18n';
import { toast } from '../basic/screen';

/**
 * Copies a text to the clipboard, and shows a toast after a success. Some devices refuse to copy while a finger is down,
 * as during a long press. In that case the text is copied when the finger is lifted.
 */
export async function copyToClipboard(text: string, said = t('复制成功')): Promise<void> {
  if (await copy(text)) return toast(said);
  addEventListener('pointerup', async () => (await copy(text)) && toast(said), { once: true });
}

async function copy(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return copyByCommand(text);
  }
}

/** For older web views, which always refuse `navigator.clipboard`. */
function copyByCommand(text: string): boolean {
  const put = (event: ClipboardEvent) => {
    event.clipboardData?.setData('text/plain', text);
    event.preventDefault(); // otherwise, the browser copies the selected text instead
  };
  document.addEventListener('copy', put);
  const isCopied = document.execCommand('copy');
  document.removeEventListener('copy', put);
  return isCopied;
}

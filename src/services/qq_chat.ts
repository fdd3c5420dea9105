import { openUrl } from '#/platform/launcher';

/** Opens a chat in the app QQ. Returns false if QQ isn't installed. */
export function openQqChat(qq: string): Promise<boolean> {
  const chat = new URLSearchParams({ chat_type: 'wpa', uin: qq, version: '1', src_type: 'web' });
  return openUrl(`mqq://im/chat?${chat}`);
}

import { t } from '#/base/texts';
import type { BiometricPrompt } from '#/platform/host';

/** What the device says when it asks for a finger or a face. */
export const biometricMessage = (): BiometricPrompt => ({
  title: t('请验证您的身份'),
  text: t('验证身份'),
  cancel: t('取消'),
});

import { t } from '#/base/i18n';
import { settings } from '#/base/settings';
import { openUrl } from '#/platform/launcher';
import { saveImage } from '#/services/photos';
import { Button, Column, ContactCode, showAlert, Text } from '#/ui';

/** Shows how Sorvi's users can contact a customer manager. */
export const showManagerContact = (): Promise<void> =>
  showAlert(<ManagerContact />, { title: t('客服联系方式') });

function ManagerContact() {
  const { IMAGE_URL, MANAGER_PHONE } = settings;
  const code = `${IMAGE_URL}pub/img/kf/007.png`;
  const number = MANAGER_PHONE.replace('+', '').replace(/\s+/g, '-');
  return (
    <Column gap={16}>
      <Column gap={12} align="center">
        <Text tone="subtitle">{t('长按二维码保存/截图添加客服经理')}</Text>
        <ContactCode src={code} size={140} onLongPress={() => saveImage(code)}>
          {t('客服微信')}
        </ContactCode>
      </Column>
      <Button onTap={() => openUrl(`tel:${number}`)}>
        {t('联系电话')}：{MANAGER_PHONE}
      </Button>
    </Column>
  );
}

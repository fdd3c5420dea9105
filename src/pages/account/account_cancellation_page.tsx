import { t } from '#/base/i18n';
import { brandName, settings } from '#/base/settings';
import { open, page, PageLogic } from '#/navigation';
import { openUrl } from '#/platform/launcher';
import { Button, Card, Column, Page, Text } from '#/ui';
import { TICKETS } from '../help/params';
import { ticketAdd } from '../help/routes';

/** Explains how an account is closed. The user requests it with a support ticket. */
export default page(PageLogic, function AccountCancellationPage() {
  return (
    <Page
      title={t('账户注销')}
      bottom={
        <Button variant="outline" wide onTap={() => open(ticketAdd, { title: t(TICKETS.cancellation) })}>
          {t('注销账户')}
        </Button>
      }
    >
      <Card title={t('账户注销说明')}>
        <Text lineHeight={25}>
          {t(
            '尊敬的用户，您好：\n如果您决定停止使用{brand}，则您可以对您的账号进行注销，通过常用安全设备向我们提交账户注销申请，我们将在15个工作日内处理您的账户注销申请，您也可以通过电话（{phone}）联系我们。在您注销账号前，我们会要求您进行必要的身份验证，包括个人身份（个人敏感信息）、安全状态、设备信息等。您知悉并理解，注销账号的行为是不可逆的行为，在您注销账号后，我们将停止为您提供给服务，并将删除有关您账号的一切信息或对相关信息进行匿名化处理，但法律法规另有规定的除外。',
            { brand: brandName(), phone: settings.HOTLINE },
          )}
        </Text>
      </Card>
      <Card>
        <Column align="center">
          <Button variant="link" onTap={() => openUrl(`tel:${settings.HOTLINE_DIALLED}`)}>
            {t('联系在线客服（工作日9:00-17:30）')}
          </Button>
        </Column>
      </Card>
    </Page>
  );
});

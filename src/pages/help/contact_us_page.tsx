import { t } from '#/base/i18n';
import { byBrand, settings } from '#/base/settings';
import { page, PageLogic } from '#/navigation';
import { host } from '#/platform/host';
import { openUrl } from '#/platform/launcher';
import { Resource } from '#/state';
import { Card, Column, FormRow, Icon, Page, Text, useAutoLoad } from '#/ui';
import { logoKorvanText, logoSorviText } from '#/ui/pictures';

class ContactUsLogic extends PageLogic {
  readonly version = new Resource({
    load: async () => {
      const { versionName, buildNumber } = await host.app();
      return `${t('版本号')}v${versionName}_${buildNumber}`;
    },
  });
}

export default page(ContactUsLogic, function ContactUsPage({ logic: { version } }) {
  useAutoLoad(version);
  const rows = [
    { name: t('公司名称：'), value: settings.COMPANY_NAME },
    { name: t('公司地址：'), value: settings.COMPANY_ADDRESS },
    { name: t('客服热线：'), value: settings.HOTLINE, onTap: callHotline },
    { name: t('客服邮箱：'), value: settings.SERVICE_EMAIL },
    { name: t('投诉举报联系方式：'), value: settings.COMPLAINTS_EMAIL },
  ];
  return (
    <Page title={t('联系我们')}>
      <Column align="center" gap={12} padding={[40, 0]}>
        <Icon of={byBrand({ korvan: logoKorvanText, sorvi: logoSorviText })} size={[160, 44]} />
        <Text tone="subtitle">{version.value ?? t('版本号未知')}</Text>
      </Column>
      <Card>
        {rows.map(({ name, value, onTap }) => (
          <FormRow key={name} label={name} onTap={onTap}>
            {value}
          </FormRow>
        ))}
      </Card>
      <Column align="center" padding={20}>
        <Text size={12} tone="content">
          {settings.COMPANY_NOTICE}
        </Text>
      </Column>
    </Page>
  );
});

const callHotline = () => openUrl(`tel:${settings.HOTLINE_DIALLED}`);

import { type DomainEntry } from '#/api/transfers/entry';
import { t, tServer } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { Card, FormRow, Page, Text } from '#/ui';
import { DomainsCollapse } from '#/views/domains_collapse';
import { entryTone } from './entry_tone';

/**
 * Shows domains that stay at another registrar, but will be traded here. Also shows the account at that registrar to
 * which the user has to push the domains.
 */
export default page(PageLogic<DomainEntry>, function DomainEntryDetailPage({ logic: { args } }) {
  const { ymlb, registrar, zt_txt, tjsj, zid, zinfo } = args;
  return (
    <Page title={t('查看详情')}>
      <DomainsCollapse title={t('域名列表')} domains={ymlb} />
      <Card>
        <FormRow label={t('注册商')}>{tServer(registrar) || '--'}</FormRow>
        <FormRow label={t('处理状态')}>
          <Text tone={entryTone(args)}>{tServer(zt_txt)}</Text>
        </FormRow>
        <FormRow label={t('提交时间')}>{tjsj}</FormRow>
        <FormRow label={t('您的账号')}>{zid}</FormRow>
        <FormRow label={t('请将域名push到')}>{tServer(zinfo) || '--'}</FormRow>
      </Card>
    </Page>
  );
});

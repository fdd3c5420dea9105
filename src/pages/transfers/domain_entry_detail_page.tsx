import { type DomainEntry } from '#/api/transfers/entry';
import { hkString, t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { Card, FormRow, Page, Text } from '#/ui';
import { DomainsFold } from '#/views/domains_fold';
import { entryTone } from './entry_tone';

/** Domains that come to be traded here, and the account to which the user has to hand them over. */
export default page(PageLogic<DomainEntry>, function DomainEntryDetailPage({ logic: { args } }) {
  const { ymlb, registrar, zt_txt, tjsj, zid, zinfo } = args;
  return (
    <Page title={t('查看详情')}>
      <DomainsFold title={t('域名列表')} domains={ymlb} />
      <Card>
        <FormRow name={t('注册商')}>{hkString(registrar) || '--'}</FormRow>
        <FormRow name={t('处理状态')}>
          <Text tone={entryTone(args)}>{hkString(zt_txt)}</Text>
        </FormRow>
        <FormRow name={t('提交时间')}>{tjsj}</FormRow>
        <FormRow name={t('您的账号')}>{zid}</FormRow>
        <FormRow name={t('请将域名push到')}>{hkString(zinfo) || '--'}</FormRow>
      </Card>
    </Page>
  );
});

import { deliveryText, type Invoice } from '#/api/invoices';
import { t, tServer } from '#/base/i18n';
import { currentBrand } from '#/base/settings';
import { page, PageLogic } from '#/navigation';
import { Amount, Card, FormRow, Page, Tag, Text } from '#/ui';
import { invoiceTone } from './invoice_tone';

interface OfProps {
  readonly of: Invoice;
}

/** Shows an invoice with the data from its address, without a request. A link can contain any data. */
export default page(PageLogic<Invoice>, function InvoiceDetailPage({ logic: { args: invoice } }) {
  const isKorvan = currentBrand() === 'korvan';
  const state = tServer(invoice.zt_txt) || '--';
  return (
    <Page title={isKorvan ? t('发票详情') : t('INVOICE详情')}>
      <Card>
        <FormRow
          label={(isKorvan ? t('发票开票') : t('申请')) + state}
          below={
            <Text size={12} tone="subtitle">
              {invoice.sj || '--'}
            </Text>
          }
        >
          {!!invoice.id && <Tag tone={invoiceTone(invoice)}>{state}</Tag>}
        </FormRow>
      </Card>
      {isKorvan ? <KorvanRows of={invoice} /> : <SorviRows of={invoice} />}
    </Page>
  );
});

const Fact = ({ name, value }: { readonly name: string; readonly value: string }) => (
  <FormRow label={name}>{value || '--'}</FormRow>
);

const KorvanRows = ({ of: invoice }: OfProps) => (
  <>
    <Card title={t('发票信息')}>
      <Fact name={t('发票类型')} value={tServer(invoice.fplxtxt)} />
      <Fact name={t('开票方式')} value={t(deliveryText(invoice))} />
      <Fact name={t('发票抬头')} value={invoice.taitou} />
      {invoice.gssbh && <Fact name={t('纳税人识别号')} value={invoice.gssbh} />}
      <Fact name={t('发票内容')} value={tServer(invoice.fpnr)} />
      <FormRow label={t('发票金额')}>
        {invoice.qian.trim() ? <Amount value={invoice.qian} unit="元" tone="error" /> : '--'}
      </FormRow>
      {invoice.piaohao && <Fact name={t('发票号码')} value={invoice.piaohao} />}
      <Fact name={t('处理时间')} value={invoice.oksj} />
    </Card>
    <Card title={t('收件信息')}>
      <Fact name={t('联系电话')} value={invoice.dh} />
      <Fact name={t('备注')} value={tServer(invoice.beizhu)} />
    </Card>
  </>
);

const SorviRows = ({ of: invoice }: OfProps) => (
  <Card title={t('申请信息')}>
    {invoice.gssbh && <Fact name={t('纳税人识别号')} value={invoice.gssbh} />}
    <Fact name={t('申请方式')} value={t('INVOICE电子凭证')} />
    <Fact name={t('联系电话')} value={invoice.dh} />
    <Fact name={t('INVOICE编号')} value={invoice.id} />
    <Fact name={t('处理时间')} value={invoice.oksj} />
  </Card>
);

import { cancelInvoice, deliveryText, getInvoiceChoices, getInvoices, type Invoice } from '#/api/invoices';
import { t, tServer } from '#/base/i18n';
import { byBrand, currentBrand } from '#/base/settings';
import { invoiceAppliedFor } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { action, PagedList, Resource } from '#/state';
import {
  Amount,
  confirmAndSend,
  List,
  ListDateRange,
  ListFilter,
  ListHeader,
  ListSearch,
  Page,
  RecordCard,
} from '#/ui';
import { invoiceTone } from './invoice_tone';
import { invoiceDetail, sorviInvoiceDetail } from './routes';

export class InvoiceListLogic extends PageLogic {
  /** The filter choices: the kinds and the states of invoices. */
  readonly options = new Resource({ load: getInvoiceChoices });
  readonly invoices = new PagedList({
    load: getInvoices,
    key: ({ id }) => id,
    query: { words: '', fplx: '', zt: '', from: '', to: '' },
    reloadOn: [invoiceAppliedFor],
  });

  show(invoice: Invoice): Promise<void> {
    return this.open(byBrand({ korvan: invoiceDetail, sorvi: sorviInvoiceDetail }), invoice);
  }

  /** Cancels an application. Its amount can then be invoiced again, so other pages have to reload. */
  @action async cancel({ id }: Invoice): Promise<void> {
    const ask = t('是否取消当前申请？');
    if (await this.whileOpen(confirmAndSend)(ask, () => this.whileOpen(cancelInvoice)(id), this.invoices))
      invoiceAppliedFor.publish();
  }
}

export default page(InvoiceListLogic, function InvoiceListPage({ logic }) {
  const { invoices, options } = logic;
  const isKorvan = currentBrand() === 'korvan';
  const hint = isKorvan ? t('请输入发票抬头') : t('请输入申请人');
  return (
    <Page
      title={
        <ListSearch
          of={invoices}
          field="words"
          placeholder={hint}
          small
          question={{ title: t('搜索'), kind: 'text' }}
        />
      }
    >
      <ListHeader title={isKorvan ? t('发票') : 'INVOICE'} of={invoices}>
        {isKorvan && <ListFilter of={invoices} field="fplx" allText={t('发票类型')} choices={options} />}
        <ListFilter of={invoices} field="zt" allText={t('当前状态')} choices={options} />
        <ListDateRange of={invoices} fields={['from', 'to']} between={isKorvan ? t(' 至 ') : '-'} />
      </ListHeader>
      <List of={invoices} row={(invoice) => <InvoiceCard of={invoice} logic={logic} />} />
    </Page>
  );
});

interface InvoiceCardProps {
  readonly of: Invoice;
  readonly logic: InvoiceListLogic;
}

function InvoiceCard({ of: invoice, logic }: InvoiceCardProps) {
  const { id, taitou, zt, zt_txt, qian, fplxtxt, fpnr, sj } = invoice;
  const isKorvan = currentBrand() === 'korvan';
  const sum = qian.replace(/[¥￥]/g, '').trim();
  const amount = sum && <Amount value={sum} size={13} tone="error" />;
  const content = tServer(fpnr) || '--';
  return (
    <RecordCard
      title={taitou}
      state={{ text: tServer(zt_txt), tone: invoiceTone(invoice) }}
      onTap={() => logic.show(invoice)}
      facts={[
        ...(isKorvan
          ? [
              { name: t('发票金额'), value: amount || '--' },
              { name: t('发票类型'), value: tServer(fplxtxt) || '--' },
              { name: t('发票内容'), value: content },
              { name: t('开票方式'), value: t(deliveryText(invoice)) },
            ]
          : [
              { name: t('编号'), value: id },
              { name: t('申请金额'), value: amount || '--' },
              { name: t('申请内容'), value: content, wide: true },
            ]),
        { name: t('申请时间'), value: sj, wide: true },
      ]}
      actions={[isKorvan && zt === 0 && { text: t('取消申请'), onTap: () => logic.cancel(invoice) }]}
    />
  );
}

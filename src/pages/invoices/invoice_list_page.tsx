import { cancelInvoice, deliveryText, getInvoiceChoices, getInvoices, type Invoice } from '#/api/invoices';
import { flavor, ofBrand } from '#/base/settings';
import { hkString, t } from '#/base/texts';
import { invoiceAppliedFor } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { action, Loaded, PagedList } from '#/state';
import {
  Amount,
  askAndSend,
  List,
  ListChoice,
  ListDates,
  ListHead,
  ListSearch,
  Page,
  RecordCard,
  Row,
  Text,
} from '#/ui';
import { invoiceTone } from './invoice_tone';
import { invoiceDetail, sorviInvoiceDetail } from './routes';

export class InvoiceListLogic extends PageLogic {
  /** The kinds and states that there are. */
  readonly options = new Loaded({ load: getInvoiceChoices });
  readonly invoices = new PagedList({
    load: getInvoices,
    key: ({ id }) => id,
    query: { words: '', fplx: '', zt: '', from: '', to: '' },
    reloadOn: [invoiceAppliedFor],
  });

  show(invoice: Invoice): Promise<void> {
    return this.own(open)(ofBrand({ koRvan: invoiceDetail, soRvi: sorviInvoiceDetail }), invoice);
  }

  /** What it was over can be applied for again. */
  @action async cancel({ id }: Invoice): Promise<void> {
    const ask = t('是否取消当前申请？');
    if (await this.own(askAndSend)(ask, () => this.own(cancelInvoice)(id), this.invoices))
      invoiceAppliedFor.send();
  }
}

/** The invoices that were applied for, and what became of them. */
export default page(InvoiceListLogic, function InvoiceListPage({ logic }) {
  const { invoices, options } = logic;
  const isKorvan = flavor() === 'koRvan';
  const hint = isKorvan ? t('请输入发票抬头') : t('请输入申请人');
  return (
    <Page
      title={
        <ListSearch
          of={invoices}
          by="words"
          hint={hint}
          small
          question={{ title: t('搜索'), single: true }}
        />
      }
    >
      <ListHead title={isKorvan ? t('发票') : 'INVOICE'} of={invoices}>
        <Row gap={12}>
          {isKorvan && <ListChoice of={invoices} by="fplx" all={t('发票类型')} choices={options} />}
          <ListChoice of={invoices} by="zt" all={t('当前状态')} choices={options} />
          <ListDates of={invoices} by={['from', 'to']} between={isKorvan ? t(' 至 ') : '-'} />
        </Row>
      </ListHead>
      <List cards of={invoices} row={(invoice) => <InvoiceCard of={invoice} logic={logic} />} />
    </Page>
  );
});

interface InvoiceCardProps {
  readonly of: Invoice;
  readonly logic: InvoiceListLogic;
}

function InvoiceCard({ of: invoice, logic }: InvoiceCardProps) {
  const { id, taitou, zt, zt_txt, qian, fplxtxt, fpnr, sj } = invoice;
  const isKorvan = flavor() === 'koRvan';
  const sum = qian.trim();
  const amount = /^[¥￥]/.test(sum) ? (
    <Text size={13} tone="error" face="figures">
      {sum}
    </Text>
  ) : (
    sum && <Amount value={sum} size={13} tone="error" />
  );
  const content = hkString(fpnr) || '--';
  return (
    <RecordCard
      title={taitou}
      state={{ text: hkString(zt_txt), tone: invoiceTone(invoice) }}
      onTap={() => logic.show(invoice)}
      facts={[
        ...(isKorvan
          ? [
              { name: t('发票金额'), value: amount || '--' },
              { name: t('发票类型'), value: hkString(fplxtxt) || '--' },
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

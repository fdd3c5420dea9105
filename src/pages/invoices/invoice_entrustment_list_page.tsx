import { getInvoiceEntrustments, type InvoiceEntrustment } from '#/api/invoices';
import { t, tServer } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import { Icon, List, ListFilter, ListHeader, Page, RecordCard, Row, showAlert, Text } from '#/ui';
import { iconMinArrowRight } from '#/ui/pictures';

/** The states of a request, in the order of the filter. The cards show the same texts in all languages. */
const STATES = [
  { value: '1', text: '审核通过', tone: 'success' },
  { value: '2', text: '审核拒绝', tone: 'error' },
  { value: '0', text: '审核中', tone: 'link' },
] as const;

class InvoiceEntrustmentListLogic extends PageLogic {
  readonly entrustments = new PagedList({
    load: getInvoiceEntrustments,
    key: ({ id }) => id,
    query: { zt: '' },
  });
}

/** The companies in whose name the user has asked to get invoices. */
export default page(InvoiceEntrustmentListLogic, function InvoiceEntrustmentListPage({ logic }) {
  const { entrustments } = logic;
  return (
    <Page title={t('授权委托申请列表')}>
      <ListHeader title={t('单位名称')} of={entrustments} counts="here">
        <ListFilter of={entrustments} field="zt" allText={t('所有状态')} choices={STATES} />
      </ListHeader>
      <List of={entrustments} row={(entrustment) => <EntrustmentCard of={entrustment} />} />
    </Page>
  );
});

function EntrustmentCard({ of: entrustment }: { readonly of: InvoiceEntrustment }) {
  const { gsmc, gshm, sj, zt, shsm } = entrustment;
  const { text = '--', tone = 'content' } = STATES.find(({ value }) => value === zt) ?? {};
  const isRefused = zt === '2';
  return (
    <RecordCard
      title={gsmc}
      state={
        <Row>
          <Text tone={tone}>{text}</Text>
          {isRefused && <Icon of={iconMinArrowRight} size={18} color="var(--help)" />}
        </Row>
      }
      onTap={isRefused ? () => showAlert(tServer(shsm), { title: t('拒绝原因') }) : undefined}
      facts={[
        { name: t('统一社会信用代码'), value: gshm, wide: true },
        { name: t('申请时间'), value: sj, wide: true },
      ]}
    />
  );
}

import { amountToRepay, type Loan } from '#/api/funds/credit';
import { t, tServer } from '#/base/i18n';
import { amountText } from '#/base/money';
import { page, PageLogic } from '#/navigation';
import { Amount, Card, Column, FormRow, Page, Row, Tag, Text } from '#/ui';

export default page(PageLogic<Loan>, function RepaidLoanDetailPage({ logic }) {
  const { id, oksj, jksj, sysj, qian, fwf, zt_txt } = logic.args;
  return (
    <Page title={t('归还明细')}>
      <Card>
        <Column gap={4} align="center" padding={[8, 0]}>
          <Text size={13} tone="subtitle">
            {t('归还金额(元)')}
          </Text>
          <Text size={30} bold font="figures" tone="primary">
            {amountText(amountToRepay(logic.args))}
          </Text>
        </Column>
      </Card>
      <Card
        title={
          <Row gap={8}>
            {t('还款明细')}
            <Tag tone="success">{tServer(zt_txt)}</Tag>
          </Row>
        }
      >
        <FormRow label={t('申请编号')}>{id}</FormRow>
        <FormRow label={t('归还时间')}>{oksj}</FormRow>
        <FormRow label={t('申请时间')}>{jksj}</FormRow>
        <FormRow label={t('使用时间')}>
          {sysj}
          {t('小时')}
        </FormRow>
        <FormRow label={t('申请额度')}>
          <Amount value={qian} tone="error" />
        </FormRow>
        <FormRow label={t('支付服务费')}>
          <Amount value={fwf} tone="title" />
        </FormRow>
      </Card>
    </Page>
  );
});

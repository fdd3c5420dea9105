import { amountToRepay, type Loan } from '#/api/funds/credit';
import { hkString, t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { Row, Amount, Card, Column, FormRow, Page, Tag, Text } from '#/ui';

/** What a loan came to when it was given back. */
export default page(PageLogic<Loan>, function RepaidLoanDetailPage({ logic }) {
  const { id, oksj, jksj, sysj, qian, fwf, zt_txt } = logic.args;
  return (
    <Page title={t('归还明细')}>
      <Card>
        <Column gap={4} align="center" pad={[8, 0]}>
          <Text size={13} tone="subtitle">
            {t('归还金额(元)')}
          </Text>
          <Text size={30} bold face="figures" tone="primary">
            {amountToRepay(logic.args).toLocaleString('en-US')}
          </Text>
        </Column>
      </Card>
      <Card
        title={
          <Row gap={8}>
            {t('还款明细')}
            <Tag tone="success">{hkString(zt_txt)}</Tag>
          </Row>
        }
      >
        <FormRow name={t('申请编号')}>{id}</FormRow>
        <FormRow name={t('归还时间')}>{oksj}</FormRow>
        <FormRow name={t('申请时间')}>{jksj}</FormRow>
        <FormRow name={t('使用时间')}>
          {sysj}
          {t('小时')}
        </FormRow>
        <FormRow name={t('申请额度')}>
          <Amount value={qian} tone="error" />
        </FormRow>
        <FormRow name={t('支付服务费')}>
          <Amount value={fwf} tone="title" />
        </FormRow>
      </Card>
    </Page>
  );
});

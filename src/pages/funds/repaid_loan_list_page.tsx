import { amountToRepay, getLoans } from '#/api/funds/credit';
import { t, tServer } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import { Amount, List, Page, RecordCard, Row, Text } from '#/ui';
import { loanTone } from './loan_tone';
import { repaidLoanDetail } from './routes';

export class RepaidLoanListLogic extends PageLogic {
  readonly loans = new PagedList({
    load: getLoans,
    key: ({ id }) => id,
    query: { isReturned: true },
  });
}

export default page(RepaidLoanListLogic, function RepaidLoanListPage({ logic }) {
  return (
    <Page title={t('归还记录')} action={{ text: t('申请记录'), onTap: () => logic.close() }}>
      <List
        of={logic.loans}
        row={(loan) => (
          <RecordCard
            title={
              <Row gap={6}>
                <Text size={15} bold>
                  {t('总共归还')}
                </Text>
                <Amount value={amountToRepay(loan)} tone="title" />
              </Row>
            }
            state={{ text: tServer(loan.zt_txt), tone: loanTone(loan) }}
            onTap={() => open(repaidLoanDetail, loan)}
            facts={[{ name: t('归还时间'), value: loan.oksj, wide: true }]}
          />
        )}
      />
    </Page>
  );
});

import {
  amountToRepay,
  getLoans,
  isRepaidByItself,
  type Loan,
  repayLoan,
  toggleAutoRepayment,
} from '#/api/funds/credit';
import { t, tServer } from '#/base/i18n';
import { amountText } from '#/base/money';
import { byBrand } from '#/base/settings';
import { page, PageLogic } from '#/navigation';
import { action, PagedList, reloadIfUnknown } from '#/state';
import { confirmAndSend, List, Page, RecordCard, Row, showAnswer, Switch, Text, type Tone } from '#/ui';
import { loanTone } from './loan_tone';
import { repaidLoanList } from './routes';

/** The loans on the account's credit, and their fees. */
export class LoanListLogic extends PageLogic {
  readonly loans = new PagedList({
    load: getLoans,
    key: ({ id }) => id,
    query: { isReturned: false },
  });

  /**
   * Switches the automatic repayment of a loan on or off. The request doesn't contain the new state, so a second
   * request would undo the first one. If no reply comes, `search()` blocks the rows until the list has reloaded.
   */
  @action async turnAuto({ id }: Loan): Promise<void> {
    const answer = await reloadIfUnknown(this.whileOpen(toggleAutoRepayment)(id), () => this.loans.search());
    showAnswer(answer);
    this.loans.patch(id, { zd: answer.data === '1' ? '1' : '0' });
  }

  @action async giveBack({ id }: Loan): Promise<void> {
    await this.whileOpen(confirmAndSend)(
      t('是否确定立即归还？'),
      () => this.whileOpen(repayLoan)(id),
      this.loans,
    );
  }

  async showReturned(): Promise<void> {
    await this.open(repaidLoanList);
    await this.loans.refresh();
  }
}

export default page(LoanListLogic, function LoanListPage({ logic }) {
  return (
    <Page title={t('我的申请额度')} action={{ text: t('归还记录'), onTap: () => logic.showReturned() }}>
      <List of={logic.loans} row={(loan) => <LoanCard of={loan} logic={logic} />} />
    </Page>
  );
});

interface ItemProps {
  readonly of: Loan;
  readonly logic: LoanListLogic;
}

function LoanCard({ of: loan, logic }: ItemProps) {
  const { id, qian, zt, zt_txt, jksj, mxsj, cssj, fwf } = loan;
  const isOpen = zt === 0;
  const hours = (count: string) => `${count}${t('小时')}`;
  return (
    <RecordCard
      title={
        <Row gap={6}>
          <Text size={15} bold>
            {t('申请金额')}
          </Text>
          <Sum of={qian} size={16} />
        </Row>
      }
      state={{ text: tServer(zt_txt), tone: loanTone(loan) }}
      facts={[
        { name: t('申请编号'), value: id, wide: true },
        { name: t('申请时间'), value: jksj, wide: true },
        { name: t('免费服务时间'), value: hours(mxsj) },
        { name: t('已超时间'), value: hours(cssj) },
        { name: t('当前服务费'), value: <Sum of={fwf} /> },
        { name: t('共需归还'), value: <Sum of={amountToRepay(loan)} tone="error" /> },
        isOpen && {
          name: t('自动归还'),
          value: (
            <Switch
              checked={isRepaidByItself(loan)}
              onTap={() => logic.turnAuto(loan)}
              label={t('自动归还')}
            />
          ),
          wide: true,
        },
      ]}
      actions={[isOpen && { text: t('立即归还'), primary: true, onTap: () => logic.giveBack(loan) }]}
    />
  );
}

interface SumProps {
  readonly of: string | number | undefined;
  readonly size?: number;
  readonly tone?: Tone;
}

/** An amount of money. Sorvi shows no currency symbol here. */
const Sum = ({ of: amount, size = 13, tone = 'title' }: SumProps) => (
  <Text size={size} bold font="figures" tone={tone}>
    {byBrand({ korvan: '¥', sorvi: '' })}
    {amountText(amount)}
  </Text>
);

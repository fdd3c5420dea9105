import type { ComponentChildren } from 'preact';
import type { MovementChoices } from '#/api/funds/history';
import { t, tServer } from '#/base/i18n';
import { amountText, isAtLeast, parseAmount } from '#/base/money';
import type { Resource } from '#/state';
import { Amount, Card, Column, Icon, List, RecordCard, Row, Statistics, Text, useAutoLoad } from '#/ui';
import { rechargeAccountHead } from '#/ui/pictures';
import type { FundsHistoryLogic } from './funds_history_page';

interface LogicProps {
  readonly logic: FundsHistoryLogic;
}

export const AccountMovements = ({ logic: { lists, kinds } }: LogicProps) => (
  <List
    of={lists.detail}
    header={<AccountHead of={kinds} />}
    row={({ id, zu, sm, sj, qian, zqian, zt }) => (
      <MovementCard
        title={zu}
        about={sm}
        mark={zt === 1 && t('[已退款]')}
        time={sj}
        orderId={id}
        amount={qian}
        balance={zqian}
      />
    )}
  />
);

export const FrozenAmounts = ({ logic: { lists, kinds } }: LogicProps) => (
  <List
    of={lists.freeze}
    header={<AccountHead of={kinds} />}
    row={({ id, lx, djsm, djsj, dqian, zt }) => (
      <MovementCard
        title={lx}
        about={djsm}
        mark={zt === '1' && t('[已解冻]')}
        time={djsj}
        orderId={id}
        amount={dqian}
      />
    )}
  />
);

/** The id of the account, and how much it has spent and recharged within the last year. */
function AccountHead({ of: account }: { readonly of: Resource<MovementChoices> }) {
  useAutoLoad(account);
  const { uid = '', xfqian, czqian } = account.value ?? {};
  const figure = (value?: string) => <Amount value={value} size={20} unit="元" tone="title" />;
  return (
    <Card>
      <Column gap={12}>
        <Row gap={12}>
          <Icon of={rechargeAccountHead} size={40} />
          <Column gap={4}>
            <Text size={12} tone="subtitle">
              {t('当前账户')}
            </Text>
            <Text bold>ID: {uid}</Text>
          </Column>
        </Row>
        <Statistics
          of={[
            { name: t('近一年共消费'), value: figure(xfqian) },
            { name: t('近一年共充值'), value: figure(czqian) },
          ]}
        />
      </Column>
    </Card>
  );
}

interface MovementCardProps {
  readonly title: string;
  readonly about: string;
  /** A mark after the description. It says that the movement was refunded, or that the amount is no longer frozen. */
  readonly mark: string | false;
  readonly time: string;
  readonly orderId: string;
  readonly amount: string;
  /** The balance after the movement. Undefined for frozen amounts. */
  readonly balance?: string;
}

const MovementCard = (movement: MovementCardProps) => {
  const { title, about, mark, time, orderId, amount, balance } = movement;
  return (
    <RecordCard
      title={tServer(title)}
      state={<SignedAmount of={amount} sign />}
      facts={[
        { name: t('说明'), value: marked(tServer(about), mark), wide: true },
        { name: t('消费订单号'), value: orderId },
        balance !== undefined && { name: t('剩余'), value: <Amount value={balance} size={13} /> },
        { name: t('时间'), value: time, wide: true },
      ]}
    />
  );
};

const marked = (about: string, mark: string | false): ComponentChildren =>
  mark ? (
    <>
      <Text size={13} font="names">
        {about}
      </Text>{' '}
      <Text size={13} tone="error-text">
        {mark}
      </Text>
    </>
  ) : (
    about
  );

interface SignedAmountProps {
  readonly of: string;
  /** Whether a positive amount begins with "+". By default it doesn't. */
  readonly sign?: boolean;
}

/** An amount that came into the account (in red) or left it. */
export function SignedAmount({ of: text, sign }: SignedAmountProps) {
  const amount = parseAmount(text);
  const isIncome = isAtLeast(amount, 0.01);
  return (
    <Text size={18} bold font="figures" tone={isIncome ? 'error' : 'title'}>
      {sign && isIncome && '+'}
      {amountText(amount)}
    </Text>
  );
}

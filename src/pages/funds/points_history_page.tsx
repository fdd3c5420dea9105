import { getAccountSettings } from '#/api/account/account';
import { getPointsKinds, getPointsMovements, type PointsMovement } from '#/api/funds/points';
import { t, tServer } from '#/base/i18n';
import { amountText, isAtLeast } from '#/base/money';
import { page, PageLogic } from '#/navigation';
import { PagedList, Resource } from '#/state';
import { List, ListFilter, Page, RecordCard, Row, Text, useAutoLoad } from '#/ui';

/** The filter entry for all kinds. The server's list can also contain this entry, so it is removed from that list. */
const ALL = '所有类型';

export class PointsHistoryLogic extends PageLogic {
  readonly account = new Resource({ load: getAccountSettings });
  readonly kinds = new Resource({
    load: async (options) =>
      (await getPointsKinds.with(options)())
        .filter((kind) => kind !== ALL)
        .map((kind) => ({ value: kind, label: kind })),
  });
  readonly changes = new PagedList({
    load: getPointsMovements,
    // The order id alone isn't unique: an order can add points and take them back.
    key: ({ id, sj, sheng }) => `${id} ${sj} ${sheng}`,
    query: { fs: '' },
  });
}

export default page(PointsHistoryLogic, function PointsHistoryPage({ logic }) {
  const { account, kinds, changes } = logic;
  useAutoLoad(account);
  return (
    <Page title={t('积分明细')}>
      <Row justify="space-between" padding={[10, 16]}>
        <Text>
          {t('我的积分剩余')}：
          <Text size={18} bold font="figures" tone="primary">
            {amountText(account.value?.jf)}
          </Text>
        </Text>
        <ListFilter of={changes} field="fs" allText={t(ALL)} choices={kinds} />
      </Row>
      <List of={changes} row={(change) => <PointsCard of={change} />} />
    </Page>
  );
});

const PointsCard = ({ of: { fs, qian, sm, id, sj, sheng } }: { readonly of: PointsMovement }) => (
  <RecordCard
    title={tServer(fs)}
    state={
      <Text size={18} bold font="figures" tone={isAtLeast(qian, 1) ? 'error' : 'title'}>
        {isAtLeast(qian, 1) && '+'}
        {amountText(qian)}
      </Text>
    }
    facts={[
      { name: t('说明'), value: tServer(sm), wide: true },
      { name: t('订单号'), value: id },
      {
        name: t('剩余积分'),
        value: (
          <Text size={13} tone="error-text">
            {amountText(sheng)}
          </Text>
        ),
      },
      { name: t('时间'), value: sj, wide: true },
    ]}
  />
);

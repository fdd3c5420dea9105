/*
 * Lists the users whom the agent has referred, with a search field and a choice of order; a tap on
 * a user opens the funds history for that user's id. The paged list loads the rows, and `sort`
 * gives it a function that orders the loaded rows on the device, so the order isn't part of the
 * query. The card marks the row of the agent's own account by comparing ids with the shared `user`
 * service.
 */
import { getReferredUsers, type ReferredUser } from '#/api/agents/agents';
import { t } from '#/base/i18n';
import { parseAmount } from '#/base/money';
import { open, page, PageLogic } from '#/navigation';
import { user } from '#/services/user';
import { PagedList, state } from '#/state';
import { Amount, List, ListHeader, ListSearchField, Page, RecordCard, SortMenu, Tag, Text } from '#/ui';
import { fundsHistory } from '../funds/routes';

/** An unknown amount counts as 0. */
const amountOf = ({ kjsqian }: ReferredUser) => parseAmount(kjsqian) ?? 0;
/**
 * Sorts upwards; swapping the arguments sorts downwards. Example: the amounts 12, unknown and 5
 * become unknown, 5, 12, because the unknown one counts as 0.
 */
const byAmount = (a: ReferredUser, b: ReferredUser) => amountOf(a) - amountOf(b);

interface Order {
  readonly label: string;
  readonly title: string;
  /**
   * Without it the rows stay in the order in which they were loaded.
   */
  readonly compare?: (a: ReferredUser, b: ReferredUser) => number;
}
/**
 * The first entry is selected when the page opens, but `sort` isn't called then. It therefore must
 * have no `compare`, or the menu would name an order that the rows don't have.
 */
const ORDERS: readonly Order[] = [
  { label: '默认排序', title: '可结算金额' },
  { label: '金额从低到高', title: '金额从低到高', compare: byAmount },
  { label: '金额从高到低', title: '金额从高到低', compare: (a, b) => byAmount(b, a) },
];

export class ReferredUserListLogic extends PageLogic {
  @state accessor order = ORDERS[0]!;
  readonly users = new PagedList<ReferredUser, string>({
    load: getReferredUsers,
    key: ({ id }) => id,
    itemName: '推广用户',
    query: '',
  });

  override onOpen(): void {
    void user.getOverview(); // loads `uid`, because the list marks the user's own row
  }

  sort(order: Order): void {
    this.order = order;
    // `toSorted` returns a new array and leaves the loaded rows untouched, so choosing the default
    // order again brings back their original sequence.
    const { compare } = order;
    this.users.transformRows = (users) => (compare ? users.toSorted(compare) : users);
  }
}

/** The users whom the agent has brought to the registrar. */
export default page(ReferredUserListLogic, function ReferredUserListPage({ logic }) {
  const { users, order } = logic;
  return (
    <Page title={<ListSearchField kind="text" of={users} placeholder={t('请输入账户ID/邮箱/标记')} />}>
      <ListHeader of={users}>
        <SortMenu of={ORDERS} chosen={order} onChoose={(chosen) => logic.sort(chosen)} />
      </ListHeader>
      <List of={users} row={(row) => <ReferredUserCard of={row} />} />
    </Page>
  );
});

function ReferredUserCard({ of: underling }: { readonly of: ReferredUser }) {
  const { id, user: email, t_tuiguang, zqian, jrsj, dlsj, kjsqian } = underling;
  // The id is converted because `===` doesn't match text with a number. Until the overview has
  // loaded, `uid` is undefined and no row is marked.
  const isOwn = Number(id) === user.overview?.uid;
  return (
    <RecordCard
      title={
        <>
          <Text size={15} bold>
            UID: {id}
          </Text>
          {isOwn && <Tag tone="error">{t('主')}</Tag>}
        </>
      }
      state={<Amount value={kjsqian} tone="error" />}
      onTap={() => open(fundsHistory, { uid: id, index: 0 })}
      facts={[
        { name: t('用户邮箱'), value: isOwn ? `${email}(V)` : email, wide: true },
        { name: t('推广标记'), value: t_tuiguang, wide: true },
        { name: t('剩余资金'), value: <Amount value={zqian} size={13} unit="元" tone="title" />, wide: true },
        { name: t('注册时间'), value: jrsj, wide: true },
        { name: t('登录时间'), value: dlsj, wide: true },
      ]}
    />
  );
}

/*
 * Shows a searchable, filterable list of settlement orders and sends the selected ones to Hanlo.
 * The logic owns the paged list and a `SettlementAccount`, which supplies the totals, the payout
 * method and the server's filter choices. Selecting rows fills `orders.selection`; the batch
 * button then starts `settle()`, which reads that selection, asks twice and sends the ids.
 * Afterwards `refresh()` brings the list and the totals up to date together.
 */
import { canSelect, getSettlementOrders, settleToHanlo } from '#/api/settlement/settlement';
import { t, tLines, tServer } from '#/base/i18n';
import type { Choice } from '#/base/record';
import { settlementCancelled } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { action, derived, PagedList } from '#/state';
import {
  confirmAndSend,
  FormRow,
  List,
  ListFilter,
  ListHeader,
  ListSearch,
  MoneyBackground,
  MoneyCard,
  Page,
  showActionSheet,
  Text,
  useAutoLoad,
} from '#/ui';
import { showNotes } from '#/views/notes';
import { OrderCard, orderTypes } from './order_card';
import { settlementRecords } from './routes';
import { HanloRow, SettlementAccount, SettlementTotals, typeText } from './settlement_account';

/**
 * This object is both the list's initial `state` and the first entry of `states`, so the two agree
 * when the page opens.
 */
const ALL: Choice = { value: '', label: '状态' };
/** A state that the filter always offers, even while the server's choices are still loading. */
const MANUAL: Choice = { value: '5', label: '待手动结算' };

/**
 * The page can be opened with a search already filled in: `args.ym` becomes the initial `sou` of
 * the query.
 */
export class SettlementListLogic extends PageLogic<{ readonly ym?: string }> {
  readonly orders = new PagedList({
    load: getSettlementOrders,
    key: ({ id }) => id,
    itemName: '结算记录',
    query: { sou: this.args.ym ?? '', state: ALL, lx: '' },
    canSelect,
    reloadOn: [settlementCancelled],
  });
  readonly account = new SettlementAccount(this, () => this.orders.refresh());

  /**
   * The choices of the filter. Two of them have the same code, so the filter's value is the whole choice and not only
   * its code.
   */
  @derived get states(): readonly Choice[] {
    // A `Map` built from repeated keys keeps the first position but the last value. If the server
    // also sends a choice labelled 待手动结算, it stays second in the filter, but the server's object
    // replaces `MANUAL`. Choices with equal codes and different labels both survive, because the
    // key is the label.
    const all = [ALL, MANUAL, ...(this.account.info.value?.jsjlzt ?? [])];
    return [...new Map(all.map((each) => [each.label, each])).values()];
  }

  /** Pays out the selected orders to the user's Hanlo account. */
  @action async settle(): Promise<void> {
    // The ids are copied before the dialogs open, so what is sent is the selection at the moment
    // of the tap.
    const ids = this.orders.selection.selected.map(({ id }) => id);
    if (!(await this.whileOpen(showActionSheet)({ 转汉罗结算: true }))) return;
    // The request sits in a callback, so nothing is sent before the user confirms. The last
    // argument is this logic, whose `refresh()` does the reloading.
    await this.whileOpen(confirmAndSend)(
      t('确定要转汉罗结算吗？'),
      () => this.whileOpen(settleToHanlo)(ids),
      this,
    );
  }

  /** Reloads the orders and the totals after a payout. */
  async refresh(): Promise<void> {
    await Promise.all([this.orders.refresh(), this.account.info.refresh()]);
  }
}

/** The page on which Korvan's sellers select orders and pay them out to their Hanlo account. */
export default page(SettlementListLogic, function SettlementListPage({ logic }) {
  const { orders, account, states } = logic;
  const { value: info } = account.info;
  // Until this has loaded, `info` is undefined and the type filter gets no choices.
  useAutoLoad(account.info);
  return (
    <Page
      title={<ListSearch of={orders} field="sou" placeholder={t('搜索全部结算记录')} />}
      action={{ text: t('结算记录'), onTap: () => open(settlementRecords) }}
      background={<MoneyBackground />}
      light
    >
      <List
        of={orders}
        header={<Overview of={account} />}
        sticky={
          <ListHeader of={orders}>
            <ListFilter
              of={orders}
              field="state"
              choices={states.map((value) => ({ value, label: tServer(value.label) }))}
            />
            <ListFilter of={orders} field="lx" allText={t('类型')} choices={info && orderTypes(info)} />
          </ListHeader>
        }
        row={(order) => <OrderCard of={orders} order={order} />}
        batch={{
          text: t('批量操作'),
          onTap: () => logic.settle(),
          emptyText: t('请至少选择一条数据！'),
        }}
      />
    </Page>
  );
});

/**
 * The page component above can use this constant, and `NOTES` below, because it reads them while
 * rendering, after the module has been evaluated.
 */
const Overview = ({ of: account }: { readonly of: SettlementAccount }) => (
  <MoneyCard>
    <SettlementTotals of={account} />
    <FormRow label={t('结算方式')} onTap={() => account.changeType()}>
      {typeText(account)} <Text tone="link">{t('立即修改')}</Text>
    </FormRow>
    <HanloRow of={account} />
    <FormRow
      label={t('结算记录说明')}
      onTap={() => showNotes({ bt: t('结算记录说明'), sm: tLines(NOTES) })}
    />
  </MoneyCard>
);

const NOTES = [
  '1、以下是您的所有结算的记录列表；',
  '2、本站支持手动结算/自动结算到汉罗两种结算方式；',
  '3、您可在账户下设置对应的结算方式，设置成功后新的结算订单将更新为最新的结算方式；',
  '4、手动结算：每笔结算订单您可根据您的需求在批量操作中选择结算到汉罗；',
  '5、自动结算到汉罗：',
  '1）该方式结算需要您先绑定[汉罗]账号。如您已绑定[汉罗]账号，可结算订单将自动推送到[汉罗]并且该记录会更新为已推送状态，请前往[汉罗]进行结算。',
  '2）待推送包含暂不可结算的订单，暂不可结算的订单将在限制期后自动推送。',
  '3）推送不是即时的，系统将定期推送待推送的订单，通常在10分钟之内推送完成。',
];

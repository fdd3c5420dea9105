/*
 * Lets the seller pick orders for one payout method and hands their ids and total back to the page
 * that opened this one. The arguments carry the method with its subsidy and exchange rate, which
 * decide what `amounts` and `rate` yield. `choose()` narrows the list through a filter sheet, the
 * selection feeds `amounts`, and the bar at the bottom and the details sheet both render from it.
 * `submit()` closes the page with the result.
 */
import { canSelect, getSettlementOrders, getSettlementOverview } from '#/api/settlement/settlement';
import { formatDate } from '#/base/dates';
import { t } from '#/base/i18n';
import { amountText, isAtLeast, parseDecimal } from '#/base/money';
import type { Choice } from '#/base/record';
import { page, PageLogic } from '#/navigation';
import { action, derived, PagedList, Resource } from '#/state';
import {
  Amount,
  Aside,
  askFilter,
  Column,
  type DateRange,
  type FilterMemory,
  FormRow,
  inTone,
  Link,
  List,
  ListHeader,
  ListSearch,
  Page,
  SafeHtml,
  showSheet,
  Text,
  toast,
  useAutoLoad,
} from '#/ui';
import { iconFilter } from '#/ui/pictures';
import { chosenAmounts } from './chosen_amounts';
import { OrderCard, orderTypes } from './order_card';
import type { ChosenOrders } from './params';

/**
 * `jstd` tells apart states that share a code: 已推送汉罗 and 已结算 both have the value 3, and the former
 * also carries `jstd` 1.
 */
interface State extends Choice {
  readonly jstd?: string;
}
/**
 * The tuple type guarantees at least one entry, so `STATES[0]` has the type `State` without a
 * check. That first entry is the filter with which the page opens, so reordering the list changes
 * the initial query.
 */
const STATES: readonly [State, ...State[]] = [
  { value: '5', label: '待手动结算' },
  { value: '1', label: '待推送汉罗' },
  { value: '4', label: '余额待结算' },
  { value: '3', label: '已推送汉罗', jstd: '1' },
  { value: '3', label: '已结算' },
  { value: '2', label: '暂不可结算' },
  { value: '6', label: '数字账户结算中' },
  { value: '8', label: '银行卡结算中' },
];
const ANY: State = { value: '', label: '' };

interface Filter {
  readonly lx: string;
  readonly state: State;
  readonly days: DateRange;
}
/**
 * This is the filter's cleared form, which differs from the initial one: clearing drops the state,
 * while the page opens with `STATES[0]`.
 */
const EMPTY: Filter = { lx: '', state: ANY, days: {} };

/** The codes of the methods that pay out in US dollars: bank account and crypto wallet. */
const ABROAD = ['97', '98'];
/** The code of the method that leaves the money in the balance. The registrar adds a subsidy to it. */
const BALANCE = '99';

/**
 * `jsyebt` matters just for the balance method and `huilv` just for the methods in `ABROAD`;
 * otherwise they are ignored.
 */
interface OrderSelectArgs {
  readonly jsyebt: string;
  readonly method: string;
  readonly huilv: string;
}

export class SettlementOrderSelectLogic extends PageLogic<OrderSelectArgs, ChosenOrders> {
  readonly orders = new PagedList({
    load: getSettlementOrders,
    key: ({ id }) => id,
    itemName: '结算订单',
    query: { sou: '', state: STATES[0], lx: '' },
    canSelect,
  });
  /** Loads the order types that the filter offers. */
  readonly info = new Resource({
    load: (options) => getSettlementOverview.with({ ...options, quiet: true })(),
  });
  /**
   * Must start with the same state as the query of `orders`. Otherwise the filter sheet would show
   * a different state from the one the list was loaded with.
   */
  private readonly memory: FilterMemory<Filter> = { value: { ...EMPTY, state: STATES[0] } };

  /**
   * Depends on the selection, so the sum at the bottom and an open details sheet follow it. With
   * method 97 and a `jsyebt` of 5, the 5 is not passed on and no subsidy is calculated from it;
   * with method 99 it is.
   */
  @derived get amounts() {
    const { method, jsyebt } = this.args;
    return chosenAmounts(this.orders.selection.selected, method === BALANCE ? jsyebt : '');
  }
  /** The price of a US dollar in yuan. Empty if the method doesn't pay out in US dollars. */
  get rate(): string {
    // The rate is returned as the text received, without surrounding spaces, and not as a
    // reformatted number. For method 97, a `huilv` of 7.10 gives 7.10, while 0 is below 0.01 and
    // gives the empty text, which hides the line in the header.
    const { method, huilv } = this.args;
    return ABROAD.includes(method) && isAtLeast(parseDecimal(huilv), 0.01) ? huilv.trim() : '';
  }

  @action async choose(): Promise<void> {
    // Taken out of `this` here because inside the `choices` getter `this` is the filter part and
    // not the logic.
    const { info } = this;
    // Gives the types another chance to load if they are still absent. It isn't awaited, so the
    // sheet opens at once.
    if (!info.value) void info.refreshIfIdle();
    const chosen = await this.whileOpen(askFilter)<Filter>({
      memory: this.memory,
      empty: EMPTY,
      parts: [
        {
          title: t('结算类型'),
          field: 'lx',
          // A getter, so that the open filter shows the types as soon as they have loaded.
          get choices() {
            return info.value ? orderTypes(info.value) : [];
          },
        },
        {
          title: t('结算状态'),
          field: 'state',
          choices: STATES.map((value) => ({ value, text: value.label })),
        },
        { title: t('时间筛选'), field: 'days', range: 'moments' },
      ],
    });
    // Dismissing the sheet leaves the list as it was.
    if (!chosen) return;
    const { lx, state, days } = chosen;
    // A range counts only if both ends are set; with just a start or just an end, `sj` is empty.
    const sj = days.start && days.end ? `${formatDate(days.start)}_${formatDate(days.end)}` : '';
    // `jstd` is passed for every state, also as undefined. Going from 已推送汉罗 to 已结算 keeps the code
    // 3, so `jstd` is the sole difference between the two queries.
    await this.orders.refine({ lx, state, jstd: state.jstd, sj });
  }

  /**
   * Returns the same rounded total that the bar at the bottom displays, as text, together with the
   * ids it was computed from.
   */
  submit(): void {
    const orderIds = this.orders.selection.selected.map(({ id }) => id);
    this.close({ orderIds, amountText: String(this.amounts.rounded) });
  }

  showDetails(): unknown {
    if (this.orders.selection.selected.length === 0) return toast(t('请选择结算订单!'));
    return this.whileOpen(showSheet)(t('金额明细'), () => <Details logic={this} />, { height: 'content' });
  }
}

interface LogicProps {
  readonly logic: SettlementOrderSelectLogic;
}

/** The page on which the seller selects the orders for a payout. */
export default page(SettlementOrderSelectLogic, function SettlementOrderSelectPage({ logic }) {
  const { orders, rate, info } = logic;
  useAutoLoad(info);
  return (
    <Page
      title={<ListSearch of={orders} field="sou" placeholder={t('输入查询的域名')} />}
      action={{ text: t('筛选'), picture: iconFilter, onTap: () => logic.choose() }}
    >
      <ListHeader title={t('选择金额')} of={orders}>
        {rate && (
          <SafeHtml size={12} text={t('今日汇率 1美元≈{rate}人民币', { rate: inTone('error', rate) })} />
        )}
      </ListHeader>
      <List
        of={orders}
        row={(order) => <OrderCard of={orders} order={order} />}
        batch={{
          text: t('确定'),
          onTap: () => logic.submit(),
          emptyText: t('请选择结算订单!'),
          middle: <Sum logic={logic} />,
          hideCount: true, // the count isn't needed, because `middle` shows the number of selected orders
        }}
      />
    </Page>
  );
});

/**
 * Shows the rounded sum, whereas the details sheet shows `whole`.
 */
const Sum = ({ logic }: LogicProps) => (
  <Column align="end">
    <Text>
      {t('合计')}：<Amount value={logic.amounts.rounded} />
    </Text>
    <Text size={12} tone="subtitle">
      {t('已选：{count}条', { count: logic.orders.selection.selected.length })}{' '}
      <Link onTap={() => logic.showDetails()}>{t('明细')}</Link>
    </Text>
  </Column>
);

function Details({ logic }: LogicProps) {
  // This `rate` is the subsidy in percent, not the exchange rate in `logic.rate`. The subsidy
  // block is left out unless it is above 0.
  const { whole, rate, subsidy, withSubsidy } = logic.amounts;
  return (
    <>
      <Column padding={[0, 16]}>
        <FormRow label={t('已选')}>
          {t('{count}条', { count: logic.orders.selection.selected.length })}
        </FormRow>
        <FormRow label={t('合计')}>
          <Amount value={whole} />
        </FormRow>
      </Column>
      {rate > 0 && (
        <Column padding={[4, 16]}>
          <Aside>
            {t('可享{rate}%补贴，补贴金额约¥{subsidy}，结算金额约¥{withSubsidy}', {
              rate,
              subsidy: amountText(subsidy),
              withSubsidy: amountText(withSubsidy),
            })}
          </Aside>
        </Column>
      )}
    </>
  );
}

import {
  cancelRefund,
  type FundsList,
  getFrozenAmountChoices,
  getFrozenAmounts,
  getMovementChoices,
  getMovements,
  getRefundableRecharges,
  getUnprovenRecharges,
  type RefundableRecharge,
  requestRefund,
} from '#/api/funds/history';
import { t } from '#/base/i18n';
import { amountText } from '#/base/money';
import { byBrand } from '#/base/settings';
import { Logic, page, PageLogic, Tabs } from '#/navigation';
import { action, PagedList, Resource } from '#/state';
import { confirmAndSend, escapeHtml, inTone, Page, TabView } from '#/ui';
import { iconFilter } from '#/ui/pictures';
import { AccountMovements, FrozenAmounts } from './account_movements';
import { askHistoryFilter, NO_FILTER } from './funds_filter';
import { RechargeProofs, RechargeRefunds } from './recharge_returns';

const TITLES: Readonly<Record<FundsList, string>> = {
  detail: '资金明细',
  freeze: '冻结明细',
  refund: '充值退回',
  verify: '充值验证',
};
/**
 * Links contain the index of a list in `LISTS`. Both brands use the same indexes, although Sorvi has no tab for
 * refunds.
 */
const LISTS = ['detail', 'freeze', 'refund', 'verify'] as const;
const tabNames = () =>
  byBrand<readonly FundsList[]>({
    korvan: LISTS,
    sorvi: LISTS.filter((list) => list !== 'refund'),
  });
const placeOf = (index: number): number => {
  const place = tabNames().indexOf(LISTS[index]!);
  return place < 0 ? index : place;
};

class HistoryTab extends Logic<FundsList> {}

interface HistoryArgs {
  /** The account whose movements are shown. By default the user's own. */
  readonly uid?: string;
  readonly index: number;
}

type Refund = Pick<RefundableRecharge, 'id' | 'did' | 'qian'>;

export class FundsHistoryLogic extends PageLogic<HistoryArgs> {
  readonly tabs = new Tabs(this, tabNames(), HistoryTab, placeOf(this.args.index));
  /** The account's totals, and the filter choices for its movements. */
  readonly kinds = new Resource({ load: getMovementChoices });
  readonly frozenKinds = new Resource({ load: getFrozenAmountChoices });
  // The order id alone isn't unique: an order can have several movements, and several frozen amounts.
  readonly lists = {
    detail: new PagedList({
      load: getMovements,
      key: ({ id, ym, sj, zqian }) => `${id} ${ym} ${sj} ${zqian}`,
      query: { ...NO_FILTER, uid: this.args.uid ?? '' },
      reloadOnShow: true,
    }),
    freeze: new PagedList({
      load: getFrozenAmounts,
      key: ({ id, ym, djsj, dqian }) => `${id} ${ym} ${djsj} ${dqian}`,
      query: NO_FILTER,
      reloadOnShow: true,
    }),
    refund: new PagedList({
      load: getRefundableRecharges,
      key: ({ id }) => id,
      query: NO_FILTER,
      reloadOnShow: true,
    }),
    verify: new PagedList({
      load: getUnprovenRecharges,
      key: ({ id }) => id,
      query: NO_FILTER,
      reloadOnShow: true,
    }),
  };

  /** Filters the list of the visible tab. */
  @action async filter(): Promise<void> {
    const { kinds, frozenKinds } = this;
    const { args: name } = this.tabs.logic;
    const list = this.lists[name];
    const filter = await this.whileOpen(askHistoryFilter)({
      list: name,
      value: list.query,
      kinds,
      frozenKinds,
    });
    if (filter) await list.refine(filter);
  }

  @action async applyRefund(recharge: Refund): Promise<void> {
    const question = t('确定要原路退回【订单号：{order}】充值金额【{amount}元】吗？', named(recharge));
    await this.whileOpen(confirmAndSend)(
      question,
      () => this.whileOpen(requestRefund)(recharge.id),
      this.lists.refund,
    );
  }

  /** Requests the refund of a recharge that the user can't verify. This can't be cancelled. */
  @action async applyRefundUnproven(recharge: Refund): Promise<void> {
    const question = t(
      '确定无法验证并要原路退回【订单号：{order}】充值金额【{amount}元】吗？',
      named(recharge),
    );
    const warning = inTone('error', t('申请后将无法取消，是否确定？'));
    await this.whileOpen(confirmAndSend)(
      question + warning,
      () => this.whileOpen(requestRefund)(recharge.id),
      this.lists.verify,
    );
  }

  @action async cancelRefund(recharge: Refund): Promise<void> {
    const question = t('确定要取消【订单号：{order}】 充值金额【{amount}元】 原路退回吗？', named(recharge));
    await this.whileOpen(confirmAndSend)(
      question,
      () => this.whileOpen(cancelRefund)(recharge.id),
      this.lists.refund,
    );
  }
}

const named = ({ did, qian }: Refund) => ({
  order: escapeHtml(did),
  amount: escapeHtml(amountText(qian)),
});

const VIEWS = {
  detail: AccountMovements,
  freeze: FrozenAmounts,
  refund: RechargeRefunds,
  verify: RechargeProofs,
};

export default page(FundsHistoryLogic, function FundsHistoryPage({ logic }) {
  return (
    <Page
      title={t('充值记录')}
      action={{ text: t('筛选'), picture: iconFilter, onTap: () => logic.filter() }}
    >
      <TabView of={logic.tabs} title={(list) => t(TITLES[list])}>
        {({ args: list }) => {
          const View = VIEWS[list];
          return <View logic={logic} />;
        }}
      </TabView>
    </Page>
  );
});

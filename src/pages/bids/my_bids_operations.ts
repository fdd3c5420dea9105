import { actualPaidInitialPrice, markAuctions, minBidPrice, type MyAuction, step } from '#/api/bids/bids';
import { roundUpToYuan } from '#/base/bids';
import { t } from '#/base/i18n';
import { amountText } from '#/base/money';
import { myBidsChanged } from '#/base/topics';
import { open } from '#/navigation';
import { askAmount, sendAndReload, toast } from '#/ui';
import { batchExport, batchSetGroup, batchSetRemark } from '../portfolio/routes';
import type { MyBidsTabLogic } from './my_bids_tab';
import { suggestBudget } from './offline_bid_lines';
import { batchBid, offlineBidCheck } from './routes';

type Chosen = readonly MyAuction[];
type Operation = (chosen: Chosen, logic: MyBidsTabLogic) => unknown;

/** The lowest possible bid. If it isn't known, the amount starts at 0, and the user has to enter one. */
export const leastBid = (auction: MyAuction): number => minBidPrice(auction) ?? 0;

const namesOf = (chosen: Chosen): readonly string[] => chosen.map(({ ym }) => ym);

/**
 * Follows or hides the selected auctions, or stops following or hiding them. Then all tabs reload, because an auction
 * can move to another tab.
 */
const mark =
  (what: 'gz' | 'yc', isOn: boolean): Operation =>
  async (chosen) => {
    const ids = chosen.map(({ id }) => id);
    await sendAndReload(markAuctions(what, ids, isOn), () => myBidsChanged.publish());
  };

/**
 * Opens the page for offline bids: the server bids for the user while they are away. The suggested budget is the user's
 * highest bid.
 */
const offline =
  (isOpen: boolean): Operation =>
  (chosen) =>
    open(offlineBidCheck, { lxjjys: chosen.map(({ ym, zdcj }) => suggestBudget(ym, zdcj)), isOpen });

const exportAll: Operation = (chosen) => open(batchExport, namesOf(chosen));

/** Sets the same amount for all selected rows. This sends no bid yet. */
const bidTheSame: Operation = async (chosen, logic) => {
  const amount = await askAmount({
    title: t('统一设置出价'),
    placeholder: t('请输入金额'),
    value: logic.sameAmount,
    validate: (typed) => (typed ? undefined : t('请输入金额')),
  });
  if (!amount) return;
  logic.sameAmount = amount;
  logic.type(amount, ...chosen);
  toast(t('已统一设置出价金额为：{amount}', { amount: amountText(amount) }));
};

export const bidForAll: Operation = (chosen, logic) =>
  open(batchBid, {
    mode: 'proxy',
    list: chosen.map((auction) => {
      const { id, ym, ifsjchu } = auction;
      const price = logic.amountOf(auction) || '0';
      return {
        id,
        ym,
        price,
        actual_paid_price: String(roundUpToYuan(actualPaidInitialPrice(auction, price)) || ''),
        support_actual_paid: ifsjchu === 1 ? 1 : 0,
        bid_step: step(auction),
        bid_min_price: leastBid(auction),
      };
    }),
  });

const MARKS: Readonly<Record<string, Operation>> = {
  关注域名: mark('gz', true),
  取消关注: mark('gz', false),
  隐藏域名: mark('yc', true),
  取消隐藏: mark('yc', false),
  批量设置备注: (chosen) => open(batchSetRemark, namesOf(chosen)),
  批量设置分组: (chosen) => open(batchSetGroup, { data: namesOf(chosen), fs: '2' }),
  统一出价: bidTheSame,
};

/** The batch actions. The keys are the texts in the menu. */
export const OPERATIONS: typeof MARKS = { ...MARKS, 批量导出: exportAll };
export const AGENT_OPERATIONS: typeof MARKS = {
  ...MARKS,
  开启离线竞价: offline(true),
  取消离线竞价: offline(false),
  批量导出: exportAll,
};
export const ENDED_OPERATIONS: typeof MARKS = { 批量导出: exportAll };

/*
 * Lets the user check the budget of each auction and then starts or stops offline bidding for the
 * whole list. The domains from the previous page are looked up as auctions, and `budgetOf` decides
 * which amount each field shows. Typed amounts live in the selection of the list, so the fields,
 * the validation and `submit` all read the same value. After a batch, the other lists are told to
 * reload and the result page takes the place of this one.
 */
import { type OfflineBidState, offlineBidState } from '#/api/auctions/auctions';
import { findMyAuctions, type MyAuction, nextPrice, setOfflineBid } from '#/api/bids/bids';
import type { ServerAnswer } from '#/api/replies';
import { roundUpToYuan } from '#/base/bids';
import { isSameDomain, toCompareKey, toDisplayDomain } from '#/base/domain_names';
import { t, tServer } from '#/base/i18n';
import { isAtLeast, parseAmount } from '#/base/money';
import { myBidsChanged, ownBidChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { resultParams } from '#/services/send_lines';
import { action, BatchRun, loadAllPages, type LoadOptions, PagedList, perItem, RowValidator } from '#/state';
import {
  Amount,
  Button,
  escapeHtml,
  Field,
  List,
  Page,
  RecordCard,
  showAlert,
  showConfirm,
  Tip,
  toast,
  type Tone,
  withBatchProgress,
} from '#/ui';
import { askBudget, tellOfflineRules } from '#/views/bid_rules';
import { auctionDetail } from '../auctions/routes';
import { operateResult } from '../portfolio/routes';
import type { OfflineBidsParams } from './params';

/**
 * Stays untranslated here, because `t` is applied at the moment when the message is shown.
 */
const NONE = '域名列表不能为空，请返回上级页面重新添加';

export class OfflineBidCheckLogic extends PageLogic<OfflineBidsParams> {
  /**
   * The domains and budgets from the previous page. Removing a row doesn't change this list, so a
   * later load asks for that domain again.
   */
  private readonly wanted = this.args.lxjjys;
  /** The user's auctions for these domains. */
  readonly auctions = new PagedList({
    load: (_, __: void, options) => this.load(options),
    key: ({ id }) => id,
  });

  /**
   * Checks the amount from `budgetOf`, so a suggested budget passes without any typing. `submit`
   * runs this check only to start offline bids, not to stop them.
   */
  readonly rules = new RowValidator(this.auctions, {
    budget: (auction) => !isAtLeast(parseAmount(this.budgetOf(auction)), 1) && t('请输入预算金额'),
  });

  override onOpen(): void {
    ownBidChanged.subscribe((id) => void this.renew(id), this.closeSignal);
  }

  /**
   * Called when the user has changed an auction on its detail page. If the budget was changed there, it replaces the
   * budget in the field.
   */
  private async renew(id: string): Promise<void> {
    // Must be read before the reload, which can replace the row and with it the old budget.
    const before = this.auctions.all.find((auction) => auction.id === id)?.lxjj_zdcj;
    const fresh = await this.auctions.reloadRow(id, async ({ ym }) => {
      const found = await this.find([ym]);
      // Prefers the row with the same id. If there is none, the first auction found for the domain
      // takes its place.
      return found.find((row) => row.id === id) ?? found[0];
    });
    const budget = roundUpToYuan(fresh?.lxjj_zdcj ?? '');
    // Compares the stored values, not the typed one. If the stored budget goes from "100" to
    // "150", the field gets 150. If it is still "100", a budget that the user has typed here but
    // not sent survives.
    if (fresh && isAtLeast(budget, 1) && fresh.lxjj_zdcj !== before) this.type(String(budget), fresh);
  }

  /** Loads the user's auctions for all domains. Shows a message with the domains that have no auction. */
  private async load({ signal }: LoadOptions) {
    const names = this.wanted.map(({ ym }) => ym);
    const rows = await this.find(names, signal);
    // Compares keys instead of the names themselves, so that two spellings of one domain count as
    // the same.
    const known = new Set(rows.map(({ ym }) => toCompareKey(ym)));
    const missing = names.filter((name) => !known.has(toCompareKey(name)));
    // Not awaited, so the rows can appear while the message is still open.
    if (missing.length > 0) void tellMissing(missing);
    // `find` has already gone through all pages, so the total is simply the number of rows.
    return { rows, total: rows.length };
  }

  /** Returns the user's auctions for these domains. */
  private async find(names: readonly string[], signal = this.closeSignal): Promise<readonly MyAuction[]> {
    // Page 1 is requested without a page number, and later pages with theirs.
    const found = await loadAllPages(
      ({ page: number }, _: void, each) => findMyAuctions.with(each)(names, number > 1 ? number : undefined),
      undefined,
      signal,
    );
    // Keeps only rows whose domain was asked for, so that no other auction can get into the list
    // and be sent by `submit`.
    const asked = new Set(names.map(toCompareKey));
    return found.filter(({ ym }) => asked.has(toCompareKey(ym)));
  }

  /**
   * Returns the budget that the field shows, and that is sent. Until the user types a budget, it is the first of these
   * amounts that is known: the budget from the previous page, the user's highest bid, the budget that the server has
   * stored. The server sends 0 if there is none. A 0 from the previous page stays, because the user has typed it.
   */
  budgetOf(auction: MyAuction): string {
    const { ym, zdcj, lxjj_zdcj } = auction;
    const typed = this.auctions.selection.amountOf(auction);
    // Tests for undefined and not for an empty text. A field that the user has cleared therefore
    // stays empty instead of jumping back to a suggestion.
    if (typed !== undefined) return typed;
    const wanted = this.wanted.find((each) => isSameDomain(each.ym, ym))?.ys ?? '';
    // Amounts below 1 don't count as known. With `zdcj` "0" and `lxjj_zdcj` "120", the result is
    // 120.
    const stored = [zdcj, lxjj_zdcj].map(roundUpToYuan).find((budget) => isAtLeast(budget, 1));
    // A leading minus means that no budget was given: `readOfflineLine` returns "-1" for a line
    // with just a domain. Such a value falls through to the stored amount, and to an empty field
    // if there is none.
    return String((wanted.startsWith('-') ? undefined : roundUpToYuan(wanted)) ?? stored ?? '');
  }
  /**
   * Writes to the place where `budgetOf` looks first, so a typed budget wins over all suggestions.
   */
  type(budget: string, ...auctions: readonly MyAuction[]): void {
    this.auctions.selection.type(budget, ...auctions);
  }

  /**
   * Sets the same budget for all auctions. If the user enters no budget, each field gets the budget that the server has
   * stored for its auction.
   */
  @action async setAll(): Promise<void> {
    const { all } = this.auctions;
    if (all.length === 0) return toast(t(NONE));
    const budget = await this.whileOpen(askBudget)({ title: t('批量修改预算') });
    // Undefined ends the action without a change, whereas an empty text goes on and restores the
    // stored budgets.
    if (budget === undefined) return;
    // The second `||` turns a stored 0 into an empty text, so the field doesn't show "0" as if it
    // were a budget.
    for (const auction of all) this.type(budget || String(roundUpToYuan(auction.lxjj_zdcj) || ''), auction);
  }

  /**
   * Takes the row out of this list without telling the server. `submit` then leaves the auction as
   * it is.
   */
  @action async remove({ id }: MyAuction): Promise<void> {
    if (await this.whileOpen(showConfirm)(t('确定删除此条记录吗？'))) this.auctions.remove(id);
  }

  @action async submit(isOpen: boolean): Promise<void> {
    // The budgets are collected before the question appears, so the batch sends the same values
    // that the validation below has checked. To stop offline bids, no budget is sent.
    const items = this.auctions.all.map((auction) => ({
      id: auction.id,
      ym: auction.ym,
      budget: isOpen ? this.budgetOf(auction) : undefined,
    }));
    if (items.length === 0) return toast(t(NONE));
    const wrong = isOpen && this.rules.validate(this.auctions.all);
    if (wrong) return toast(wrong);
    const question = isOpen ? t('确认开启离线竞价吗？') : t('您确定要取消这些域名的离线竞价吗？');
    if (!(await this.whileOpen(showConfirm)(question))) return;
    const run = new BatchRun<(typeof items)[number], ServerAnswer>({
      items,
      send: perItem(({ id, budget }, options) => setOfflineBid.with({ ...options, quiet: true })(id, budget)),
      signal: this.closeSignal,
      // The tabs with the user's auctions reload on this topic.
      onFinished: () => myBidsChanged.publish(),
    });
    await withBatchProgress(t('设置中...'), run);
    // If the run is unsent, the page stays open with its budgets. Otherwise it is replaced, so
    // that going back doesn't lead to a list that has already been sent.
    if (!run.isUnsent)
      this.replace(operateResult, { type: 'offlineBid', ...resultParams(run, ({ ym }) => ({ ym })) });
  }
}

/**
 * The names are joined with `<br>`, so the message is markup and each name has to be escaped.
 */
const tellMissing = (names: readonly string[]): Promise<void> => {
  const text = t('抱歉，以下域名您还没有出价权限，不能开启离线竞价');
  return showAlert([text, ...names.map((name) => escapeHtml(toDisplayDomain(name)))].join('<br>'));
};

const TONES: Readonly<Record<OfflineBidState, Tone>> = {
  running: 'success',
  unOpen: 'link',
  closed: 'content',
};

export default page(OfflineBidCheckLogic, function OfflineBidCheckPage({ logic }) {
  const { auctions } = logic;
  return (
    <Page
      title={t('离线竞价设置')}
      action={{ text: t('批量修改'), onTap: () => logic.setAll() }}
      bottom={
        auctions.all.length > 0 && (
          <>
            <Button variant="plain" wide onTap={() => logic.submit(false)}>
              {t('关闭离线竞价')}
            </Button>
            <Button wide onTap={() => logic.submit(true)}>
              {t('开启离线竞价')}
            </Button>
          </>
        )
      }
    >
      <Tip persistent onLink={tellOfflineRules}>
        {`${t('竞价已结束或结束前3分钟内，您将不能开启离线竞价，请提前设置。')}<a href="more">${t('了解更多规则')}</a>`}
      </Tip>
      <List of={auctions} noPull row={(auction) => <OfflineBidCard auction={auction} logic={logic} />} />
    </Page>
  );
});

interface ItemProps {
  readonly auction: MyAuction;
  readonly logic: OfflineBidCheckLogic;
}

/**
 * A tap opens the detail page. If the user changes the auction there, `renew` updates this card.
 */
const OfflineBidCard = ({ auction, logic }: ItemProps) => (
  <RecordCard
    domain={auction.ym}
    note={auction.bz}
    state={{ text: tServer(auction.lxjj_zttxt), tone: TONES[offlineBidState(auction)] }}
    onTap={() => open(auctionDetail, auction.id)}
    facts={[
      { name: t('当前价格'), value: <Amount value={auction.qian} size={14} unit="元" tone="error" /> },
      { name: t('实付/下次实付'), value: nextPrice(auction) },
      { name: t('剩余时间'), value: tServer(auction.shengsj_sc) },
      { name: t('结束时间'), value: auction.jssj, wide: true },
    ]}
    actions={[{ text: t('删除'), onTap: () => logic.remove(auction) }]}
  >
    <Field
      value={logic.budgetOf(auction)}
      onInput={(budget) => logic.type(budget, auction)}
      placeholder={t('请输入预算金额')}
      kind="yuan"
      maxLength={8}
      before="¥"
      error={logic.rules.isWrong('budget', auction)}
    />
  </RecordCard>
);

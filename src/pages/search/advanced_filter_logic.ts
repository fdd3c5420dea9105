import { saveAuctionSearch as saveForAuctions } from '#/api/auctions/auctions';
import { saveDropSearch as saveForDrops } from '#/api/backorders/domains';
import { saveListingSearch as saveForListings } from '#/api/market/listings';
import { getAdvancedFilter } from '#/api/search/advanced_filter';
import { addDays, formatDate, nowInChina, parseDate } from '#/base/dates';
import { Cancelled, Failure } from '#/base/failure';
import {
  type AdvancedFilter,
  chips,
  clearParts,
  type FilterNode,
  fromSearch,
  rangeEnd,
  rangeStart,
  removeChip,
  setInput,
  setRangeSide,
  toggleOption,
  toSearch,
} from '#/base/filter/advanced_filter';
import type { ChosenFilter, FilterChip, MarketListParams } from '#/base/filter/filter_params';
import type { FilterType } from '#/base/filter/filter_type';
import { t, tServer } from '#/base/i18n';
import { type JsonObject, text } from '#/base/record';
import { open, PageLogic } from '#/navigation';
import { Refused, type Reply } from '#/network/request';
import { user } from '#/services/user';
import { action, derived, Resource, state } from '#/state';
import { answerText, askDate, askEither, askText, showAnswer, showConfirm, showPicker, toast } from '#/ui';
import { allAuctions } from '../auctions/routes';
import { allDrops } from '../backorders/routes';
import { myBidsSearch } from '../bids/routes';
import { allListings } from '../market/routes';
import { myDomainsSearch } from '../portfolio/routes';
import { myListingsSearch } from '../selling/routes';
import type { AdvancedFilterParams } from './params';

type Side = 'down' | 'up';

type Show = (params: MarketListParams, status: string) => unknown;

/**
 * For each list, opens the results of a filter. `status` is the tab that shows the results. If a list isn't in this
 * table, the filter closes and returns the conditions to the page that opened it.
 */
const RESULTS: Readonly<Partial<Record<FilterType, Show>>> = {
  rush: (data) => open(allDrops, data),
  bid: (data) => open(allAuctions, data),
  onePrice: (data) => open(allListings, { data }),
  myDomain: (params, status) => open(myDomainsSearch, { type: 'myDomain', status, params }),
  myBid: (params, status) => open(myBidsSearch, { type: 'myBid', status, params }),
  bidEnd: (params, status) => open(myBidsSearch, { type: 'myBidEnd', status, params }),
  csz: (params) => open(myListingsSearch, { data: 0, params }),
  yxj: (params) => open(myListingsSearch, { data: 1, params }),
  ycs: (params) => open(myListingsSearch, { data: 2, params }),
};

/** The calls that save a search, for each list that supports it. */
const SAVERS: Readonly<Partial<Record<FilterType, (search: JsonObject) => Promise<Reply>>>> = {
  rush: saveForDrops,
  bid: saveForAuctions,
  myBid: saveForAuctions,
  onePrice: saveForListings,
  onePriceShop: saveForListings,
  // `zt` says that this search is for sold listings. The server stores it together with the searches for listings on
  // sale.
  onePriceSuccessRecord: (search) => saveForListings({ ...search, zt: '1' }),
};
const NAME_IS_TAKEN = -2;

/** The keys of the ranges that consist of dates. All other ranges consist of numbers. */
const SALES = ['dqsj', 'mjsj', 'gxsj'];
const DAYS: Readonly<Partial<Record<FilterType, readonly string[]>>> = {
  myDomain: ['zcsj', 'dqsj'],
  csz: SALES,
  yxj: SALES,
  ycs: SALES,
};

export class AdvancedFilterLogic extends PageLogic<AdvancedFilterParams, ChosenFilter> {
  readonly form = new Resource<AdvancedFilter>({
    load: async (options) =>
      fromSearch(await getAdvancedFilter(this.args.type, options), this.args.filterParams ?? {}),
  });
  /** The index of the visible page of the form. */
  @state accessor page = 0;

  @derived get chips(): readonly FilterChip[] {
    return this.form.value ? chips(this.form.value) : [];
  }

  get canSave(): boolean {
    return this.args.type in SAVERS;
  }

  isChosen(option: FilterNode): boolean {
    return !!this.form.value?.chosen.has(option);
  }

  override onOpen(): void {
    if (user.isSignedIn) void user.getOverview(); // loads `isAgent`, because the form has more pages for agents
  }

  /** Returns the value of an input. Empty if the user has entered nothing. */
  entered(input: FilterNode): string {
    return this.form.value?.chosen.get(input) ?? '';
  }

  // --- Changing the conditions ---

  tap(option: FilterNode): void {
    this.change((filter) => toggleOption(filter, option));
  }

  enter(input: FilterNode, typed: string): void {
    this.change((filter) => setInput(filter, input, typed));
  }

  enterSide(input: FilterNode, side: Side, typed: string): void {
    this.change((filter) => setRangeSide(filter, input, side, typed));
  }

  isDays({ key }: FilterNode): boolean {
    return !!DAYS[this.args.type]?.includes(key);
  }

  /** Asks for the first or the last day of a range. The first day can't be after the last one. */
  async pickDay(input: FilterNode, side: Side): Promise<void> {
    const range = this.entered(input);
    const [from, to] = [rangeStart(range), rangeEnd(range)].map((day) => parseDate(`${day} 00:00:00`));
    const now = nowInChina();
    const picked = await this.whileOpen(askDate)({
      title: t('请选择日期'),
      value: side === 'down' ? from : to,
      min: addDays(now, -36_500),
      max: addDays(now, 3650),
    });
    if (!picked) return;
    const day = formatDate(picked);
    if (side === 'down' && to && day > formatDate(to)) return toast(t('开始时间不能超过结束时间'));
    if (side === 'up' && from && day < formatDate(from)) return toast(t('结束时间不能早于开始时间'));
    this.enterSide(input, side, day);
  }

  /**
   * Lets the user pick one end of a range of numbers. The labels of the numbers always start at "1", even if the first
   * value isn't 1.
   */
  async pickNumber(input: FilterNode, side: Side): Promise<void> {
    const count = Math.max(0, input.to - input.from + 1);
    const numbers = Array.from({ length: count }, (_, i) => ({
      label: `${i + 1}`,
      value: `${input.from + i}`,
    }));
    const picked = await this.whileOpen(showPicker)([{ label: t('不限'), value: '' }, ...numbers], {
      title: tServer(input.name),
      text: ({ label }) => label,
    });
    if (picked) this.enterSide(input, side, picked.value);
  }

  removeChip(key: string): void {
    this.change((filter) => removeChip(filter, key));
  }

  @action async reset(): Promise<void> {
    if (await this.whileOpen(showConfirm)(t('确定要重置筛选条件吗？')))
      this.change((filter) => clearParts(filter, filter.menu));
  }

  private change(change: (filter: AdvancedFilter) => AdvancedFilter): void {
    if (this.form.value) this.form.value = change(this.form.value);
  }

  // --- Applying and saving the conditions ---

  apply(): unknown {
    const { value: filter } = this.form;
    if (!filter) return undefined;
    const { type, filterParams, isBackJump, status = '' } = this.args;
    const tao = type === 'onePriceShop' && text(filterParams?.tao);
    const found = { map: { ...toSearch(filter), ...(tao && { tao }) }, list: this.chips };
    if (isBackJump !== '1') return this.close(found);
    return RESULTS[type]?.({ returnParams: found, isFilter: true }, status);
  }

  /** Saves the conditions on the server, under a name that the user enters. */
  @action async save(): Promise<void> {
    const search = this.form.value ? toSearch(this.form.value) : {};
    if (Object.keys(search).length === 0) return toast(t('请先添加条件'));
    const diyname = await this.whileOpen(askText)({
      kind: 'text',
      shape: 'dialog',
      title: t('保存条件'),
      placeholder: t('请输入保存名称'),
      ok: t('保存'),
    });
    if (diyname === undefined) return;
    if (diyname === '') return toast(t('请先保存名称'));
    await this.send({ ...search, diyname });
  }

  private async send(search: JsonObject): Promise<void> {
    try {
      const { code } = await SAVERS[this.args.type]!(search);
      toast(code === 1 ? t('保存成功') : t('保存失败'));
    } catch (error) {
      if (!(error instanceof Failure) || error instanceof Cancelled) throw error;
      if (!(error instanceof Refused)) return toast(t('保存失败'));
      if (error.reply.code !== NAME_IS_TAKEN) return showAnswer(error.reply);
      const beside = await this.whileOpen(askEither)(answerText(error.reply), {
        cancel: t('覆盖保存'),
        ok: t('保存'),
      });
      if (beside !== undefined) await this.send({ ...search, fg: beside ? '2' : '1' });
    }
  }
}

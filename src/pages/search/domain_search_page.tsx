/*
 * Searches one of the user's lists for typed names, or filters it with conditions. The type in the
 * page arguments selects an entry in `MODELS`, which decides the title, the page with the results
 * and whether filtering is offered. `search` opens the results directly; `filter` first opens the
 * advanced filter, waits for its conditions and then opens the same results page. Both build on
 * the conditions that the page was opened with.
 */
import { fromWords } from '#/base/filter/filter_params';
import type { FilterType } from '#/base/filter/filter_type';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { state } from '#/state';
import { Button, Column, Field, Page, Row, saveSearchHistory, SearchHistory, toast } from '#/ui';
import { myBackordersSearch } from '../backorders/routes';
import { myBidsSearch } from '../bids/routes';
import { myDomainsSearch } from '../portfolio/routes';
import type { DomainSearchParams, SearchedList } from './params';
import { advancedFilter } from './routes';

interface DomainSearchModel {
  readonly title: string;
  /** The page that shows the results. */
  readonly result: typeof myDomainsSearch;
  /**
   * Left out for lists that have no advanced filter. `canFilter` then hides the action, and
   * `filter` returns at once.
   */
  readonly filter?: FilterType;
}

/** The user's own lists that this page can search. */
const MODELS: Readonly<Partial<Record<SearchedList | '', DomainSearchModel>>> = {
  myDomain: { title: '我的域名', result: myDomainsSearch, filter: 'myDomain' },
  myBid: { title: '我的竞价域名', result: myBidsSearch, filter: 'myBid' },
  myBidEnd: { title: '我的竞价结束域名', result: myBidsSearch },
  myOrder: { title: '我的预订域名', result: myBackordersSearch },
};
/** The tab with the deleted domains. It can't be filtered. */
const DELETED = 6;

class DomainSearchLogic extends PageLogic<DomainSearchParams> {
  @state accessor words = '';
  /**
   * Undefined for types without an entry, such as `rush` or the empty type. The title is then
   * empty, and `search` opens nothing.
   */
  readonly model = MODELS[this.args.type];

  get canFilter(): boolean {
    // `status` is text, so it is converted before the comparison: "6" becomes 6 and hides the
    // filter.
    return !!this.model?.filter && Number(this.args.status) !== DELETED;
  }

  /**
   * The button calls this without an argument and searches for the text in the field. The history
   * passes its own words, which are copied into the field first so that it shows what was
   * searched.
   */
  search(words = this.words): unknown {
    this.words = words;
    if (words === '') return toast(t('请输入域名'));
    const { args, model } = this;
    if (!args.type || !model) return undefined;
    saveSearchHistory(args.type, words);
    // The original arguments are passed on, so the results keep the type and tab; only `params` is
    // replaced.
    return this.open(model.result, {
      ...args,
      params: fromWords(words, args.params?.returnParams),
    });
  }

  async filter(): Promise<void> {
    const { args, model, words } = this;
    if (!model?.filter) return;
    const received = args.params?.returnParams;
    // Typed words are combined with the received conditions, so the filter page starts with both.
    // If the field is empty or holds only spaces, the received conditions go through unchanged.
    const filterParams = (words.trim() ? fromWords(words, received).returnParams : received)?.map;
    const found = await this.open(advancedFilter, { type: model.filter, filterParams });
    // No conditions came back, for example because the user left the filter page. The user then
    // stays here, and nothing is tracked.
    if (!found) return;
    trackEvent('filter_my_domain', { label: 'times' });
    await this.open(model.result, { ...args, params: { returnParams: found, isFilter: true } });
  }
}

/** Searches for domains in one of the user's own lists. */
export default page(DomainSearchLogic, function DomainSearchPage({ logic }) {
  return (
    <Page
      title={t(logic.model?.title ?? '')}
      action={{ text: t('高级筛选'), onTap: () => logic.filter(), hidden: !logic.canFilter }}
      white
    >
      <Row gap={10} padding={[12, 16]} align="stretch">
        <Field
          kind="domains"
          value={logic.words}
          onInput={(words) => (logic.words = words)}
          placeholder={t('多个域名搜索用“,”或换行分隔')}
          lines={4}
          autoFocus
        />
        <Column gap={10}>
          <Button onTap={() => logic.search()}>{t('搜索')}</Button>
          <Button variant="plain" onTap={() => (logic.words = '')}>
            {t('清空')}
          </Button>
        </Column>
      </Row>
      <SearchHistory of={logic.args.type || 'myDomain'} onTap={(words) => logic.search(words)} />
    </Page>
  );
});

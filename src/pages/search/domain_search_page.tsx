import { fromWords } from '#/base/filter_params';
import type { FilterType } from '#/base/filter_type';
import { t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { traceEvent } from '#/services/usage_events';
import { state } from '#/state';
import { Button, Column, Field, NearQueries, Page, Row, saveNearQueryHistory, toast } from '#/ui';
import { myBackordersSearch } from '../backorders/routes';
import { myBidsSearch } from '../bids/routes';
import { myDomainsSearch } from '../portfolio/routes';
import type { DomainSearchParams, SearchedList } from './params';
import { advancedFilter } from './routes';

interface DomainSearchModel {
  readonly title: string;
  /** Shows what was found. */
  readonly result: typeof myDomainsSearch;
  readonly filter?: FilterType;
}

/** The lists of the user that can be searched. */
const MODELS: Readonly<Partial<Record<SearchedList | '', DomainSearchModel>>> = {
  myDomain: { title: '我的域名', result: myDomainsSearch, filter: 'myDomain' },
  myBid: { title: '我的竞价域名', result: myBidsSearch, filter: 'myBid' },
  myBidEnd: { title: '我的竞价结束域名', result: myBidsSearch },
  myOrder: { title: '我的预订域名', result: myBackordersSearch },
};
/** The tab of the domains that were deleted. */
const DELETED = 6;

class DomainSearchLogic extends PageLogic<DomainSearchParams | undefined> {
  @state accessor words = '';
  readonly model = MODELS[this.args?.type ?? ''];

  get canFilter(): boolean {
    return !!this.model?.filter && Number(this.args?.status) !== DELETED;
  }

  search(words = this.words): unknown {
    this.words = words;
    if (words === '') return toast(t('请输入域名'));
    const { args, model } = this;
    if (!args || !args.type || !model) return undefined;
    saveNearQueryHistory(args.type, words);
    return this.own(open)(model.result, { ...args, params: fromWords(words, args.params?.returnParams) });
  }

  async filter(): Promise<void> {
    const { args, model, words } = this;
    if (!args || !model?.filter) return;
    const received = args.params?.returnParams;
    const filterParams = (words.trim() ? fromWords(words, received).returnParams : received)?.map;
    const found = await this.own(open)(advancedFilter, { type: model.filter, filterParams });
    if (!found) return;
    traceEvent('filter_my_domain', { label: 'times' });
    await this.own(open)(model.result, { ...args, params: { returnParams: found, isFilter: true } });
  }
}

/** Looks for domains in one of the user's own lists. */
export default page(DomainSearchLogic, function DomainSearchPage({ logic }) {
  return (
    <Page
      title={t(logic.model?.title ?? '')}
      action={{ text: t('高级筛选'), onTap: () => logic.filter(), hidden: !logic.canFilter }}
      white
    >
      <Row gap={10} pad={[12, 16]} align="stretch">
        <Field
          kind="domains"
          value={logic.words}
          onInput={(words) => (logic.words = words)}
          hint={t('多个域名搜索用“,”或换行分隔')}
          lines={4}
          first
        />
        <Column gap={10}>
          <Button onTap={() => logic.search()}>{t('搜索')}</Button>
          <Button look="plain" onTap={() => (logic.words = '')}>
            {t('清空')}
          </Button>
        </Column>
      </Row>
      <NearQueries of={logic.args?.type || 'myDomain'} onTap={(words) => logic.search(words)} />
    </Page>
  );
});

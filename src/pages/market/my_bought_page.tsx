import { getBoughtDomains } from '#/api/selling/sales';
import { fromWords } from '#/base/filter/filter_params';
import { t } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { PagedList } from '#/state';
import { Amount, DomainName, List, ListHeader, ListSearch, ListSortMenu, Page, RecordCard } from '#/ui';
import { myDomainsSearch } from '../portfolio/routes';
import { listingDetail } from './routes';

const SORTS = [
  { label: '默认排序', title: '购买时间', ascending: undefined },
  { label: '购买时间升序', title: '购买时间升序', ascending: true },
  { label: '购买时间降序', title: '购买时间降序', ascending: false },
] as const;

export class MyBoughtLogic extends PageLogic {
  readonly domains = new PagedList({
    load: getBoughtDomains,
    key: ({ id, mj_sj }) => `${id} ${mj_sj}`,
    query: { sou: '', ascending: undefined as boolean | undefined },
  });
}

/** The domains that the user has bought at fixed prices. */
export default page(MyBoughtLogic, function MyBoughtPage({ logic }) {
  const { domains } = logic;
  const showOwn = (ym: string) =>
    open(myDomainsSearch, { type: 'myDomain', status: '', params: fromWords(ym) });
  return (
    <Page
      title={
        <ListSearch
          of={domains}
          field="sou"
          placeholder={t('搜索购买域名')}
          question={{ title: t('搜索购买的域名') }}
        />
      }
    >
      <ListHeader of={domains} counts="all">
        <ListSortMenu of={domains} field="ascending" orders={SORTS} />
      </ListHeader>
      <List
        of={domains}
        row={({ id, ym, qian, mj_sj }) => (
          <RecordCard
            title={<DomainName name={ym} selectable onTap={() => open(listingDetail, { data: id })} />}
            state={{ text: t('购买成功'), tone: 'success' }}
            facts={[
              { name: t('购买价格'), value: <Amount value={qian} size={13} tone="error" />, wide: true },
              { name: t('购买时间'), value: mj_sj, wide: true },
            ]}
            onTap={() => showOwn(ym)}
          />
        )}
      />
    </Page>
  );
});

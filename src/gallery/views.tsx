/*
 * Runs real views and services against simulated replies: a list of offers with its filter, saved
 * and proposed searches, and a form that imports domains by group. Each component calls
 * `answerWith` in an effect, with the paths its views will ask for. Two of them also mark the
 * shared `user` as signed in, which stays set after they unmount. The replies are global too, so
 * the last component mounted decides them.
 */
import { useEffect, useMemo, useState } from 'preact/hooks';
import { Listing } from '#/api/market/listings';
import { t } from '#/base/i18n';
import { confirmPurchases } from '#/pages/offers/buying';
import { syncListings } from '#/services/listing_sync';
import { user } from '#/services/user';
import { DomainLines, PagedList } from '#/state';
import { Button, List, ListHeader, Page, Row, toast } from '#/ui';
import { DomainListFilter, DomainListFilterView } from '#/views/domain_list_filter';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { ListingRow } from '#/views/listing_row';
import { ProposedQueries, SavedQueries } from '#/views/saved_queries';
import { answerWith } from './server';

/**
 * Takes any number of arguments, so it can serve as the callback of different views. It shows them
 * as JSON and returns true to its caller.
 */
const shown = (...search: unknown[]) => {
  toast(JSON.stringify(search));
  return true;
};

const chip = (key: string, text1: string, text2: string) => ({ key, value: '', text1, text2 });
/**
 * The keys match those in the `map` of the filter's start value, so each condition has its
 * parameter. The last text is long on purpose to test the layout.
 */
const CONDITIONS = [
  chip('ymhz', '后缀', '.example'),
  chip('ymcd', '长度', '1-6位'),
  chip('ymfz', '分组', '客户王总委托代持的双拼域名与三声母合集，报价前先问'),
];

/**
 * The shared fields are spread first, so a row could override them. The rows differ in what they
 * leave out: only the first has the `gz`, `dx_fs` and `jj_icon2` fields, and the second has an
 * empty `jj`.
 */
const LISTINGS = [
  { id: 7, ym: 'lanhai.example', jg: '128000', jj: '双拼好记', dx_fs: '2', gz: 1, jj_icon2: ['bd_rz'] },
  { id: 8, ym: 'xn--fiq228c.example', jg: '19', jj: '' },
  { id: 9, ym: 'international-logistics-platform.example', jg: '5000', jj: '行业词，适合建站，无历史问题' },
].map((row) => Listing.parse({ cd: 6, mjid: 113045, dqsj: '2027-03-18', ...row }));

export function Listings() {
  const [expanded, setExpanded] = useState(true);
  const listings = useMemo(() => new PagedList({ rows: LISTINGS, key: ({ id }) => String(id) }), []);
  // Memoized so that expanding the rows does not reset the filter. The start value carries the
  // parameters and the conditions that describe them.
  const filter = useMemo(() => {
    const start = {
      returnParams: { map: { ymhz: 'x', ymcd: '1_6', ymfz: '7' }, list: CONDITIONS },
      isFilter: true,
    };
    return new DomainListFilter(
      { closeSignal: new AbortController().signal },
      { type: 'onePrice', start, search: shown },
    );
  }, []);
  useEffect(() => {
    user.isSignedIn = true;
    // A null reply still counts as a success, because the path is listed. This comes before
    // `syncListings` so that the client is already in place when syncing begins.
    answerWith({ 'ykj/add_gz': null, 'ykj/qx_gz': null });
    syncListings(listings, new AbortController().signal);
  }, []);
  return (
    <Page title={t('一口价')}>
      <DomainListFilterView of={filter} />
      <ListHeader title={t('域名一口价')} of={listings}>
        <Button variant="bare" onTap={() => setExpanded(!expanded)}>
          {expanded ? t('收起') : t('展开')}
        </Button>
      </ListHeader>
      <List
        kind="rows"
        of={listings}
        batch={{ text: t('批量操作'), onTap: confirmPurchases }}
        row={(item) => <ListingRow item={item} of={listings} expanded={expanded} canOpenShop showBuy />}
      />
    </Page>
  );
}

const SAVED = ['双拼', '五位以内', '茶叶和咖啡行业的拼音域名', '千元以下', '四数字'];

export function Queries() {
  // Holds back the two query views. Effects of children run before those of their parent, so views
  // mounted at once could send requests before `answerWith` has run.
  const [ready, setReady] = useState(false);
  useEffect(() => {
    user.isSignedIn = true;
    // The first reply is a list of objects with one key each, the name being the key. The second
    // numbers the saved names from 0, so the third gets id 2 and 'zt=2'.
    answerWith({
      'app/get_formjson': ['三数字', '双拼', '五折区', '万元精品', 'COM', '行业词'].map((name) => ({
        [name]: '',
      })),
      'ykj/diy_get': SAVED.map((mc, id) => ({ id, mc, nr: `zt=${id}` })),
    });
    setReady(true);
  }, []);
  return (
    <Page title={t('一口价')}>
      {ready && (
        <>
          <SavedQueries of="onePrice" onTap={shown} />
          <ProposedQueries of="price" onTap={shown} />
        </>
      )}
    </Page>
  );
}

/**
 * Lives outside the component, so the lines outlast an unmount. The limit of 3 is one below the
 * four domains that the reply in Import holds, so importing them all goes past it.
 */
const lines = new DomainLines({ clearOn: 'nothing', max: 3 });

export function Import() {
  // The arrow function returns the result of `answerWith`, which is void, so the effect has no
  // cleanup. `fenzu` maps each group name to its id.
  useEffect(
    () =>
      answerWith({
        'user_ym/v_data': { fenzu: { 自用品牌: '7', 客户代持: '8' } },
        'user_ym/get_fzym': ['a.example', 'b.example', 'c.example', 'd.example'],
      }),
    [],
  );
  return (
    <Page title={t('批量设置分组')}>
      <GroupDomainsInput of={lines} placeholder={t('每行一个域名')}>
        <Row padding={[10, 0]}>{t('域名')}</Row>
      </GroupDomainsInput>
    </Page>
  );
}

/*
 * Lists the user's domain exchanges in two tabs, with one search box in the title. Each tab has
 * its own paged list, whose query combines the fixed `fs` of the tab with the search text `sou`.
 * The search box is bound to the list that `tabs.logic` gives, not to both. A tap on a row opens
 * the detail page, and when that page publishes `exchangesChanged`, the lists load again.
 */
import { type Exchange, exchangeNumber, getExchanges } from '#/api/push/exchange';
import { t, tServer } from '#/base/i18n';
import { exchangesChanged } from '#/base/topics';
import { Logic, open, page, PageLogic, Tabs } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { PagedList } from '#/state';
import { Column, DomainName, List, ListRow, ListSearch, Page, Row, TabView, Text, type Tone } from '#/ui';
import { domainExchangeDetail } from './routes';

/**
 * The tabs. `fs` tells the server which exchanges to return: those that the user has started, or those that the user
 * has received.
 */
const TABS = [
  { fs: '0', title: '我发起的交换' },
  { fs: '1', title: '我收到的交换' },
] as const;

/**
 * The type of `fs` is taken from `TABS`, so a new tab there extends it without a change here.
 */
interface Query {
  readonly fs: (typeof TABS)[number]['fs'];
  readonly sou: string;
}

class DomainExchangeTabLogic extends Logic<(typeof TABS)[number]> {
  readonly exchanges = new PagedList<Exchange, Query>({
    // Runs for each load, so reloads and searches are counted too. If the request throws, neither
    // event is sent, because both come after the `await`.
    load: async (paging, query, options) => {
      const found = await getExchanges.with(options)(paging, query);
      trackEvent('domain_change', { label: 'times' });
      // Only code 1 counts as a success. The answer is returned to the list either way.
      trackEvent('domain_change', { label: found.extra.code === 1 ? 'success' : 'fail' });
      return found;
    },
    key: ({ id }) => id,
    query: { fs: this.args.fs, sou: '' },
    reloadOn: [exchangesChanged],
  });
}

export class DomainExchangeListLogic extends PageLogic {
  readonly tabs = new Tabs(this, TABS, DomainExchangeTabLogic);
}

export default page(DomainExchangeListLogic, function DomainExchangeListPage({ logic: { tabs } }) {
  const title = t('搜索交换的域名');
  return (
    <Page
      title={
        <ListSearch
          of={tabs.logic.exchanges}
          field="sou"
          placeholder={title}
          question={{ title, placeholder: t('请输入交换的域名'), kind: 'domain' }}
        />
      }
    >
      <TabView of={tabs} title={(tab) => t(tab.title)}>
        {({ exchanges }) => (
          <List kind="rows" of={exchanges} row={(exchange) => <ExchangeRow exchange={exchange} />} />
        )}
      </TabView>
    </Page>
  );
});

/** The color of the state, by `zt`. */
const TONES: Readonly<Record<number, Tone>> = { 2: 'success', 3: 'error' };

/**
 * The domains are separated by semicolons with none after the last: two domains appear as
 * "a.com;b.com". The name is also the key of its element, so it has to be unique within one
 * exchange. A `zt` without an entry in `TONES`, such as 0 or 1, gets the neutral tone "content".
 */
function ExchangeRow({ exchange }: { readonly exchange: Exchange }) {
  const { id, uymlb, zt, zt_txt } = exchange;
  return (
    <ListRow row={exchange} name={uymlb.join(';')} onTap={() => open(domainExchangeDetail, id)}>
      <Row gap={12} align="start" justify="end" wrap>
        <Column grow={170} gap={4}>
          <Row wrap>
            {uymlb.map((ym, at) => (
              <span key={ym}>
                <DomainName name={ym} />
                {at < uymlb.length - 1 && ';'}
              </span>
            ))}
          </Row>
          <Text tone="subtitle" size={12}>
            {t('请求编号：')}
            {exchangeNumber(exchange)}
          </Text>
        </Column>
        <Text tone={TONES[zt] ?? 'content'}>{tServer(zt_txt)}</Text>
      </Row>
    </ListRow>
  );
}

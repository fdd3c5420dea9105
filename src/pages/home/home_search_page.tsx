import { getHotDomains, type HotDomains } from '#/api/contents';
import { getMenus } from '#/api/home';
import { fromWords } from '#/base/filter/filter_params';
import { hasInvalidChars, isChinese } from '#/base/formats';
import { t, tServer } from '#/base/i18n';
import { normalizeDomains } from '#/base/input_kinds';
import { domainOverviewLink, domainWhoIsLink } from '#/base/web_links';
import { open, openWebPage, page, PageLogic } from '#/navigation';
import { openMenuItem } from '#/services/menu_links';
import { derived, Resource, state } from '#/state';
import {
  HotNames,
  Page,
  ResourcePart,
  saveSearchHistory,
  SearchBox,
  SearchHistory,
  Skeleton,
  Suggestions,
  toast,
  useAutoLoad,
} from '#/ui';
import { auctionDetail } from '../auctions/routes';
import { backorderDomains } from '../backorders/routes';
import { myDomainsSearch } from '../portfolio/routes';
import { findFreeNames } from '../registration/routes';

interface Suggestion {
  readonly text: string;
  /**
   * Called with the text that the user has typed. Returns false if the text isn't valid. Such a text isn't added to the
   * search history.
   */
  readonly show: (typed: string) => unknown;
}

/** Returns the suggestions for a text that can be the name of a domain. `text` has no full-width characters. */
const actions = (text: string): readonly Suggestion[] => [
  { text: t('查询 {text} 综合信息', { text }), show: (name) => openWebPage(domainOverviewLink(name)) },
  {
    text: t('查询 {text} 是否可注册', { text }),
    show: (name) => {
      if (!hasInvalidChars(name)) return open(findFreeNames, name);
      toast(t('域名格式不正确'));
      return false;
    },
  },
  {
    text: t('查询 {text} 的whois信息', { text }),
    show: (name) => openWebPage(domainWhoIsLink(name.includes('.') ? name : `${name}.com`)),
  },
  {
    text: t('管理 {text} 域名', { text }),
    show: (name) => open(myDomainsSearch, { type: 'myDomain', status: '', params: fromWords(name) }),
  },
];

const comparable = (text: string): string => text.toLowerCase().replaceAll(' ', '');

class HomeSearchLogic extends PageLogic {
  @state accessor text = '';
  /** How often the user has tapped an earlier search. Each tap creates a new search box, which takes the focus. */
  @state accessor resumed = 0;
  /** All entries of the server's menu. The user can search them by name. */
  readonly menus = new Resource({
    load: async (options) => (await getMenus.with(options)()).data.flatMap(({ data }) => data),
  });
  readonly hot = new Resource({ load: async (options) => (await getHotDomains.with(options)()).data });

  /** Chinese text only finds menu entries. Any other text can also be the name of a domain. */
  @derived get suggestions(): readonly Suggestion[] {
    if (!this.text.trim()) return [];
    const word = comparable(this.text);
    const functions = (this.menus.value ?? [])
      // Searches the names of the menu entries in simplified Chinese, as the server sends them, and also their
      // translations.
      .filter(({ name }) => [name, tServer(name)].some((each) => comparable(each).includes(word)))
      .map((entry) => ({ text: tServer(entry.name), show: () => this.whileOpen(openMenuItem)(entry) }));
    return isChinese(this.text) ? functions : [...actions(this.domain), ...functions];
  }

  private get domain(): string {
    return normalizeDomains(this.text).trim();
  }

  choose({ show }: Suggestion): void {
    const typed = this.domain;
    if (show(typed) !== false) saveSearchHistory('home', typed);
  }

  resume(query: string): void {
    this.text = query;
    this.resumed++;
  }
}

export default page(HomeSearchLogic, function HomeSearchPage({ logic }) {
  useAutoLoad(logic.menus);
  const suggestions = logic.suggestions.map((each) => ({
    text: each.text,
    onTap: () => logic.choose(each),
  }));
  return (
    <Page
      white
      title={
        <SearchBox
          key={logic.resumed}
          autoFocus={logic.resumed > 0}
          kind="text"
          text={logic.text}
          placeholder={t('请输入您要查询的域名/功能')}
          onInput={(text) => (logic.text = text)}
          below={<Suggestions of={suggestions} />}
        />
      }
    >
      <SearchHistory of="home" onTap={(query) => logic.resume(query)} />
      <ResourcePart of={logic.hot} height={HOT_PX} skeleton={<Skeleton of="folded" count={8} />}>
        {(hot) => hot && <HotDomainNames of={hot} />}
      </ResourcePart>
    </Page>
  );
});

/** The usual height of the popular domains. The page reserves this space while they are loading. */
const HOT_PX = 392;

const HotDomainNames = ({ of: { yd, jj } }: { readonly of: HotDomains }) => (
  <>
    {yd.length > 0 && (
      <HotNames
        variant="rush"
        title={t('今日热门抢注')}
        of={yd.map((name) => ({ name, onTap: () => open(backorderDomains, [name]) }))}
      />
    )}
    {jj.length > 0 && (
      <HotNames
        variant="bidding"
        title={t('今日热门竞价')}
        of={jj.map(({ ym, id }) => ({ name: ym, onTap: () => open(auctionDetail, id) }))}
      />
    )}
  </>
);

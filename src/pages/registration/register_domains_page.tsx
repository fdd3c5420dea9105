import type { SuffixPrice } from '#/api/registration';
import { hasInvalidChars } from '#/base/formats';
import { t } from '#/base/i18n';
import { currentBrand } from '#/base/settings';
import { open, page, PageLogic } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { state } from '#/state';
import {
  Button,
  Dropdown,
  Field,
  Icon,
  List,
  Page,
  PriceRow,
  RegisterBackground,
  RegisterHeader,
  toast,
} from '#/ui';
import { iconSearch } from '#/ui/pictures';
import { SORTS, type SortType } from './orders';
import { priceList, SuffixPriceRow } from './price_list';
import { batchRegister, findFreeNames } from './routes';

/** The columns, each with the price that it shows and is sorted by. A transfer costs as much as a renewal. */
const COLUMNS = {
  zcjg: { title: '注册价', of: ({ zcjg }: SuffixPrice) => zcjg },
  xfjg: { title: '续费价', of: ({ xfjg }: SuffixPrice) => xfjg },
  zrjg: { title: '转入价', of: ({ xfjg }: SuffixPrice) => xfjg },
} as const;
type SortKey = keyof typeof COLUMNS;

export class RegisterDomainsLogic extends PageLogic {
  readonly prices = priceList();
  @state accessor words = '';
  /** The column and the direction of the sort order. Only one column is sorted at a time. */
  @state private accessor sorted: { readonly by: SortKey; readonly type: SortType } = {
    by: 'zcjg',
    type: 'defaultSort',
  };

  override onOpen(): void {
    this.setSortType('defaultSort', 'zcjg');
  }

  sortTypeOf(key: SortKey): SortType {
    return this.sorted.by === key ? this.sorted.type : 'defaultSort';
  }

  setSortType(type: SortType, by: SortKey): void {
    this.sorted = { by, type };
    const { of } = COLUMNS[by];
    const sign = type === 'priceDesc' ? -1 : 1;
    const value = type === 'defaultSort' ? ({ px }: SuffixPrice) => px : of;
    // An unknown price counts as 0.
    this.prices.transformRows = (prices) =>
      prices.toSorted((a, b) => sign * ((value(a) ?? 0) - (value(b) ?? 0)));
  }

  search(): void {
    const words = this.words.trim();
    if (!words) return toast(t('请输入域名'));
    if (hasInvalidChars(words)) return toast(t('域名格式不正确'));
    void this.open(findFreeNames, words);
    trackEvent('domain_reg_search', { label: 'times' });
  }
}

/** The start page for registrations, with a search field and the prices of all suffixes. */
export default page(RegisterDomainsLogic, function RegisterDomainsPage({ logic }) {
  const { prices } = logic;
  return (
    <Page
      title={t('域名注册')}
      action={{ text: t('批量注册'), onTap: () => open(batchRegister) }}
      background={<RegisterBackground />}
    >
      <RegisterHeader
        news={prices.extra ?? []}
        head={
          <PriceRow
            head
            cells={[
              t('域名类型'),
              ...(Object.keys(COLUMNS) as SortKey[]).map((key) => (
                <Dropdown
                  key={key}
                  text={t(COLUMNS[key].title)}
                  choices={SORTS}
                  value={logic.sortTypeOf(key)}
                  onChoose={(type) => logic.setSortType(type, key)}
                  width="auto"
                />
              )),
            ]}
          />
        }
      >
        <Field
          tall
          kind="domains"
          value={logic.words}
          onInput={(words) => (logic.words = words)}
          placeholder={t('注册域名请先查询，例如：') + currentBrand().toLowerCase()}
          enter="search"
          onEnter={() => logic.search()}
          after={
            <Button variant="bare" label={t('搜索')} onTap={() => logic.search()}>
              <Icon of={iconSearch} size={22} color="var(--primary)" />
            </Button>
          }
        />
      </RegisterHeader>
      <List kind="rows" of={prices} row={(price) => <SuffixPriceRow of={prices} row={price} />} />
    </Page>
  );
});

import { Failure } from '#/base/failure';
import { t } from '#/base/texts';
import { Logic, page, PageLogic, Tabs } from '#/navigation';
import { stack } from '#/navigation/stack';
import { type Load, PagedList } from '#/state';
import { Check, DomainName, List, Page, Row, TabView, Tag, Text } from '#/ui';

interface Domain {
  readonly name: string;
  readonly date: string;
}

const NAMES = ['lanhai', '1688cha', '好茶', 'ill1', 'international-logistics-platform', 'qingzhou', '8848'];
const domainsOf =
  (total: number): Load<Domain, unknown> =>
  async ({ page: at, limit }) => {
    await new Promise((done) => setTimeout(done, 300));
    const rows = Array.from({ length: Math.min(limit, total - (at - 1) * limit) }, (_, i) => ({
      name: `${NAMES[i % NAMES.length]}${at === 1 && i < NAMES.length ? '' : at * limit + i}.example`,
      date: `2027-0${(i % 9) + 1}-18`,
    }));
    return { rows, total };
  };

/** How a list fares: with rows, while they are on their way, without any, and after a failure. */
const KINDS: Readonly<Record<string, Load<Domain, unknown>>> = {
  全部: domainsOf(45),
  待付款: () => new Promise(() => undefined),
  已到期: domainsOf(0),
  出售中: async () => {
    throw new Failure();
  },
};

class KindLogic extends Logic<string> {
  readonly domains = new PagedList({ load: KINDS[this.args]!, key: ({ name }) => name });
}
class ListsLogic extends PageLogic {
  readonly tabs = new Tabs(this, Object.keys(KINDS), KindLogic);
}

/** Scenes have no page of their own: this one makes it. */
const inPlace = (make: ReturnType<typeof page<void, void, ListsLogic>>) => {
  let view: ReturnType<typeof make> | undefined;
  return () => (view ??= make(undefined, stack.page as never))();
};

export const Lists = inPlace(
  page(ListsLogic, ({ logic: { tabs } }) => (
    <Page title={t('我的域名')}>
      <TabView of={tabs} title={t}>
        {({ domains }) => (
          <List
            of={domains}
            batch={{ text: t('批量操作'), onTap: () => undefined }}
            row={(domain) => (
              <Row gap={10} pad={[12, 16]}>
                <Check on={domains.ticks.has(domain)} onTap={() => domains.ticks.toggle(domain)} />
                <DomainName name={domain.name} />
                <Tag tone="success">{t('正常')}</Tag>
                <Text face="figures" tone="subtitle">
                  {domain.date}
                </Text>
              </Row>
            )}
          />
        )}
      </TabView>
    </Page>
  )),
);

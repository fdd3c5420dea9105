/*
 * Renders a tabbed list, the results of a batch and an input for domain lines from simulated data.
 * Each tab has its own PagedList, filled by the loader that KINDS holds under the name of the tab.
 * The batch and the first set of lines live at module level, so they outlast a single render.
 * Results starts the batch when it appears, and edits of a price go back into the same batch.
 */
import { useEffect } from 'preact/hooks';
import { RespBase } from '#/api/replies';
import { Failure, Unanswered } from '#/base/failure';
import { t } from '#/base/texts';
import { Logic, page, PageLogic, Tabs } from '#/navigation';
import { stack } from '#/navigation/stack';
import { BatchRun, DomainLines, each, type Load, PagedList } from '#/state';
import {
  DomainLinesInput,
  DomainRow,
  List,
  ListHead,
  OutcomeCard,
  Page,
  ResultPage,
  Sort,
  TabView,
  Tag,
} from '#/ui';
import { nothing } from './nothing';

interface Domain {
  readonly name: string;
  readonly date: string;
}

const NAMES = ['lanhai', '1688cha', '好茶', 'ill1', 'international-logistics-platform', 'qingzhou', '8848'];
const domainsOf =
  (total: number): Load<Domain, unknown> =>
  async ({ page: at, limit }) => {
    await new Promise((done) => setTimeout(done, 300));
    // The length is the smaller of the limit and the rows left, so a total of 0 gives an empty
    // list. From the eighth row on, names get a number made from page, limit and index, since the
    // list uses names as keys and they must be unique.
    const rows = Array.from({ length: Math.min(limit, total - (at - 1) * limit) }, (_, i) => ({
      name: `${NAMES[i % NAMES.length]}${at === 1 && i < NAMES.length ? '' : at * limit + i}.example`,
      date: `2027-0${(i % 9) + 1}-18`,
    }));
    return { rows, total };
  };

/** How a list fares: with rows, while they are on their way, without any, and after a failure. */
const KINDS: Readonly<Record<string, Load<Domain, unknown>>> = {
  全部: domainsOf(45),
  // Never settles, which holds this tab in its loading state.
  待付款: () => new Promise(() => undefined),
  已到期: domainsOf(0),
  出售中: async () => {
    throw new Failure();
  },
};

class KindLogic extends Logic<string> {
  /**
   * Runs with the key of the tab as its argument, so each key passed to Tabs must exist in KINDS.
   */
  readonly domains = new PagedList({ load: KINDS[this.args]!, key: ({ name }) => name });
}
class ListsLogic extends PageLogic {
  readonly tabs = new Tabs(this, Object.keys(KINDS), KindLogic);
}

/** Scenes have no page of their own: this one makes it. */
const inPlace = (make: ReturnType<typeof page<void, void, ListsLogic>>) => {
  let view: ReturnType<typeof make> | undefined;
  // Makes the view once and reuses it, so loaded rows survive a new render. The page of the stack
  // exists only by the time a scene renders, so it can't be read earlier.
  return () => (view ??= make(undefined, stack.page as never))();
};

export const Lists = inPlace(
  page(ListsLogic, ({ logic: { tabs } }) => (
    <Page title={t('我的域名')}>
      <TabView of={tabs} title={t} all>
        {({ domains }) => (
          <>
            <ListHead of={domains}>
              <Sort text={t('到期时间')} ascending={true} onTap={nothing} />
            </ListHead>
            <List
              of={domains}
              batch={{ text: t('批量操作'), onTap: () => undefined }}
              row={(domain) => (
                <DomainRow of={domains} row={domain} domain={domain.name} end={domain.date} onTap={nothing}>
                  <Tag tone="success">{t('正常')}</Tag>
                </DomainRow>
              )}
            />
          </>
        )}
      </TabView>
    </Page>
  )),
);

interface Bid {
  readonly name: string;
  readonly price: string;
}

/** Every third bid is too low, and one reply is lost. */
const run = new BatchRun({
  items: NAMES.map((name, i): Bid => ({ name: `${name}.example`, price: String(9860 * (i + 1)) })),
  send: each(async ({ name, price }) => {
    await new Promise((done) => setTimeout(done, 200));
    // Comes before the price check, as this third bid, at 29580, would also count as too low.
    if (name.startsWith('好茶')) throw new Unanswered(t('响应超时，请稍后重试！'));
    // Of the starting prices, that leaves only the sixth, 59160, to be refused.
    const low = Number(price) % 3 === 0;
    return RespBase.of(
      low ? { code: -1, msg: '出价不能低于当前最低出价' } : { code: 1, msg: '出价成功，当前领先' },
    );
  }),
});

export function Results() {
  // The empty dependency list sends the batch once per mount, not after each edit.
  useEffect(() => void run.send(), []);
  return (
    <ResultPage
      title={t('批量出价结果')}
      of={run}
      totals
      row={(outcome, taps) => {
        const { name, price } = outcome.item;
        const bid = (value: string) => run.edit(outcome, { name, price: value });
        return (
          <OutcomeCard
            {...taps}
            of={outcome}
            domain={name}
            amount={{
              value: price,
              onInput: bid,
              // Converts to a number first, as adding to the text would join the digits. One step
              // up turns 9860 into 9960.
              onStep: (up: boolean) => bid(String(Number(price) + (up ? 100 : -100))),
            }}
          />
        );
      }}
    />
  );
}

/**
 * Shared by the input and its import handler, so imported domains land in the lines on screen. The
 * maximum of 300 matches the hint.
 */
const lines = new DomainLines({ domains: ['lanhai.example', 'yunqi.example'], max: 300 });
/**
 * Stands in for a request. It is passed uncalled, so importGroup decides when to load.
 */
const loadGroup = async () => ['好茶.example', '8848.example'];

export const Lines = () => (
  <Page title={t('批量设置分组')}>
    <DomainLinesInput
      of={lines}
      hint={t('请输入域名，每行一个，最多300个')}
      onImport={() => lines.importGroup({ id: '7', name: '自用品牌' }, loadGroup)}
    />
    <DomainLinesInput of={new DomainLines()} hint={t('请输入域名，每行一个，最多300个')} />
  </Page>
);

/*
 * Simulates paged lists and batch requests in memory and renders the list, record and result
 * controls with them. For Lists, a loader from KINDS feeds the PagedList of a KindLogic, Tabs
 * holds one such logic for each kind, and TabView hands the list to the controls. Results sends a
 * BatchRun whose replies depend on the name and the price, and ResultPage draws its outcomes. The
 * other scenes use fixed rows or outcomes, so they look the same each time. Timers stand in for
 * the network, so loading states stay visible for a moment.
 */
import { useEffect, useMemo, useState } from 'preact/hooks';
import { ServerAnswer } from '#/api/replies';
import { nextAmount } from '#/base/bids';
import { Failure, NoResponse } from '#/base/failure';
import { t } from '#/base/i18n';
import { Logic, page, PageLogic, Tabs } from '#/navigation';
import { stack } from '#/navigation/stack';
import { BatchRun, PagedList, type PageLoader, perItem } from '#/state';
import {
  Button,
  Collapse,
  DomainRow,
  ExpandRowsToggle,
  List,
  ListHeader,
  OutcomeCard,
  Page,
  RecordCard,
  ResultPage,
  showLoading,
  Skeleton,
  Sort,
  TabView,
  Tag,
  Text,
  Timeline,
  toast,
} from '#/ui';
import { icRemarkEdit } from '#/ui/pictures';
import { Explanation } from '#/views/explanation';
import { nothing } from './nothing';

interface Domain {
  readonly name: string;
  readonly date: string;
}

/**
 * Mixes short, long, numeric and Chinese names, to show how rows cope with them. The batch of bids
 * uses the same names, and its results depend on their order.
 */
const NAMES = ['lanhai', '1688cha', '好茶', 'ill1', 'international-logistics-platform', 'qingzhou', '8848'];
/**
 * Makes a loader for a list of the given total. Pages count from 1.
 */
const domainsOf =
  (total: number): PageLoader<Domain, unknown> =>
  async ({ page: at, limit }) => {
    // Waits 300 ms, so that the loading state shows before the rows.
    await new Promise((done) => setTimeout(done, 300));
    // The last page is cut to what is left: with a total of 45 and a limit of 20, page 3 has 5
    // rows. Past the end the length is negative, which Array.from treats as 0. The first seven
    // names of page 1 stay plain; later ones get a number, such as lanhai27 at index 7 of page 1
    // and lanhai40 at the start of page 2. This keeps names unique, which the list needs because
    // they are its keys. Months run from 1 to 9, so the leading 0 always fits.
    const rows = Array.from({ length: Math.min(limit, total - (at - 1) * limit) }, (_, i) => ({
      name: `${NAMES[i % NAMES.length]}${at === 1 && i < NAMES.length ? '' : at * limit + i}.example`,
      date: `2027-0${(i % 9) + 1}-18`,
    }));
    return { rows, total };
  };

/** The four states of a list: with rows, loading, empty and failed. */
const KINDS: Readonly<Record<string, PageLoader<Domain, unknown>>> = {
  全部: domainsOf(45),
  // This promise never settles, so the list stays in its loading state.
  待付款: () => new Promise(() => undefined),
  已到期: domainsOf(0),
  // Being async, it returns a rejected promise instead of throwing at the caller.
  出售中: async () => {
    throw new Failure();
  },
};

class KindLogic extends Logic<string> {
  /**
   * The argument must be a key of KINDS, as the non-null assertion relies on it. ListsLogic
   * ensures this by passing the keys of KINDS to Tabs.
   */
  readonly domains = new PagedList({ load: KINDS[this.args]!, key: ({ name }) => name });
}
class ListsLogic extends PageLogic {
  /**
   * The keys of KINDS serve both as arguments of the logics and as tab titles, which TabView
   * translates with t. Their order in KINDS is the order of the tabs.
   */
  readonly tabs = new Tabs(this, Object.keys(KINDS), KindLogic);
}

/**
 * Makes a scene from a page. The app creates the logic of a page when the page is opened. A scene is only rendered, so
 * this function creates the logic at the first render.
 */
const inPlace = (make: ReturnType<typeof page<void, void, ListsLogic>>) => {
  // Keeps the view made at the first render. Making it anew at each render would create new logic
  // and lose the loaded rows and the chosen tab.
  let view: ReturnType<typeof make> | undefined;
  // Reads stack.page only when rendering, because the gallery shows its page on the stack after
  // this module has loaded. The cast to never switches off the type check of that argument.
  return () => (view ??= make(undefined, stack.page as never))();
};

export const Lists = inPlace(
  page(ListsLogic, ({ logic: { tabs } }) => (
    <Page title={t('我的域名')}>
      <TabView of={tabs} title={t} all>
        {({ domains }) => (
          <>
            <ListHeader of={domains}>
              <Sort text={t('到期时间')} ascending={true} onTap={nothing} />
            </ListHeader>
            <List
              kind="rows"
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
  /**
   * The price is text because it is also the value of the input field. It becomes a number only
   * where the reply is chosen.
   */
  readonly price: string;
}

/** A batch of bids with different results: every third bid is too low, and one request gets no reply. */
const run = new BatchRun({
  items: NAMES.map((name, i): Bid => ({ name: `${name}.example`, price: String(9860 * (i + 1)) })),
  send: perItem(async ({ name, price }) => {
    await new Promise((done) => setTimeout(done, 200));
    // Must come before the price check: this bid is the third, at 29580, which divides by 3 and
    // would otherwise be answered as too low.
    if (name.startsWith('好茶')) throw new NoResponse(t('响应超时，请稍后重试！'));
    // 9860 doesn't divide by 3, so of the starting prices only those at every third place do. The
    // sixth, 59160, gets the refusal. Changed to 59161 and sent again, it leaves a remainder of 1
    // and succeeds.
    const low = Number(price) % 3 === 0;
    return ServerAnswer.parse(
      low ? { code: -1, msg: '出价不能低于当前最低出价' } : { code: 1, msg: '出价成功，当前领先' },
    );
  }),
});

export function Results() {
  // Sends the batch once when the scene appears. An effect may return only a cleanup function, so
  // void drops the promise.
  useEffect(() => void run.send(), []);
  return (
    <ResultPage
      title={t('批量出价结果')}
      of={run}
      totals="cells"
      row={(outcome, handlers) => {
        const { name, price } = outcome.item;
        // Replaces the whole item, since its fields are read-only. Typing and the step buttons
        // both end here.
        const bid = (value: string) => run.edit(outcome, { name, price: value });
        return (
          <OutcomeCard
            {...handlers}
            of={outcome}
            domain={name}
            amount={{
              value: price,
              onInput: bid,
              // nextAmount works out the new price from the current text, with a step of 100 and a
              // least amount of 0.
              onStep: (up: boolean) => bid(nextAmount(price, up, { step: 100, least: 0 })),
            }}
          />
        );
      }}
    />
  );
}

/** A list with selected rows, and a loading mask over the page. */
export function Chosen() {
  // Creates the list once. Without useMemo, each render would make a new list and discard the
  // user's changes to the selection.
  const domains = useMemo(() => {
    // The rows are plain strings, so String makes each row its own key. They must therefore
    // differ.
    const list = new PagedList({ rows: ['lanhai.example', '8848.example', 'a.example'], key: String });
    list.selection.toggleAll();
    return list;
  }, []);
  // Runs when the scene appears and again on a tap on the batch button, so the mask can be seen
  // more than once.
  const wait = async () => {
    // showLoading returns the function that ends the mask, so the mask stays until end is called
    // below.
    const end = showLoading(t('已处理 {count}/{total}', { count: 32, total: 50 }), {
      // The progress is a share of 1, here 0.64, and must match the numbers in the text.
      progress: () => 32 / 50,
    });
    await new Promise((done) => setTimeout(done, 2000));
    end();
  };
  useEffect(() => void wait(), []);
  return (
    <Page title={t('我的域名')}>
      <List
        kind="rows"
        of={domains}
        batch={{ text: t('批量操作'), onTap: wait }}
        row={(name) => <DomainRow of={domains} row={name} domain={name} />}
      />
    </Page>
  );
}

/**
 * The two rows differ in what a card must handle: a short and a long value, with and without a
 * rank, running and paused.
 */
const RECORDS = [
  { host: 'www', type: 'A', value: '203.0.113.10', rank: '', runs: true },
  { host: '_verify', type: 'TXT', value: 'site-check=9f2c61d07a4be35518ac-2026', rank: '10', runs: false },
];

export function Cards() {
  // The cards get these same row objects, and the list knows them by host, so hosts must be
  // unique.
  const records = useMemo(() => new PagedList({ rows: RECORDS, key: ({ host }) => host }), []);
  // The last card gets no list and no row. It shows the variant with a domain as its heading and a
  // fact marked as wide.
  return (
    <Page title="lanhai.example">
      {RECORDS.map((row) => (
        <RecordCard
          key={row.host}
          of={records}
          row={row}
          title={
            <>
              {t('主机记录')}：
              <Text size={15} font="names" bold>
                {row.host}
              </Text>
            </>
          }
          state={row.runs ? { text: t('正常'), tone: 'success' } : { text: t('暂停'), tone: 'warning' }}
          facts={[
            { name: t('记录类型'), value: row.type },
            { name: t('记录值'), value: row.value },
            { name: t('优先级'), value: row.rank },
            { name: t('线路类型'), value: t('默认') },
          ]}
          actions={[
            { text: t('修改'), picture: icRemarkEdit, onTap: nothing },
            { text: t('暂停'), primary: true, onTap: nothing },
            { text: t('删除'), onTap: nothing },
          ]}
        />
      ))}
      <RecordCard
        domain="international-logistics-platform.example"
        onTap={nothing}
        state={<Tag tone="link">{t('出售中')}</Tag>}
        facts={[{ name: t('更新时间'), value: '2026-12-31 10:26', wide: true }]}
        actions={[
          { text: t('删除'), onTap: nothing },
          { text: t('重试'), primary: true, onTap: nothing },
        ]}
      />
    </Page>
  );
}

/**
 * The const assertion keeps each tone a literal type, as Tag expects one of a fixed set. The
 * states are translated only when rendered.
 */
const DOMAINS = [
  { name: 'lanhai', note: '主站', date: '2027-03-18', tone: 'success', state: '正常' },
  { name: '1688cha', note: '', date: '2027-01-09', tone: 'warning', state: '即将到期' },
  { name: 'xn--fiq228c', note: '客户王总，报价八万', date: '2027-06-30', tone: 'link', state: '出售中' },
  { name: 'international-logistics', note: '物流站群', date: '2028-11-02', tone: 'error', state: '已到期' },
] as const;

export function Rows() {
  const domains = useMemo(() => new PagedList({ rows: DOMAINS, key: ({ name }) => name }), []);
  // Only the row with an empty note, 1688cha, gets a fact. The others show their note and an empty
  // list of facts.
  return (
    <Page title={t('我的域名')}>
      {DOMAINS.map((row) => (
        <DomainRow
          key={row.name}
          of={domains}
          row={row}
          domain={`${row.name}.example`}
          note={row.note}
          end={row.date}
          onTap={nothing}
          facts={row.note === '' ? [{ name: t('更新时间'), value: row.date }] : []}
        >
          <Tag tone={row.tone}>{t(row.state)}</Tag>
          <Tag>{t('保')}</Tag>
        </DomainRow>
      ))}
    </Page>
  );
}

const handlers = { onDelete: nothing, onRetry: nothing };
const amount = (value: string) => ({ value, onInput: nothing, onStep: nothing });
/**
 * Builds an outcome with a parsed answer. The const assertion keeps the state a literal, which
 * tells the kinds of outcome apart.
 */
const answered = (answer: Partial<ServerAnswer>) => ({
  state: 'answered' as const,
  result: ServerAnswer.parse(answer),
});

/**
 * Covers the states answered, sending, unknown and failed. In the sixth card the state comes after
 * the spread, so it overrides answered while the result stays: an outcome that is unknown although
 * it has an answer. Only the first two cards have an amount to edit.
 */
export const Outcomes = () => (
  <Page title={t('批量出价结果')} bottom={<Button wide>{t('批量重试')}</Button>}>
    <OutcomeCard
      {...handlers}
      domain="hui-yi.example"
      of={answered({ code: -1, msg: '出价不能低于当前最低出价 10,060 元' })}
      amount={amount('9860')}
    />
    <OutcomeCard
      {...handlers}
      domain="international-logistics.example"
      of={{ state: 'sending' }}
      amount={amount('1280000')}
    />
    <OutcomeCard
      {...handlers}
      domain="xn--fiq228c.example"
      of={answered({ code: -110, msg: '可用余额不足，本次出价需冻结 <b>8,600</b> 元，请充值后再试' })}
    />
    <OutcomeCard
      {...handlers}
      domain="8848.example"
      of={answered({ code: 1, msg: '出价成功，当前领先', qian: '200' })}
    />
    <OutcomeCard
      {...handlers}
      domain="a.example"
      of={{ state: 'unknown', failure: new NoResponse(t('响应超时，请稍后重试！')) }}
    />
    <OutcomeCard
      {...handlers}
      domain="qingzhou.example"
      of={{ ...answered({ code: -110, msg: '可用余额不足，请充值后再试' }), state: 'unknown' }}
    />
    <OutcomeCard
      {...handlers}
      domain="b.example"
      of={{ state: 'failed', failure: new Failure(t('当前网络异常，请检查网络状态')) }}
    />
  </Page>
);

/**
 * The first card has neither handlers nor links, as after a success; the refused one has both.
 */
export const Compact = () => (
  <Page title={t('批量续费结果')}>
    <OutcomeCard compact domain="hui-yi.example" of={answered({ code: 1, msg: '续费成功' })} />
    <OutcomeCard
      compact
      {...handlers}
      domain="hui-yi.example"
      of={answered({ code: -1, msg: '域名还没有实名认证，不能转入，请先完成实名认证' })}
      links={[{ text: t('立即认证'), onTap: nothing }]}
    />
  </Page>
);

/** The skeletons that different kinds of lists show while they load. */
export const Waiting = () => (
  <Page title={t('加载中...')}>
    {(['rows', 'folded', 'offers', 'cards'] as const).map((kind) => (
      <Skeleton key={kind} of={kind} selectable={kind !== 'offers'} count={3} immediate />
    ))}
  </Page>
);

export function Folds() {
  // Belongs to the toggle at the bottom only. The two Collapse controls don't use it; the second
  // is given open by its own property.
  const [open, setOpen] = useState(true);
  return (
    <Page title={t('高级设置')}>
      <Collapse title={t('更多条件')} hint={t('已选2项')}>
        {t('没有找到您想要的内容')}
      </Collapse>
      <Collapse title={t('出售设置')} open>
        {t('没有找到您想要的内容')}
      </Collapse>
      <Explanation
        titled
        of={{
          bt: t('温馨提示'),
          sm: '<p>1、转移<b>不收费</b>。</p><p>2、<a href="more">了解更多</a></p>',
        }}
        onLink={toast}
      />
      <Timeline
        of={[
          {
            title: t('修改价格为8600元'),
            lines: [`${t('操作时间')}：2026-12-31 10:26:15`, `${t('操作IP')}：203.0.113.7`],
          },
          {
            title: t('修改简介'),
            lines: [`${t('操作时间')}：2026-12-30 10:26:15`, `${t('操作IP')}：203.0.113.7`],
          },
          {
            title: t('发布出售'),
            lines: [`${t('操作时间')}：2026-12-29 10:26:15`, `${t('操作IP')}：203.0.113.7`],
          },
        ]}
      />
      <ExpandRowsToggle open={open} onTap={() => setOpen(!open)} />
    </Page>
  );
}

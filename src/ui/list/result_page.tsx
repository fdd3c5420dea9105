import type { ComponentChildren } from 'preact';
import { useContext, useEffect, useLayoutEffect, useRef, useState } from 'preact/hooks';
import { Virtualizer } from 'virtua';
import { asksToConfirm, type ServerAnswer } from '#/api/replies';
import { t, tServer } from '#/base/i18n';
import { PageContext } from '#/navigation/page_scope';
import type { BatchRun } from '#/state/batch_run';
import type { Outcome } from '#/state/outcomes';
import { Button } from '../basic/button';
import { Column, Row } from '../basic/layout';
import { Progress } from '../basic/progress';
import { NoData } from '../page/empty_state';
import { type BarAction, Page } from '../page/page';
import { TabPanels } from '../page/tab_view';
import { SafeHtml } from '../text/safe_html';
import { Text } from '../text/text';
import { BatchSummary } from './batch_summary';
import { useFocusedRow } from './focused_row';
import css from './result_page.module.css';
import { RowContainer } from './row_container';

/** The functions for the buttons of an item. */
interface OutcomeHandlers {
  readonly onRetry: () => Promise<void>;
  readonly onDelete: () => void;
}

interface ResultTab<Item> {
  readonly title: string;
  readonly items: readonly Item[];
  /**
   * Whether the tab is hidden, for example because it has no items. If the tab is selected, it stays visible until the
   * user selects another tab.
   */
  readonly isHidden?: boolean;
}

interface ResultTabsProps<Item> {
  readonly of: readonly ResultTab<Item>[];
  readonly row: (item: Item) => ComponentChildren;
  readonly keyOf: (item: Item) => string | number;
  /**
   * Returns a view above the first row of a tab. `title` is the title of the selected tab. `choose` selects another tab
   * by its title.
   */
  readonly head?: (choose: (title: string) => void, title: string) => ComponentChildren;
  /** Whether the tab bar is hidden, because the user selects tabs in `head`. */
  readonly bare?: boolean;
}

/**
 * The items of a batch in tabs, one for each kind of result. The tab names contain the number of items.
 *
 * An item stays in the selected tab until the user leaves the tab or the page, even if its result changes. If the item
 * disappeared, the next item would move under the finger, and a second tap could buy another domain.
 */
export function ResultTabs<Item>({ of: all, row, keyOf, head, bare }: ResultTabsProps<Item>) {
  // The title of the selected tab. Its index can change, because tabs are added and removed when the results of items
  // change.
  const [chosen, choose] = useState<string>();
  const { hidden } = useContext(PageContext);
  useEffect(() => {
    if (hidden && all.find(({ title }) => title === chosen)?.isHidden) choose(undefined);
  });
  const tabs = all.filter(({ title, isHidden }) => !isHidden || title === chosen);
  const names = tabs.map(({ title }) => title);
  const at = Math.max(0, names.indexOf(chosen!));
  const shown = useRef<{ readonly title: string; readonly keys: readonly (string | number)[] }>(undefined);

  const { title, items } = tabs[at]!;
  const keys = items.map(keyOf);
  const before = shown.current?.title === title && !hidden ? shown.current.keys : [];
  const latest = new Map(all.flatMap((tab) => tab.items.map((item) => [keyOf(item), item])));
  const kept = [...new Set([...before, ...keys])].filter((key) => latest.has(key));
  shown.current = { title, keys: kept };
  const { keepMounted, keep } = useFocusedRow();
  const itemsOf = (tab: number) => (tab === at ? kept.map((key) => latest.get(key)!) : tabs[tab]!.items);
  return (
    <TabPanels
      names={names}
      titles={tabs.map((tab) => `${tab.title}(${tab.items.length})`)}
      chosen={at}
      onChoose={(tab) => choose(names[tab])}
      bare={bare}
      panel={(tab) => (
        <div class={css.outcomes} data-fills>
          {head?.((wanted) => names.includes(wanted) && choose(wanted), names[tab]!)}
          {itemsOf(tab).length === 0 && <NoData />}
          <Virtualizer as={RowContainer} data={itemsOf(tab)} keepMounted={tab === at ? keepMounted : []}>
            {(item, index) => (
              <SteadyRow key={keyOf(item)} onFocusIn={keep(index)}>
                {row(item)}
              </SteadyRow>
            )}
          </Virtualizer>
        </div>
      )}
    />
  );
}

interface SteadyRowProps {
  readonly onFocusIn: (event: FocusEvent) => void;
  readonly children: ComponentChildren;
}

/** A row that never gets smaller. When its buttons disappear, the rows below stay in place. */
function SteadyRow({ onFocusIn, children }: SteadyRowProps) {
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    box.current!.style.minHeight = `${box.current!.offsetHeight}px`;
  });
  return (
    <div ref={box} class={css.row} onFocusIn={onFocusIn}>
      {children}
    </div>
  );
}

/** Shows server messages that are about several items together, and not about a single item. */
export const SharedMessages = ({ of: said }: { readonly of: readonly string[] }) =>
  said.length === 0 ? null : (
    <Column padding={[10, 16]}>
      <SafeHtml text={said.map(tServer).join('<br>')} size={13} lineHeight={18} tone="warning-text" />
    </Column>
  );

interface BatchRunningProps {
  readonly text: string;
  readonly ended: number;
  readonly all: number;
}

/**
 * The progress of a running batch. The rows alone don't show the progress, because most rows may be outside the visible
 * part of the list.
 */
const BatchRunning = ({ text, ended, all }: BatchRunningProps) => (
  <Column grow gap={8}>
    <Row justify="space-between">
      <Text size={13} tone="subtitle">
        {text}
      </Text>
      <Text size={13} tone="subtitle" font="figures">
        {ended}/{all}
      </Text>
    </Row>
    <Progress part={ended / all} />
  </Column>
);

interface ResultPageProps<Item, Result extends ServerAnswer> {
  readonly title: string;
  readonly of: BatchRun<Item, Result>;
  /** Renders one item. Usually as `<OutcomeCard of={outcome} {...handlers} … />`. */
  readonly row: (outcome: Outcome<Item, Result>, handlers: OutcomeHandlers) => ComponentChildren;
  /**
   * A button at the right end of the top bar. It replaces the spinner that is shown there while the batch is running.
   */
  readonly action?: BarAction;
  /**
   * How the numbers of all, successful and failed items are shown after the batch has ended: in three cells, or in a
   * sentence. By default they aren't shown.
   */
  readonly totals?: 'cells' | 'words';
  /** The unit of the counted items. By default they are domains. */
  readonly unit?: string;
  /** The text next to the progress while the batch is running. There is a default. */
  readonly runningText?: string;
  /** Whether all items are in one list. By default there is a tab for each kind of result. */
  readonly singleList?: boolean;
  /** An element that replaces the button "批量重试". */
  readonly bottom?: ComponentChildren;
}

/**
 * Returns the items that "批量重试" sends again. Items with an unknown result are left out. Some replies ask the user to
 * confirm something, such as a higher price. These items are left out, because the user must tap the button of each item.
 * They are included again after the user has changed them.
 */
export const itemsToRetry = <Item, Result extends ServerAnswer>({
  unfinished,
}: BatchRun<Item, Result>): readonly Outcome<Item, Result>[] =>
  unfinished.filter(({ result, edited }) => !result || edited || !asksToConfirm(result));

/** The result of each item of a batch, also while the batch is running. Unfinished items can be sent again. */
export function ResultPage<Item, Result extends ServerAnswer>(props: ResultPageProps<Item, Result>) {
  const {
    title,
    of: run,
    row,
    action,
    totals,
    unit = t('个域名'),
    singleList,
    runningText = t('操作中...'),
    bottom,
  } = props;
  const { outcomes, succeeded, repeatable, remaining, isRunning, counts } = run;

  const parts = [
    { title: t('成功'), items: succeeded },
    { title: t('失败'), items: remaining.bad },
    { title: t('未知'), items: remaining.unknown },
  ];
  const isMixed = parts.filter(({ items }) => items.length > 0).length > 1;
  const tabs = [
    { title: t('全部'), items: outcomes },
    ...(singleList ? [] : parts.map((tab) => ({ ...tab, isHidden: !isMixed || tab.items.length === 0 }))),
  ];

  const handlers = (outcome: Outcome<Item, Result>): OutcomeHandlers => ({
    onRetry: () => run.retry(outcome),
    onDelete: () => run.remove(outcome),
  });
  const cells = [
    { name: t('本次操作共计'), tab: t('全部'), count: outcomes.length },
    { name: t('操作成功'), tab: t('成功'), count: counts.good },
    { name: t('操作失败'), tab: t('失败'), count: counts.bad },
  ];
  const inWords = () => <BatchSummary all={outcomes.length} {...counts} unit={unit} />;
  const inCells = (choose: (tab: string) => void, chosen: string) => (
    <div class={css.totals}>
      {cells.map(({ name, tab, count }) => (
        <button key={name} type="button" aria-pressed={tab === chosen} onClick={() => choose(tab)}>
          {name}
          <span>
            <b>{count}</b>
            {unit}
          </span>
        </button>
      ))}
      {counts.unknown > 0 && (
        <button type="button" aria-pressed={chosen === t('未知')} onClick={() => choose(t('未知'))}>
          {t('{count}{unit}的结果未知，请先查看是否已成功', { count: counts.unknown, unit })}
        </button>
      )}
    </div>
  );
  return (
    <Page
      title={title}
      action={action}
      loading={isRunning}
      bottom={
        isRunning ? (
          <BatchRunning text={runningText} ended={run.finished.length} all={outcomes.length} />
        ) : (
          repeatable.length > 0 &&
          (bottom ??
            (itemsToRetry(run).length > 0 && (
              <Button wide onTap={() => run.send(itemsToRetry(run))}>
                {t('批量重试')}
              </Button>
            )))
        )
      }
    >
      <ResultTabs
        of={tabs}
        keyOf={({ id }) => id}
        bare={totals === 'cells'}
        row={(outcome) => row(outcome, handlers(outcome))}
        head={(choose, tab) => (
          <>
            <SharedMessages of={run.sharedMessages} />
            {/* The totals stay visible while items are sent again. Otherwise the rows would move. If the user decides not to
                repeat an order, nothing is sent. The totals stay hidden then: they would count the unsent items as failed. */}
            {run.hasEndedOnce && totals && { cells: inCells, words: inWords }[totals](choose, tab)}
          </>
        )}
      />
    </Page>
  );
}

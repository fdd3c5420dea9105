import { type ComponentChildren, Fragment } from 'preact';
import { useContext, useEffect, useLayoutEffect, useRef, useState } from 'preact/hooks';
import { Virtualizer, type VirtualizerHandle } from 'virtua';
import { t } from '#/base/i18n';
import { PageContext } from '#/navigation/page_scope';
import { isOnline } from '#/platform/device';
import type { PagedList } from '#/state/paged_list';
import { Button } from '../basic/button';
import { LoadFailed, NoData, Offline } from '../page/empty_state';
import { PullToRefresh } from '../page/pull_to_refresh';
import { Skeleton } from '../page/skeleton';
import { refreshHandler, useAutoLoad } from '../page/use_auto_load';
import { type BatchAction, BatchBar, SelectedCount } from './batch_bar';
import { useFocusedRow } from './focused_row';
import css from './list.module.css';
import { RowContainer } from './row_container';

interface OfProps<Row, Query, Extra> {
  readonly of: PagedList<Row, Query, Extra>;
}

interface ListProps<Row, Query, Extra> extends OfProps<Row, Query, Extra> {
  readonly row: (row: Row) => ComponentChildren;
  /**
   * The button for the selected rows. By default there is no button. A row has a checkbox only if it also gets the list:
   * `<RecordCard of={list} row={row} />`.
   */
  readonly batch?: BatchAction<Row>;
  /**
   * A view above the first row, such as a total. It scrolls with the rows. Without `sticky`, it appears only when the
   * rows have loaded.
   */
  readonly header?: ComponentChildren;
  /**
   * A view between `header` and the rows, such as a `ListHeader`. It stays at the top when `header` has scrolled away.
   * If `sticky` is set, both views are also visible while the rows load.
   */
  readonly sticky?: ComponentChildren;
  /** The view when the list has no rows. By default a picture with "暂无数据". */
  readonly empty?: ComponentChildren;
  /**
   * Whether the user can't reload the list by pulling it down. For rows that the user edits: a reload would lose the
   * changes.
   */
  readonly noPull?: boolean;
  /**
   * Whether the list never loads more than its first rows. For short lists, and for lists that another page shows in
   * full. The user can't pull the list, and there is no text below the last row.
   */
  readonly preview?: boolean;
  /**
   * Whether the next page loads when the user scrolls near the end. By default it loads when the user pulls the list
   * up.
   */
  readonly infiniteScroll?: boolean;
  /**
   * The kind of rows that `row` renders. The skeleton and the background of the list depend on it. By default `cards`.
   * `offers` are market rows with all details, and `folded` are market rows without details.
   */
  readonly kind?: 'cards' | 'rows' | 'offers' | 'folded';
}

const HEAD = Symbol('head');
/**
 * `scrollTo` shows a row this many pixels above the centre of the list. In the centre, the row could be covered by a
 * toast that explains an error in the row.
 */
const ABOVE_TOAST = 130;

/** Shows a `PagedList`. Loads it when the list becomes visible, and renders only the visible rows. */
export function List<Row, Query, Extra>(props: ListProps<Row, Query, Extra>) {
  const {
    of: list,
    row,
    batch,
    header,
    sticky,
    empty,
    noPull,
    preview,
    infiniteScroll = false,
    kind = 'cards',
  } = props;
  const [above, setAbove] = useState(0);
  useAutoLoad(list, true);
  const { rows, isRemote, isLoaded, scrollTarget } = list;
  const drawn = useRef<VirtualizerHandle>(null);
  const { keepMounted, keep } = useFocusedRow();
  const revealed = useRef<typeof scrollTarget>(undefined);
  const { hidden } = useContext(PageContext);
  useEffect(() => {
    if (hidden || !scrollTarget || scrollTarget === revealed.current) return;
    revealed.current = scrollTarget;
    const place = rows.findIndex((each) => list.key(each) === scrollTarget.key);
    if (place < 0) return;
    const index = place + (header && !sticky ? 1 : 0);
    drawn.current!.scrollToIndex(index, { align: 'center', offset: ABOVE_TOAST });
  }, [scrollTarget, hidden]);
  const canPull = isRemote && !preview;
  const offline = isRemote && !isOnline.value;
  const skeleton = { of: kind, selectable: !!batch } as const;
  return (
    <>
      {offline && (
        <div class={css.offline}>
          <Offline />
        </div>
      )}
      <PullToRefresh
        hidden={offline}
        isPreviousData={list.isPreviousData && rows.length > 0}
        white={kind !== 'cards'}
        resetKeys={[list.loadedQuery, list.transformRows]}
        onRefresh={canPull && !noPull ? refreshHandler(list) : undefined}
        onLoadMore={canPull ? () => list.loadMore() : undefined}
      >
        {(enough) => (
          <>
            {sticky && <Above header={header} sticky={sticky} onHeight={setAbove} />}
            {/* The virtualizer stays mounted even without rows. So it knows the row height, and renders new rows at once. */}
            <Virtualizer
              as={RowContainer}
              ref={drawn}
              data={header && !sticky && isLoaded ? [HEAD, ...rows] : rows}
              startMargin={above}
              keepMounted={keepMounted}
            >
              {(item, index) =>
                item === HEAD ? (
                  <Fragment key="">{header}</Fragment>
                ) : (
                  <Row
                    key={`.${list.key(item as Row)}`}
                    in={list}
                    of={item as Row}
                    view={row}
                    onFocusIn={keep(index)}
                  />
                )
              }
            </Virtualizer>
            {rows.length === 0 && <NoRows of={list} empty={empty} skeleton={skeleton} />}
            {canPull && isLoaded && (rows.length > 0 || list.hasMore) && (
              <End of={list} enough={enough} infiniteScroll={infiniteScroll} skeleton={skeleton} />
            )}
            {batch && !batch.hideCount && <SelectedCount of={list} row={row} />}
          </>
        )}
      </PullToRefresh>
      {batch && (
        <BatchBar of={list} batch={batch} disabled={offline || list.isPreviousData || rows.length === 0} />
      )}
    </>
  );
}

interface AboveProps {
  readonly header: ComponentChildren;
  readonly sticky: ComponentChildren;
  /** Called with the height of everything above the first row. The virtualizer needs it. */
  readonly onHeight: (px: number) => void;
}

function Above({ header, sticky, onHeight }: AboveProps) {
  const top = useRef<HTMLDivElement>(null);
  const end = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const size = new ResizeObserver(() => onHeight(end.current?.offsetTop ?? 0));
    size.observe(top.current!);
    return () => size.disconnect();
  }, []);
  return (
    <>
      <div ref={top} class={css.above} data-above>
        {header}
      </div>
      <div class={css.pinned} data-above>
        {sticky}
      </div>
      <i ref={end} />
    </>
  );
}

interface RowProps<Item> {
  readonly in: { isLocked(row: Item): boolean };
  readonly of: Item;
  readonly view: (row: Item) => ComponentChildren;
  readonly onFocusIn: (event: FocusEvent) => void;
}

/** Each row is a component. So if a signal changes, only the rows that read the signal render again. */
const Row = <Item,>({ in: list, of: item, view, onFocusIn }: RowProps<Item>) => (
  <div class={css.row} inert={list.isLocked(item)} onFocusIn={onFocusIn}>
    {view(item)}
  </div>
);

interface NoRowsProps<Row, Query, Extra> extends OfProps<Row, Query, Extra> {
  readonly empty: ComponentChildren;
  readonly skeleton: Parameters<typeof Skeleton>[0];
}

function NoRows<Row, Query, Extra>({ of: list, empty, skeleton }: NoRowsProps<Row, Query, Extra>) {
  if (list.loading === 'all' || list.isStale) return <Skeleton {...skeleton} />;
  if (list.failed === 'all')
    return <LoadFailed reason={list.failure?.message} onRetry={() => list.refresh()} />;
  return <>{empty ?? <NoData />}</>;
}

interface EndProps<Row, Query, Extra> extends OfProps<Row, Query, Extra> {
  readonly skeleton: Parameters<typeof Skeleton>[0];
  readonly enough: boolean;
  readonly infiniteScroll: boolean;
}

/**
 * The line below the last row. It shows a skeleton while the next page loads, and a text at other times. A tap on the
 * text also loads the next page, for users who can't pull the list.
 */
function End<Row, Query, Extra>({ of: list, enough, infiniteScroll, skeleton }: EndProps<Row, Query, Extra>) {
  const place = useContext(PageContext);
  const end = useRef<HTMLDivElement>(null);
  const { rows, loading, hasMore, failed } = list;
  const rests = place.hidden;
  useEffect(() => {
    if (!infiniteScroll || rests) return undefined;
    const near = new IntersectionObserver(
      (changes) => {
        if (changes.at(-1)!.isIntersecting && !list.failed) void list.loadMore();
      },
      { root: end.current!.parentElement, rootMargin: '0px 0px 70px' },
    );
    near.observe(end.current!);
    return () => near.disconnect();
  }, [infiniteScroll, rests, list, rows]);

  const text = () => {
    if (!hasMore) return t('暂无更多数据');
    if (enough) return t('松开开始加载数据');
    return failed === 'more' ? t('加载失败') : t('上拉加载');
  };
  return (
    <div ref={end} class={css.end}>
      {loading === 'more' ? (
        <Skeleton {...skeleton} count={5} immediate />
      ) : (
        <Button variant="bare" onTap={() => list.loadMore()}>
          {text()}
        </Button>
      )}
    </div>
  );
}

import { type ComponentChildren, Fragment } from 'preact';
import { useContext, useEffect, useLayoutEffect, useRef, useState } from 'preact/hooks';
import { Virtualizer, type VirtualizerHandle } from 'virtua';
import { t } from '#/base/texts';
import { Here } from '#/navigation/place';
import { online } from '#/platform/device';
import type { PagedList } from '#/state/paged_list';
import { Button } from '../basic/button';
import { Bones } from '../page/bones';
import { LoadFailed, NoData, Offline } from '../page/placeholder';
import { Pull } from '../page/pull';
import { pulled, useLoading } from '../page/use_loading';
import { type Batch, BatchBar } from './batch_bar';
import css from './list.module.css';

interface Of<Row, Query, Extra> {
  readonly of: PagedList<Row, Query, Extra>;
}

interface ListProps<Row, Query, Extra> extends Of<Row, Query, Extra> {
  readonly row: (row: Row) => ComponentChildren;
  /** What can be done with the chosen rows. */
  readonly batch?: Batch<Row>;
  /** Stands above the first row and scrolls with the rows, such as their sum. */
  readonly head?: ComponentChildren;
  /** Stays in sight above the rows when `head` has left, such as a `ListHead`. Both are there before the rows are. */
  readonly pinned?: ComponentChildren;
  /** In place of the usual words when there are no rows. */
  readonly empty?: ComponentChildren;
  /** What is in it is being edited: loading it anew would drop that, so it can't be pulled. */
  readonly still?: boolean;
  /** A glance at rows that have a page of their own: there is no more of them here, and nothing to pull. */
  readonly brief?: boolean;
  /** Loads the next page by itself when the end comes near, instead of when it is pulled. */
  readonly ahead?: boolean;
  /** Each row is a card: until the first ones are here, others stand for them. */
  readonly cards?: boolean;
  /** They are offers of a market, folded or not. */
  readonly offers?: 'folded' | 'offers';
}

const HEAD = Symbol('head');

/** Shows a list: loads it as soon as it is in sight, and draws no other rows than those in sight. */
export function List<Row, Query, Extra>(props: ListProps<Row, Query, Extra>) {
  const {
    of: list,
    row,
    batch,
    head,
    pinned,
    empty,
    still,
    brief,
    ahead = false,
    cards,
    offers = 'rows',
  } = props;
  const [above, setAbove] = useState(0);
  useLoading(list, true);
  const { rows, loads, known, wanted } = list;
  const drawn = useRef<VirtualizerHandle>(null);
  const revealed = useRef<typeof wanted>(undefined);
  const { hidden } = useContext(Here);
  useEffect(() => {
    if (hidden || !wanted || wanted === revealed.current) return;
    revealed.current = wanted;
    const place = rows.findIndex((each) => list.key(each) === wanted.key);
    if (place >= 0) drawn.current!.scrollToIndex(place + (head && !pinned ? 1 : 0), { align: 'center' });
  }, [wanted, hidden]);
  const canPull = loads && !brief;
  const offline = loads && !online.value;
  const bones = { of: cards ? 'cards' : offers, ticks: !!batch } as const;
  return (
    <>
      {offline && (
        <div class={css.offline}>
          <Offline />
        </div>
      )}
      <Pull
        hidden={offline}
        past={list.past && rows.length > 0}
        white={!cards}
        about={[list.answered, list.arrange]}
        onRefresh={canPull && !still ? pulled(list) : undefined}
        onMore={canPull ? () => list.more() : undefined}
      >
        {(enough) => (
          <>
            {pinned && <Above head={head} pinned={pinned} onHeight={setAbove} />}
            {/* It stays while there are no rows: it knows their size, and draws the next ones at once. */}
            <Virtualizer
              ref={drawn}
              data={head && !pinned && known ? [HEAD, ...rows] : rows}
              startMargin={above}
            >
              {(item) =>
                item === HEAD ? (
                  <Fragment key="">{head}</Fragment>
                ) : (
                  <Row key={`.${list.key(item as Row)}`} in={list} of={item as Row} view={row} />
                )
              }
            </Virtualizer>
            {rows.length === 0 && <NoRows of={list} empty={empty} bones={bones} />}
            {canPull && known && (rows.length > 0 || list.hasMore) && (
              <End of={list} enough={enough} ahead={ahead} bones={bones} />
            )}
            {batch && rows.length > 0 && <Room of={list} />}
          </>
        )}
      </Pull>
      {batch && (
        <BatchBar of={list} batch={batch} row={row} rests={offline || list.past || rows.length === 0} />
      )}
    </>
  );
}

interface AboveProps {
  readonly head: ComponentChildren;
  readonly pinned: ComponentChildren;
  /** The rows must know how far below the top they begin. */
  readonly onHeight: (px: number) => void;
}

function Above({ head, pinned, onHeight }: AboveProps) {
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
        {head}
      </div>
      <div class={css.pinned} data-above>
        {pinned}
      </div>
      <i ref={end} />
    </>
  );
}

interface RowProps<Item> {
  readonly in: { rests(row: Item): boolean };
  readonly of: Item;
  readonly view: (row: Item) => ComponentChildren;
}

/** A component of its own, so that whatever a row reads draws only this row again. */
const Row = <Item,>({ in: list, of: item, view }: RowProps<Item>) => (
  <div class={css.row} inert={list.rests(item)}>
    {view(item)}
  </div>
);

interface NoRowsProps<Row, Query, Extra> extends Of<Row, Query, Extra> {
  readonly empty: ComponentChildren;
  readonly bones: Parameters<typeof Bones>[0];
}

function NoRows<Row, Query, Extra>({ of: list, empty, bones }: NoRowsProps<Row, Query, Extra>) {
  if (list.loading === 'all' || list.stale) return <Bones {...bones} />;
  if (list.failed === 'all') return <LoadFailed why={list.failure?.message} onRetry={() => list.refresh()} />;
  return <>{empty ?? <NoData />}</>;
}

interface EndProps<Row, Query, Extra> extends Of<Row, Query, Extra> {
  readonly bones: Parameters<typeof Bones>[0];
  readonly enough: boolean;
  readonly ahead: boolean;
}

/** Stands below the last row, as the next ones while they load. Where nothing can be pulled, a tap loads them. */
function End<Row, Query, Extra>({ of: list, enough, ahead, bones }: EndProps<Row, Query, Extra>) {
  const place = useContext(Here);
  const end = useRef<HTMLDivElement>(null);
  const { rows, loading, hasMore, failed } = list;
  const rests = place.hidden;
  useEffect(() => {
    if (!ahead || rests) return undefined;
    const near = new IntersectionObserver(
      (changes) => {
        if (changes.at(-1)!.isIntersecting && !list.failed) void list.more();
      },
      { root: end.current!.parentElement, rootMargin: '0px 0px 70px' },
    );
    near.observe(end.current!);
    return () => near.disconnect();
  }, [ahead, rests, list, rows]);

  const text = () => {
    if (!hasMore) return t('暂无更多数据');
    if (enough) return t('松开开始加载数据');
    return failed === 'more' ? t('加载失败') : t('上拉加载');
  };
  return (
    <div ref={end} class={css.end}>
      {loading === 'more' ? (
        <Bones {...bones} count={5} now />
      ) : (
        <Button look="bare" onTap={() => list.more()}>
          {text()}
        </Button>
      )}
    </div>
  );
}

const Room = <Row, Query, Extra>({ of: { ticks } }: Of<Row, Query, Extra>) =>
  ticks.chosen.length > 0 ? <div class={css.room} /> : null;

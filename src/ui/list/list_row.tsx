import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { t } from '#/base/texts';
import type { PagedList } from '#/state/paged_list';
import { Button } from '../basic/button';
import { Check } from '../basic/check';
import { Opens } from '../basic/opens';
import { Picture } from '../basic/picture';
import { Spinner } from '../basic/spinner';
import { iconSortLine, iconSortLineDown, iconSortLineUp } from '../pictures';
import css from './list_row.module.css';

interface ListRowProps<Row> {
  /** With it, the row can be ticked. */
  readonly of?: Pick<PagedList<Row, unknown>, 'ticks'>;
  readonly row: Row;
  /** What is ticked, for screen readers. */
  readonly name: string;
  readonly onTap?: () => unknown;
  readonly children: ComponentChildren;
}

/** A line of a list whose things are all of one kind. The ticks form a column; a chosen row is seen from afar. */
export function ListRow<Row>({ of: list, row, name, onTap, children }: ListRowProps<Row>) {
  const chosen = list?.ticks.has(row) ?? false;
  return (
    <div class={css.row} data-chosen={chosen}>
      {list && (
        <div class={css.tick}>
          <Check
            on={chosen}
            refused={!list.ticks.selectable(row)}
            onTap={() => list.ticks.toggle(row)}
            label={name}
          />
        </div>
      )}
      <Opens class={css.content!} onTap={onTap}>
        {children}
      </Opens>
    </div>
  );
}

/** Below the first line of a row. */
export const RowDetails = ({ children }: { readonly children: ComponentChildren }) => (
  <div class={css.details}>{children}</div>
);

interface ListHeadProps {
  /** In place of what the rows are. */
  readonly title?: string;
  readonly of: Pick<PagedList<unknown, unknown>, 'rows' | 'total' | 'loads' | 'known' | 'unit'>;
  /** Counts only the rows that are here, or only all that there are. */
  readonly counts?: 'here' | 'all';
  /** At the right end, such as a `Sort`. */
  readonly children?: ComponentChildren;
}

/** Says above a list how much of it is here, and of how much, as soon as that is known. */
export const ListHead = ({ of: list, title = t(list.unit), counts, children }: ListHeadProps) => (
  <div class={css.head} data-none={list.rows.length === 0}>
    <span>
      {title}
      {list.known && (
        <>
          （<b>{counts === 'all' ? list.total : list.rows.length}</b>
          {counts !== 'here' && list.loads && list.total > 0 && (
            <>
              /<b>{list.total}</b>
            </>
          )}
          ）
        </>
      )}
    </span>
    {children}
  </div>
);

interface SortProps {
  readonly text: string;
  /** Undefined while the list is in its own order. */
  readonly ascending: boolean | undefined;
  readonly onTap: () => unknown;
}

/** Turns until the rows have come in their new order. */
export function Sort({ text, ascending, onTap }: SortProps) {
  const [sorting, setSorting] = useState(false);
  const sort = async () => {
    setSorting(true);
    try {
      await onTap();
    } finally {
      setSorting(false);
    }
  };
  return (
    <Button look="bare" onTap={sort}>
      <span class={css.sort}>
        {text}
        {sorting ? (
          <Spinner size={12} />
        ) : (
          <Picture
            of={ascending === undefined ? iconSortLine : ascending ? iconSortLineUp : iconSortLineDown}
            size={14}
          />
        )}
      </span>
    </Button>
  );
}

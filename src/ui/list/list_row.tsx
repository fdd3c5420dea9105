import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { t } from '#/base/i18n';
import type { PagedList } from '#/state/paged_list';
import { Button } from '../basic/button';
import { Checkbox } from '../basic/checkbox';
import { Icon } from '../basic/icon';
import { Pressable } from '../basic/pressable';
import { Spinner } from '../basic/spinner';
import { iconSortLine, iconSortLineDown, iconSortLineUp } from '../pictures';
import css from './list_row.module.css';

interface ListRowProps<Row> {
  /** With it, the row can be selected. */
  readonly of?: Pick<PagedList<Row, unknown>, 'selection'>;
  readonly row: Row;
  /** What is selected, for screen readers. */
  readonly name: string;
  readonly onTap?: () => unknown;
  readonly children: ComponentChildren;
}

/** A line of a list whose things are all of one kind. The checkboxes form a column; a selected row is seen from afar. */
export function ListRow<Row>({ of: list, row, name, onTap, children }: ListRowProps<Row>) {
  const chosen = list?.selection.has(row) ?? false;
  return (
    <div class={css.row} data-chosen={chosen}>
      {list && (
        <div class={css.tick}>
          <Checkbox
            checked={chosen}
            unavailable={!list.selection.canSelect(row)}
            onTap={() => list.selection.toggle(row)}
            label={name}
          />
        </div>
      )}
      <Pressable class={css.content!} onTap={onTap}>
        {children}
      </Pressable>
    </div>
  );
}

/** Below the first line of a row. */
export const RowDetails = ({ children }: { readonly children: ComponentChildren }) => (
  <div class={css.details}>{children}</div>
);

interface ListHeaderProps {
  /** In place of what the rows are. */
  readonly title?: string;
  readonly of: Pick<PagedList<unknown, unknown>, 'rows' | 'total' | 'isRemote' | 'isLoaded' | 'itemName'>;
  /** Counts only the rows that are here, or only all that there are. */
  readonly counts?: 'here' | 'all';
  /** At the right end, such as a `Sort`. */
  readonly children?: ComponentChildren;
}

/** Says above a list how much of it is here, and of how much, as soon as that is known. */
export const ListHeader = ({ of: list, title = t(list.itemName), counts, children }: ListHeaderProps) => (
  <div class={css.head} data-none={list.rows.length === 0}>
    <span>
      {title}
      {list.isLoaded && (
        <>
          （<b>{counts === 'all' ? list.total : list.rows.length}</b>
          {counts !== 'here' && list.isRemote && list.total > 0 && (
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
    <Button variant="bare" onTap={sort}>
      <span class={css.sort}>
        {text}
        {sorting ? (
          <Spinner size={12} />
        ) : (
          <Icon
            of={ascending === undefined ? iconSortLine : ascending ? iconSortLineUp : iconSortLineDown}
            size={14}
          />
        )}
      </span>
    </Button>
  );
}

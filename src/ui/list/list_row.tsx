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
  /** The list that contains the row. With it, the row has a checkbox. */
  readonly of?: Pick<PagedList<Row, unknown>, 'selection'>;
  readonly row: Row;
  /** The name of the checkbox for screen readers. */
  readonly name: string;
  readonly onTap?: () => unknown;
  readonly children: ComponentChildren;
}

/** A row of a list. All checkboxes are in one column. A selected row has a coloured background. */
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

/** Details below the first line of a row. */
export const RowDetails = ({ children }: { readonly children: ComponentChildren }) => (
  <div class={css.details}>{children}</div>
);

interface ListHeaderProps {
  /** The name of the list's content, such as "域名". By default it is the list's `itemName`. */
  readonly title?: string;
  readonly of: Pick<PagedList<unknown, unknown>, 'rows' | 'total' | 'isRemote' | 'isLoaded' | 'itemName'>;
  /**
   * The numbers in the line. By default, these are the number of loaded rows and the total. `here` leaves out the
   * total. `all` replaces the number of loaded rows with the total.
   */
  readonly counts?: 'here' | 'all';
  /** Elements at the right end of the line, such as a `Sort` or filters. */
  readonly children?: ComponentChildren;
}

/** The line above a list. It shows how many rows are loaded, and how many there are in total once that is known. */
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
  /** Whether the list is sorted in ascending order. Undefined while the list has its default order. */
  readonly ascending: boolean | undefined;
  readonly onTap: () => unknown;
}

/** A button that sorts a list. It shows a spinner until the sorted rows have loaded. */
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

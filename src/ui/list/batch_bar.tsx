import type { ComponentChildren } from 'preact';
import { Virtualizer } from 'virtua';
import { t } from '#/base/i18n';
import type { PagedList } from '#/state/paged_list';
import { Button } from '../basic/button';
import { Checkbox } from '../basic/checkbox';
import { Icon } from '../basic/icon';
import { Column, Footer } from '../basic/layout';
import { toast } from '../basic/screen';
import { showSheet } from '../dialog/sheet';
import { iconArrowUp } from '../pictures';
import css from './batch_bar.module.css';
import { ActualPaidColors } from './bid_bar';
import { CompactContext } from './compact';
import { RowContainer } from './row_container';

export interface BatchAction<Row> {
  readonly text: string;
  /** Called with the selected rows when the user taps the button. */
  readonly onTap: (selected: readonly Row[]) => unknown;
  /**
   * The toast if no row is selected. There is a default. `false` means that the button also works without a selection.
   */
  readonly emptyText?: string | false;
  readonly disabled?: boolean;
  /**
   * Whether the server is still checking some of the rows, so that they can't be selected yet. The checkbox "全选" is
   * disabled until then.
   */
  readonly loading?: boolean;
  /** An element between "全选" and the button, such as the total price of the selected rows. */
  readonly middle?: ComponentChildren;
  /** Whether the list doesn't show the number of selected rows. */
  readonly hideCount?: boolean;
  /** Whether the button is orange: see `ActualPaidColors`. */
  readonly warm?: boolean;
}

interface SelectedCountProps<Row> {
  readonly of: Pick<PagedList<Row, unknown>, 'selection' | 'key' | 'itemName'>;
  readonly row: (row: Row) => ComponentChildren;
}

/**
 * A button with the number of selected rows, above the last visible row. A tap shows the selected rows. The button is a
 * part of the scrolling content, so that a swipe can also begin on it.
 */
export function SelectedCount<Row>({ of: { selection, key, itemName }, row }: SelectedCountProps<Row>) {
  const count = selection.selected.length;
  if (count === 0) return null;
  const unit = t(itemName);
  const showChosen = () =>
    showSheet(
      t('已选择的{unit}', { unit }),
      () => (
        <div class={css.rows}>
          <CompactContext.Provider value>
            <Virtualizer as={RowContainer} data={selection.selected}>
              {(item) => <div key={`.${key(item)}`}>{row(item)}</div>}
            </Virtualizer>
          </CompactContext.Provider>
        </div>
      ),
      { ground: true },
    );
  return (
    <div class={css.chosen}>
      <Button variant="bare" onTap={showChosen}>
        {t('已选择 {count} 个{unit}', { count, unit })}
        <Icon of={iconArrowUp} size={14} />
      </Button>
    </div>
  );
}

interface BatchBarProps<Row> {
  readonly of: Pick<PagedList<Row, unknown>, 'selection' | 'itemName'>;
  readonly batch: BatchAction<Row>;
  /** Whether there are no rows to select, or they are still loading. */
  readonly disabled: boolean;
}

/**
 * The bar below a list, with the action for the selected rows. When the user selects a row, only this component renders
 * again, and not the whole list.
 */
export function BatchBar<Row>({ of: { selection, itemName }, batch, disabled: rests }: BatchBarProps<Row>) {
  const unit = t(itemName);
  const {
    text,
    onTap,
    emptyText = t('请至少选择一个{unit}！', { unit }),
    disabled,
    loading,
    middle,
    warm,
  } = batch;
  const count = selection.selected.length;
  const tap = () =>
    emptyText && selection.selected.length === 0 ? toast(emptyText) : onTap(selection.selected);
  const tapAll = () => {
    selection.toggleAll();
    if (count === 0 && selection.selected.length === 0) toast(t('没有可以选择的{unit}', { unit }));
  };
  const button = (
    <Button onTap={tap} disabled={disabled}>
      {text}
    </Button>
  );
  return (
    <Footer>
      <div class={css.part} inert={rests}>
        <Checkbox checked={selection.isAllSelected} onTap={tapAll} loading={loading}>
          {t('全选')}
        </Checkbox>
      </div>
      <Column grow>{middle}</Column>
      <div class={css.part} inert={rests && emptyText !== false} data-off={disabled}>
        {warm ? <ActualPaidColors>{button}</ActualPaidColors> : button}
      </div>
    </Footer>
  );
}

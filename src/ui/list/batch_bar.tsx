import type { ComponentChildren } from 'preact';
import { Virtualizer } from 'virtua';
import { t } from '#/base/texts';
import type { PagedList } from '#/state/paged_list';
import { Button } from '../basic/button';
import { Check } from '../basic/check';
import { Bottom, Column } from '../basic/layout';
import { Picture } from '../basic/picture';
import { toast } from '../basic/screen';
import { showSheet } from '../dialog/sheet';
import { iconArrowUp } from '../pictures';
import css from './batch_bar.module.css';
import { Warm } from './bid_bar';
import { Short } from './short';

export interface Batch<Row> {
  readonly text: string;
  /** Gets what is chosen. */
  readonly onTap: (chosen: readonly Row[]) => unknown;
  /** Said when nothing is, in place of the usual words; false for a button that needs nothing. */
  readonly none?: string | false;
  readonly disabled?: boolean;
  /** Not all that can be chosen is known yet. */
  readonly loading?: boolean;
  /** Stands between "全选" and the button, such as the sum of what is chosen. */
  readonly middle?: ComponentChildren;
  /** That says itself how many are chosen. */
  readonly counted?: boolean;
  /** In the colour of bids at the amount that is really paid. */
  readonly warm?: boolean;
}

interface BatchBarProps<Row> {
  readonly of: Pick<PagedList<Row, unknown>, 'ticks' | 'key' | 'unit'>;
  readonly batch: Batch<Row>;
  readonly row: (row: Row) => ComponentChildren;
  /** There is nothing to choose from, or not yet. */
  readonly rests: boolean;
}

/** What can be done with the chosen rows. Apart from the list, so that a tick draws only the bar again. */
export function BatchBar<Row>({ of: list, batch, row, rests }: BatchBarProps<Row>) {
  const { ticks, key } = list;
  const unit = t(list.unit);
  const {
    text,
    onTap,
    none = t('请至少选择一个{unit}！', { unit }),
    disabled,
    loading,
    middle,
    counted,
    warm,
  } = batch;
  const count = ticks.chosen.length;
  const tap = () => (none && ticks.chosen.length === 0 ? toast(none) : onTap(ticks.chosen));
  const tapAll = () => {
    ticks.toggleAll();
    if (count > 0 || ticks.chosen.length > 0) return;
    toast(
      ticks.onlyAlone ? t('上次结果未知的{unit}，请逐个选择', { unit }) : t('没有可以选择的{unit}', { unit }),
    );
  };
  const showChosen = () =>
    showSheet(
      t('已选择的{unit}', { unit }),
      () => (
        <div class={css.rows}>
          <Short.Provider value>
            <Virtualizer data={ticks.chosen}>
              {(item) => <div key={`.${key(item)}`}>{row(item)}</div>}
            </Virtualizer>
          </Short.Provider>
        </div>
      ),
      { ground: true },
    );
  const button = (
    <Button onTap={tap} disabled={disabled}>
      {text}
    </Button>
  );
  return (
    <Bottom>
      {count > 0 && !counted && (
        <div class={css.chosen}>
          <Button look="bare" onTap={showChosen}>
            {t('已选择 {count} 个{unit}', { count, unit })}
            <Picture of={iconArrowUp} size={14} />
          </Button>
        </div>
      )}
      <div class={css.part} inert={rests}>
        <Check on={ticks.all} onTap={tapAll} loading={loading}>
          {t('全选')}
        </Check>
      </div>
      <Column grow>{middle}</Column>
      <div class={css.part} inert={rests && none !== false}>
        {warm ? <Warm>{button}</Warm> : button}
      </div>
    </Bottom>
  );
}

import { Interrupted } from '#/base/failure';
import { t } from '#/base/texts';
import type { PagedList } from '#/state/paged_list';
import { toast } from '../basic/screen';

/** For what stands outside of a list's bar: the chosen rows. Without any it says so, and ends the caller. */
export function needChosen<Row>({ ticks, unit }: Pick<PagedList<Row, unknown>, 'ticks' | 'unit'>) {
  if (ticks.chosen.length > 0) return ticks.chosen;
  toast(t('请至少选择一个{unit}！', { unit: t(unit) }));
  throw new Interrupted();
}

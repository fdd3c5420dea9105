import { Cancelled } from '#/base/failure';
import { t } from '#/base/i18n';
import type { PagedList } from '#/state/paged_list';
import { toast } from '../basic/screen';

/**
 * Returns the selected rows of a list, for buttons outside the list's `BatchBar`. If no row is selected, it shows a
 * toast and throws `Cancelled`.
 */
export function requireSelection<Row>({
  selection,
  itemName,
}: Pick<PagedList<Row, unknown>, 'selection' | 'itemName'>) {
  if (selection.selected.length > 0) return selection.selected;
  toast(t('请至少选择一个{unit}！', { unit: t(itemName) }));
  throw new Cancelled();
}

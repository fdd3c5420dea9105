import { Interrupted } from '#/base/failure';
import { t } from '#/base/texts';
import { toast } from '../basic/screen';

/** For what stands outside of a list's bar: ends the caller when nothing is chosen, and says so. */
export function needChosen<Row>(chosen: readonly Row[]): readonly Row[] {
  if (chosen.length > 0) return chosen;
  toast(t('请至少选择一个域名！'));
  throw new Interrupted();
}

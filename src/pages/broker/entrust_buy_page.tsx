import { t } from '#/base/i18n';
import { open, page, PageLogic, stack } from '#/navigation';
import { Page } from '#/ui';
import { EntrustFields, EntrustForm } from './entrust_form';
import { entrustmentList } from './routes';

class EntrustBuyLogic extends PageLogic<string> {
  readonly form = new EntrustForm(this, this.args, () => this.close());
}

export default page(EntrustBuyLogic, function EntrustBuyPage({ logic }) {
  return (
    <Page title={t('申请委托购买')} action={{ text: t('查看'), onTap: showOwn }}>
      <EntrustFields of={logic.form} />
    </Page>
  );
});

/**
 * Shows the list of the user's own purchases. Goes back to this list if it is still open, and otherwise opens it.
 *
 * There is another list with the same path: purchases in which other users want the user's domains. Its address ends
 * with "=1", so the search skips such addresses.
 */
function showOwn(): void {
  const { path } = entrustmentList;
  const place = stack.entries.findLastIndex(
    ({ path: own, address }) => own === path && !address.endsWith('=1'),
  );
  if (place < 0) void open(entrustmentList, 0);
  else stack.backTo(place);
}

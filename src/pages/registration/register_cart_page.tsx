import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { user } from '#/services/user';
import { action } from '#/state';
import { Column, List, Page, requireSelection, showConfirm } from '#/ui';
import { SelectedTotal } from '#/views/selected_total';
import { FoundNameRow } from './found_name_row';
import { registerCart } from './registration_cart';
import { batchRegister } from './routes';

export class RegisterCartLogic extends PageLogic {
  readonly cart = registerCart();

  override onOpen(): void {
    const { selection } = this.cart.domains;
    this.closeSignal.addEventListener('abort', () => selection.clear());
    this.onVisible(() => user.refreshSummary());
  }

  private get chosen(): readonly string[] {
    return this.cart.domains.selection.selected.map(({ ym }) => ym);
  }

  @action async register(): Promise<void> {
    await this.open(batchRegister, { domains: this.chosen, isCartEnter: true });
  }

  @action async removeSelected(): Promise<void> {
    requireSelection(this.cart.domains);
    if (await this.whileOpen(showConfirm)(t('是否确定删除选中的域名？')))
      await this.cart.remove(...this.chosen);
  }
}

/** The registration cart: free names that the user wants to register later. */
export default page(RegisterCartLogic, function RegisterCartPage({ logic }) {
  const { cart } = logic;
  return (
    <Page title={t('注册清单')} action={{ text: t('移除所选'), onTap: () => logic.removeSelected() }}>
      <List
        of={cart.domains}
        header={<Column padding={[5, 0]}>{null}</Column>}
        row={(domain) => <FoundNameRow of={cart.domains} row={domain} domain={domain.ym} status={domain} />}
        batch={{
          text: t('批量注册'),
          onTap: () => logic.register(),
          middle: <SelectedTotal of={cart.selectedPrice} />,
        }}
      />
    </Page>
  );
});

import { t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { user } from '#/services/user';
import { action } from '#/state';
import { Column, ask, List, needChosen, Page } from '#/ui';
import { SelectedTotal } from '#/views/selected_total';
import { FoundNameRow } from './found_name_row';
import { registerCart } from './registration_cart';
import { batchRegister } from './routes';

export class RegisterCartLogic extends PageLogic {
  readonly cart = registerCart();

  override opened(): void {
    const { ticks } = this.cart.domains;
    this.closed.addEventListener('abort', () => ticks.clear());
    this.whenSeen(() => user.refreshSummary());
  }

  private get chosen(): readonly string[] {
    return this.cart.domains.ticks.chosen.map(({ ym }) => ym);
  }

  @action async register(): Promise<void> {
    await this.own(open)(batchRegister, { domains: this.chosen, isCartEnter: true });
  }

  @action async removeChosen(): Promise<void> {
    needChosen(this.cart.domains);
    if (await this.own(ask)(t('是否确定删除选中的域名？'))) await this.cart.remove(...this.chosen);
  }
}

/** The free names that the user has put aside. */
export default page(RegisterCartLogic, function RegisterCartPage({ logic }) {
  const { cart } = logic;
  return (
    <Page title={t('注册清单')} action={{ text: t('移除所选'), onTap: () => logic.removeChosen() }}>
      <List
        cards
        of={cart.domains}
        head={<Column pad={[5, 0]}>{null}</Column>}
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

import { findDomains } from '#/api/registration';
import { t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { user } from '#/services/user';
import { action, Loaded } from '#/state';
import { CartButton, LoadedView, Page, toast } from '#/ui';
import { FoundNames } from './found_names';
import { FoundTabs } from './found_tabs';
import { registerCart } from './registration_cart';
import { batchRegister, registerCart as registerCartPage } from './routes';

export class FindFreeNamesLogic extends PageLogic<string> {
  readonly found = new Loaded({
    load: async (manner) => {
      const { data } = await findDomains.with(manner)(this.args);
      const names = new FoundNames(
        [...(data?.cx ?? []), ...(data?.gxq ?? []), ...(data?.tj ?? [])],
        this.closed,
      );
      void names.ask();
      return names;
    },
    until: this.closed,
  });

  override opened(): void {
    this.whenSeen(() => user.refreshSummary());
  }

  @action async openCart(): Promise<void> {
    if (registerCart().domains.all.length === 0) return toast(t('您还没有域名添加到注册清单当中！'));
    await this.own(open)(registerCartPage);
  }

  @action async register(domains: readonly string[]): Promise<void> {
    await this.own(open)(batchRegister, { domains, isCartEnter: false });
  }
}

/** Which names that fit a text are free, and for how much. */
export default page(FindFreeNamesLogic, function FindFreeNamesPage({ logic }) {
  return (
    <Page
      title={t('查询结果')}
      end={
        <CartButton
          text={t('注册清单')}
          count={registerCart().domains.all.length}
          onTap={() => logic.openCart()}
        />
      }
    >
      <LoadedView of={logic.found} still>
        {(found) => <FoundTabs of={found} onRegister={(domains) => logic.register(domains)} />}
      </LoadedView>
    </Page>
  );
});

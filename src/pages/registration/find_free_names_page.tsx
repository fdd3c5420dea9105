import { findDomains } from '#/api/registration';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { user } from '#/services/user';
import { action, Resource } from '#/state';
import { CartButton, Page, ResourceView, toast } from '#/ui';
import { FoundNames } from './found_names';
import { FoundTabs } from './found_tabs';
import { registerCart } from './registration_cart';
import { batchRegister, registerCart as registerCartPage } from './routes';

export class FindFreeNamesLogic extends PageLogic<string> {
  readonly found = new Resource({
    load: async (options) => {
      const { data } = await findDomains.with(options)(this.args);
      const names = new FoundNames(
        [...(data?.cx ?? []), ...(data?.gxq ?? []), ...(data?.tj ?? [])],
        this.closeSignal,
      );
      void names.ask();
      return names;
    },
  });

  override onOpen(): void {
    this.onVisible(() => user.refreshSummary());
  }

  @action async openCart(): Promise<void> {
    if (registerCart().domains.all.length === 0) return toast(t('您还没有域名添加到注册清单当中！'));
    await this.open(registerCartPage);
  }

  @action async register(domains: readonly string[]): Promise<void> {
    await this.open(batchRegister, { domains, isCartEnter: false });
  }
}

/** Finds names that match a text, and shows which of them are free and what they cost. */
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
      <ResourceView of={logic.found} noPull>
        {(found) => <FoundTabs of={found} onRegister={(domains) => logic.register(domains)} />}
      </ResourceView>
    </Page>
  );
});

/*
 * Loads the shop's settings into a draft, checks the edited copy and sends it after a
 * confirmation. The draft holds two versions: `value` is what was loaded, `current` is what the
 * user has edited. The logo and the closing of the shop bypass the form and take effect on their
 * own.
 */
import { getOwnShop, type OwnShop, setShopLogo, updateShop } from '#/api/shops/own_shop';
import { shopTerm } from '#/base/brand_texts';
import { t } from '#/base/i18n';
import { shopChanged } from '#/base/topics';
import { PageLogic } from '#/navigation';
import { action, Draft, type LoadOptions, reloadIfUnknown, Validator } from '#/state';
import { showAnswer, showConfirm, toast, withLoading } from '#/ui';
import { closeShop } from './close_shop';
import { shopLogoGallery } from './routes';

/** The settings of the user's shop. They can only be saved after they have loaded. */
export class ShopSettingLogic extends PageLogic {
  readonly shop = new Draft({
    load: (options) => this.load(options),
    reloadOn: [shopChanged],
  });
  /**
   * A rule returns the message to show, or `false` if the field is filled in.
   */
  readonly rules = new Validator({
    dpmc: () => !this.shop.current?.dpmc && `${t('请输入')}${shopTerm(t('展示'))}${t('名称！')}`,
    dplogo: () => !this.shop.current?.dplogo && t('请先上传店铺LOGO'),
  });

  private async load(options: LoadOptions): Promise<OwnShop> {
    const shop = await getOwnShop.with(options)();
    // If the reply lacks `dpycsz`, the last known setting is kept. If there is none either, it
    // becomes null, which makes `save` ask its stronger question.
    return { ...shop, dpycsz: shop.dpycsz ?? this.shop.value?.dpycsz ?? null };
  }

  @action async save(): Promise<void> {
    // Taken before the waiting below, so the version that was checked is also the one that is sent
    // and marked as saved.
    const wanted = this.shop.current;
    // Nothing has loaded yet, so the tap tries to load the shop again instead of saving.
    if (!wanted) return this.shop.refresh();
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    // The request shows all facts that it doesn't name.
    const question = this.shop.value!.dpycsz
      ? t('确定操作吗？')
      : t('未获取到“隐藏信息”的当前设置，保存后未选择隐藏的信息都将公开。确定操作吗？');
    if (!(await this.whileOpen(showConfirm)(question))) return;
    showAnswer(await this.whileOpen(updateShop)(wanted), t('修改成功！'));
    // Reached only if the update succeeds. After a failure the edits still count as unsaved.
    this.shop.markSaved(wanted);
  }

  /** The new logo is saved immediately, not together with the other settings. */
  @action async chooseLogo(): Promise<void> {
    const logo = await this.open(shopLogoGallery);
    // The gallery was closed without a choice.
    if (!logo) return;
    const dplogo = await withLoading(t('正在配置Logo...'), this.whileOpen(setShopLogo)(String(logo.id)));
    // Puts the logo from the server's answer into the draft, so the form shows it and a later
    // `save` sends the new logo and not the old one.
    if (dplogo) this.shop.change({ dplogo });
  }

  @action async closeShop(): Promise<void> {
    const reload = () => this.shop.refresh();
    // The shop is reloaded if the outcome is unknown, and also after a confirmed closing. A falsy
    // result leaves the form and its edits untouched.
    if (await reloadIfUnknown(closeShop(this), reload)) await reload();
  }
}

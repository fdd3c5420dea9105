/*
 * Shows one of the app's own texts, chosen by the key in the page's argument. `TEXTS` maps a key
 * to a title and a function that returns the paragraphs, which the page joins with blank lines and
 * draws as HTML. To add a text, add an entry there.
 */
import { t } from '#/base/i18n';
import { byBrand } from '#/base/settings';
import { page, PageLogic } from '#/navigation';
import { Card, inTone, Page, SafeHtml } from '#/ui';

/** The rules for upgrading to a gold account. */
const goldAccountRules = (): readonly string[] => [
  t('1. 申请本站金牌账户，必须支付相应的升级费，此升级费申请后直接扣除，并非预存。'),
  t('2. 升级金牌账户后，如违反了本站规定，本站有权关闭您的金牌账户权限，并且升级费不退。'),
  t('3. 升级后，金牌账户平台请勿从事以及放置违反国家法律法规的任何文字图片信息，否则后果自负。'),
  t(
    '4. 本站有权对任何金牌账户平台内容进行删改，并且金牌账户权限以及提成以后也会随着本站发展变化而变化[并非永久固定]。',
  ),
  t('5. 本站不承担由金牌账户平台所引起的一切经济及法律责任。'),
  t(
    '6. 竞价注意：如果本站金牌账户，不以得标域名为目的，在明知内部价格的情况下，故意在外部抬价而又不得标域名，一经发现，将取消您的金牌账户资格[并且升级费用不退]，同时通过法律手段追究责任与索赔损失！',
  ),
  t('7. 得标域名后，不得经常拖欠域名尾款，否则我们将有权利停止您的金牌账户权限。'),
  t(
    '8. 升级金牌账户后，不能做损害本站的事情，也不能损害本站用户的任何事情，一旦发现关闭您的金牌账户权限，并且升级费用不退！',
  ),
  byBrand({
    korvan: t(
      '9. 升级金牌账户后，如果您的推广用户需要升级金牌账户，那么本站会为该账户生成一个邀请地址，对方开通后，您将自动得到800元提成，且该下属也不再属于您推广用户。',
    ),
    sorvi: t(
      '9. 升级金牌账户后，如果您的推广用户需要升级金牌账户，那么本站会为该账户生成一个邀请地址，对方开通后，您将自动获得对应的折扣奖励，且该下属也不再属于您推广用户。',
    ),
  }) + inTone('error', ` ${t('我们承诺：永不向金牌账户推广用户主动推销金牌账户升级。')}`),
  t('10. 如不同意本规则，请勿升级，一旦升级表示您已同意！'),
];

/**
 * `text` is a function, so the paragraphs are translated and fitted to the brand when the page is
 * drawn, not when the module loads.
 */
const TEXTS: Readonly<Record<string, { readonly title: string; readonly text: () => readonly string[] }>> = {
  jpzhsjgz: { title: '金牌账户升级规则', text: goldAccountRules },
};
const NONE = { title: '文本详情', text: () => [t('暂无内容')] };

class SettingTextLogic extends PageLogic<string> {
  /**
   * A plain lookup would also find inherited members, for example for the key "constructor". With
   * `Object.hasOwn` such a key leads to `NONE`, like any unknown one.
   */
  readonly content = Object.hasOwn(TEXTS, this.args) ? TEXTS[this.args]! : NONE;
}

/** Shows a text that is part of the app. */
export default page(SettingTextLogic, function SettingTextPage({ logic: { content } }) {
  return (
    <Page title={t(content.title)} white>
      <Card>
        <SafeHtml text={content.text().join('<br><br>')} size={13} tone="title" />
      </Card>
    </Page>
  );
});

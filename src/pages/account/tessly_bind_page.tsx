/*
 * Shows whether an external account is bound to receive rewards, and lets the user bind one or
 * replace it. The state comes from one resource, which is loaded again after each attempt to bind.
 * The explanation below the card doesn't depend on that resource, so it can be read even while the
 * state is still loading.
 */
import { bindTessly, getTesslyBinding } from '#/api/account/bindings';
import { t } from '#/base/i18n';
import { brandName, settings } from '#/base/settings';
import { openWebPage, page, PageLogic } from '#/navigation';
import { action, Resource } from '#/state';
import { askText, Button, Card, Column, Icon, Link, Page, ResourcePart, Row, Skeleton, Text } from '#/ui';
import { setIconTesslyBind, setIconTesslyNor } from '#/ui/pictures';

export class TesslyBindLogic extends PageLogic {
  readonly bound = new Resource({ load: getTesslyBinding });

  /**
   * Serves both a first binding and a replacement, since the request is the same. Only the text of
   * the button differs.
   */
  @action async bind(): Promise<void> {
    const account = await this.whileOpen(askText)({
      kind: 'email',
      shape: 'dialog',
      title: t('要绑定的Tessly账户'),
      placeholder: t('请输入要绑定的Tessly账户'),
      // Rejects input of blanks only, which would become an empty account name once it is trimmed
      // below.
      validate: (text) => (text.trim() ? undefined : t('请输入要绑定的Tessly账户！')),
    });
    // The user has closed the dialog, so the present binding stays untouched.
    if (account === undefined) return;
    // The state is loaded again after a failure too, because a request without a reply may still
    // have changed the binding. An error from the request still reaches the caller once the
    // refresh has succeeded.
    await this.whileOpen(bindTessly)(account.trim()).finally(() => this.bound.refresh());
  }
}

/** Binds the Tessly account that receives the user's rewards from promotions. */
export default page(TesslyBindLogic, function TesslyBindPage({ logic }) {
  // `data` decides between the two looks of the card. The bound id `tsuid` is shown only if there
  // is a binding.
  return (
    <Page title={t('Tessly账户绑定')}>
      <ResourcePart of={logic.bound} height={106} skeleton={<Skeleton of="fields" fields={[2]} />}>
        {({ data: isBound, tsuid }) => (
          <Card>
            <Row gap={12} padding={[14, 0]}>
              <Icon of={isBound ? setIconTesslyBind : setIconTesslyNor} size={40} />
              <Column grow gap={4}>
                <Text tone="title" size={15}>
                  {t('Tessly绑定账号')}
                </Text>
                <Text size={12} tone="subtitle">
                  {isBound ? `${t('已绑定')}：${tsuid}` : t('未绑定')}
                </Text>
              </Column>
              <Button variant="plain" size="small" onTap={() => logic.bind()}>
                {isBound ? t('更换') : t('绑定')}
              </Button>
            </Row>
          </Card>
        )}
      </ResourcePart>
      <Card>
        <Column gap={12}>
          <Text size={13} tone="subtitle">
            {t(
              '说明：\n绑定Tessly账户以后，在{brand}APP相关活动中涉及Tessly相关奖励的，将会直接发放到您的Tessly账户中，快速方便。',
              { brand: brandName() },
            )}
          </Text>
          <Text size={13} tone="subtitle">
            {t('介绍：\nTessly，域名释放拍卖平台，提供域名托管、释放、拍卖和结算服务。')}
            <Link onTap={() => openWebPage(settings.TESSLY_URL)}>{t('没有ID？了解并注册')}</Link>
          </Text>
        </Column>
      </Card>
    </Page>
  );
});

import { bindTessly, getTesslyBinding } from '#/api/account/bindings';
import { brandName, settings } from '#/base/settings';
import { t } from '#/base/texts';
import { page, PageLogic, toWeb } from '#/navigation';
import { action, Loaded } from '#/state';
import { askText, Button, Card, Column, Link, LoadedView, Page, Picture, Row, Text } from '#/ui';
import { setIconTesslyBind, setIconTesslyNor } from '#/ui/pictures';

export class TesslyBindLogic extends PageLogic {
  readonly bound = new Loaded({ load: getTesslyBinding, until: this.closed });

  @action async bind(): Promise<void> {
    const account = await this.own(askText)({
      kind: 'dialog',
      title: t('要绑定的Tessly账户'),
      hint: t('请输入要绑定的Tessly账户'),
      check: (text) => (text.trim() ? undefined : t('请输入要绑定的Tessly账户！')),
    });
    if (account === undefined) return;
    await this.own(bindTessly)(account.trim()).finally(() => this.bound.refresh());
  }
}

/** Names the Tessly account that gets what the user wins there. */
export default page(TesslyBindLogic, function TesslyBindPage({ logic }) {
  return (
    <Page title={t('Tessly账户绑定')}>
      <LoadedView of={logic.bound} still fields={[2, 3]}>
        {({ data: isBound, tsuid }) => (
          <Card>
            <Row gap={12} pad={[14, 0]}>
              <Picture of={isBound ? setIconTesslyBind : setIconTesslyNor} size={40} />
              <Column grow gap={4}>
                <Text tone="title" size={15}>
                  {t('Tessly绑定账号')}
                </Text>
                <Text size={12} tone="subtitle">
                  {isBound ? `${t('已绑定')}：${tsuid}` : t('未绑定')}
                </Text>
              </Column>
              <Button look="plain" size="small" onTap={() => logic.bind()}>
                {isBound ? t('更换') : t('绑定')}
              </Button>
            </Row>
          </Card>
        )}
      </LoadedView>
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
            <Link onTap={() => toWeb(settings.TESSLY_URL)}>{t('没有ID？了解并注册')}</Link>
          </Text>
        </Column>
      </Card>
    </Page>
  );
});

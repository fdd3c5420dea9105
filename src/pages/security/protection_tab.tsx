import { getProtection, openProtection, protectionState } from '#/api/security/protection';
import { t } from '#/base/texts';
import { protectionChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { action, Loaded, type LoadManner, orReload } from '#/state';
import { ask, Bottom, Button, Card, FormRow, Link, LoadedView, say, Switch, Text, Tip } from '#/ui';
import { Explanation } from '#/views/explanation';
import { protectionEdit, protectionRemove } from './routes';

export class ProtectionLogic extends PageLogic {
  readonly status = new Loaded({
    load: async (manner: LoadManner) => protectionState(await getProtection.with(manner)()),
    reloadOn: [protectionChanged],
    freshFor: 0,
    until: this.closed,
  });

  @action async toggleStatus(): Promise<void> {
    const { value } = this.status;
    if (value === 'unlock') await this.openOperateProtect();
    else if (value === 'unSet') await this.edit();
    else if (await this.own(open)(protectionRemove)) this.status.value = 'unlock';
  }

  private async openOperateProtect(): Promise<void> {
    if (!(await this.own(ask)(t('确认开启操作保护吗？')))) return;
    say(await orReload(this.own(openProtection)(), () => this.status.refresh()), t('操作保护已开启'));
    this.status.value = 'lock';
  }

  async edit(): Promise<void> {
    await this.own(open)(protectionEdit, { fs: this.status.value === 'unlock' ? '1' : '2' });
  }
}

/** In the security centre: whether the account is protected against changes. */
export default page(ProtectionLogic, function ProtectionTab({ logic }) {
  const { status } = logic;
  return (
    <>
      <LoadedView of={status}>
        {(now) => (
          <>
            {now === 'unlock' && (
              <Tip stays>{t('您当前关闭了账户安全保护，我们将无法保护您的账户安全！')}</Tip>
            )}
            {now === 'lock' && (
              <Tip stays kind="success">
                {t('您的账户正在安全保护中')}
              </Tip>
            )}
            <Card>
              <FormRow name={t('保护状态')}>
                {now === 'unSet' && (
                  <Text>
                    <Link onTap={() => logic.edit()}>{t('去设置')}</Link>
                  </Text>
                )}
                <Switch on={now === 'lock'} onTap={() => logic.toggleStatus()} label={t('保护状态')} />
              </FormRow>
            </Card>
            <Explanation of="jcbaohu" titled />
          </>
        )}
      </LoadedView>
      {status.value === 'unlock' && (
        <Bottom>
          <Button wide onTap={() => logic.edit()}>
            {t('修改操作保护')}
          </Button>
        </Bottom>
      )}
    </>
  );
});

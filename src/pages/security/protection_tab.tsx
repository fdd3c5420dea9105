import { getProtection, openProtection, protectionState } from '#/api/security/protection';
import { t } from '#/base/i18n';
import { protectionChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { action, type LoadOptions, reloadIfUnknown, Resource } from '#/state';
import {
  Button,
  Card,
  Footer,
  FormRow,
  Link,
  ResourceView,
  showAnswer,
  showConfirm,
  Switch,
  Text,
  Tip,
} from '#/ui';
import { Explanation } from '#/views/explanation';
import { protectionEdit, protectionRemove } from './routes';

export class ProtectionLogic extends PageLogic {
  readonly status = new Resource({
    load: async (options: LoadOptions) => protectionState(await getProtection.with(options)()),
    reloadOn: [protectionChanged],
    reloadOnShow: true,
  });

  @action async toggleStatus(): Promise<void> {
    const { value } = this.status;
    if (value === 'unlock') await this.openOperateProtect();
    else if (value === 'unSet') await this.edit();
    else if (await this.open(protectionRemove)) this.status.value = 'unlock';
  }

  private async openOperateProtect(): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('确认开启操作保护吗？')))) return;
    showAnswer(
      await reloadIfUnknown(this.whileOpen(openProtection)(), () => this.status.refresh()),
      t('操作保护已开启'),
    );
    this.status.value = 'lock';
  }

  async edit(): Promise<void> {
    await this.open(protectionEdit, { fs: this.status.value === 'unlock' ? '1' : '2' });
  }
}

/**
 * The tab of the security centre for the operation protection. It shows whether the protection is on, and changes it.
 */
export default page(ProtectionLogic, function ProtectionTab({ logic }) {
  const { status } = logic;
  return (
    <>
      <ResourceView of={status}>
        {(now) => (
          <>
            {now === 'unlock' && (
              <Tip persistent>{t('您当前关闭了账户安全保护，我们将无法保护您的账户安全！')}</Tip>
            )}
            {now === 'lock' && (
              <Tip persistent kind="success">
                {t('您的账户正在安全保护中')}
              </Tip>
            )}
            <Card>
              <FormRow label={t('保护状态')}>
                {now === 'unSet' && (
                  <Text>
                    <Link onTap={() => logic.edit()}>{t('去设置')}</Link>
                  </Text>
                )}
                <Switch checked={now === 'lock'} onTap={() => logic.toggleStatus()} label={t('保护状态')} />
              </FormRow>
            </Card>
            <Explanation of="jcbaohu" titled />
          </>
        )}
      </ResourceView>
      {status.value === 'unlock' && (
        <Footer>
          <Button wide onTap={() => logic.edit()}>
            {t('修改操作保护')}
          </Button>
        </Footer>
      )}
    </>
  );
});

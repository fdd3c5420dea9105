/*
 * Shows the switch for lifting the protection by fingerprint, with its state and its tap handled
 * by the logic.
 */
import { t } from '#/base/i18n';
import { page } from '#/navigation';
import { Card, FormRow, Page, Switch, useAutoLoad } from '#/ui';
import { ProtectionQuickRemoveLogic } from './protection_quick_remove_logic';

export default page(ProtectionQuickRemoveLogic, function ProtectionQuickRemovePage({ logic }) {
  // Until `removal` has a value, the switch shows off and a tap only asks for the load.
  useAutoLoad(logic.removal);
  const name = t('操作保护快捷解除');
  return (
    <Page title={name}>
      <Card>
        <FormRow
          label={name}
          below={t(
            '说明：为了最大程度保障您的账户安全，快捷解除有如下注意点\n1、快捷解除只有您手动在当前设备解除一次操作保护后才可开启\n2、当您的账户在新的设备上登录后，您当前的快捷解除会无效，您需要手动解除一次操作保护后才可使用',
          )}
        >
          <Switch checked={logic.isOn} onTap={() => logic.toggle()} label={name} />
        </FormRow>
      </Card>
    </Page>
  );
});

import { t } from '#/base/i18n';
import { page } from '#/navigation';
import { Card, FormRow, Switch, useAutoLoad } from '#/ui';
import { ProtectionQuickRemoveLogic } from './protection_quick_remove_logic';

/** The tab of the security centre in which the user allows a fingerprint or a face to lift the operation protection. */
export default page(ProtectionQuickRemoveLogic, function QuickVerifyTab({ logic }) {
  useAutoLoad(logic.removal);
  return (
    <Card title={t('快捷解除操作保护')}>
      <FormRow
        label={t('生物识别')}
        below={t('温馨提示：提供基于设备面容ID、指纹的便利验证方式，用于进行操作保护和登录验证等关键操作！')}
      >
        <Switch checked={logic.isOn} onTap={() => logic.toggle()} label={t('生物识别')} />
      </FormRow>
    </Card>
  );
});

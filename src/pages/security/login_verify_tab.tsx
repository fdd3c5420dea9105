/*
 * Shows the sign-in settings as cards with switches and holds no state of its own. `ResourceView`
 * passes the loaded value of `logic.checks` to the function inside it, which draws the rows from
 * its flags. A tap calls the logic, and the switch moves once the logic has put a changed value
 * into `checks`. The rows must stay inside `ResourceView`, because the logic's switch methods read
 * the loaded value without a check for undefined.
 */
import { t } from '#/base/i18n';
import { page } from '#/navigation';
import { Button, Card, FormRow, ResourceView, Switch, Text, Tip } from '#/ui';
import { LoginVerifyLogic } from './login_verify_logic';

/**
 * The link and the switch in the MFA row do different things. The link runs `bindMfa`, for a first
 * binding as well as for a change, and `isMfaBound` merely selects its text.
 */
export default page(LoginVerifyLogic, function LoginVerifyTab({ logic }) {
  return (
    <>
      <Tip>{t('登录账号时需要输入对应的验证信息，建议您开启选更多的登录验证方式用于保障账户安全。')}</Tip>
      <ResourceView of={logic.checks} noPull>
        {({ phone, isSmsOn, isMfaBound, isMfaOn, isVerifyOn, isBiometryOn }) => (
          <>
            <Card>
              <FormRow label={t('短信登录')}>
                <Text tone={phone ? 'title' : 'link'}>{phone || t('未绑定')}</Text>
                <Switch checked={isSmsOn} onTap={() => logic.switchSms()} label={t('短信登录')} />
              </FormRow>
            </Card>
            <Card>
              <FormRow label={t('MFA验证')}>
                <Button variant="link" onTap={() => logic.bindMfa()}>
                  {isMfaBound ? t('修改') : t('未绑定')}
                </Button>
                <Switch checked={isMfaOn} onTap={() => logic.switchMfa()} label={t('MFA验证')} />
              </FormRow>
            </Card>
            <Card>
              <FormRow
                label={t('登录验证')}
                below={t('开启后，使用账号密码或第三方登录登录时需额外验证(如认证手机、MFA)')}
              >
                <Switch checked={isVerifyOn} onTap={() => logic.switchVerify()} label={t('登录验证')} />
              </FormRow>
            </Card>
            <Card>
              <FormRow
                label={t('生物认证登录')}
                below={t(
                  '为了方便您使用APP，我们提供设备指纹/面容ID的快捷认证方式，您可通过本功能进行开通。',
                )}
              >
                <Switch
                  checked={isBiometryOn}
                  onTap={() => logic.switchBiometry()}
                  label={t('生物认证登录')}
                />
              </FormRow>
            </Card>
          </>
        )}
      </ResourceView>
    </>
  );
});

import { t } from '#/base/i18n';
import { currentBrand } from '#/base/settings';
import { open, page } from '#/navigation';
import { Button, Column, Icon, Page, Row, showActionSheet, Text } from '#/ui';
import { icFingerprintIdentify, iconDropDown, logoKorvanCorner, logoSorviCorner } from '#/ui/pictures';
import { signUp, smsSignIn } from './routes';
import { SignInBiometryLogic } from './sign_in_biometry_logic';

export default page(SignInBiometryLogic, function SignInBiometryPage({ logic }) {
  const { biometryUsers: users, activeUser } = logic;
  const id = `ID: ${activeUser?.user_id || logic.args.userId}`;
  const choose = async () => {
    const chosen = await showActionSheet(users.map((value) => ({ value, label: value.user_id })));
    if (chosen) logic.activeUser = chosen;
  };
  return (
    <Page title="" white>
      <Column grow align="center" gap={72} padding={[48, 24]}>
        <Column align="center" gap={12}>
          <Icon of={currentBrand() === 'korvan' ? logoKorvanCorner : logoSorviCorner} size={56} />
          {users.length > 1 ? (
            <Button variant="bare" onTap={choose}>
              <Row gap={6}>
                <Text size={22} bold>
                  {id}
                </Text>
                <Icon of={iconDropDown} size={12} color="var(--content)" />
              </Row>
            </Button>
          ) : (
            <Text size={22} bold>
              {id}
            </Text>
          )}
        </Column>
        <Button variant="bare" onTap={() => logic.submit()}>
          <Column align="center" gap={24}>
            <Icon of={icFingerprintIdentify} size={60} />
            <Text>{t('点击进行登录验证')}</Text>
          </Column>
        </Button>
      </Column>
      <Column align="center" padding={[22, 0]}>
        <Button variant="link" onTap={() => showMoreMenu(logic)}>
          <Text tone="content">{t('更多')}</Text>
        </Button>
      </Column>
    </Page>
  );
});

async function showMoreMenu(logic: SignInBiometryLogic): Promise<void> {
  const plain = () => logic.signInOtherwise();
  const others = { 新用户注册: () => void open(signUp, { source: 'biometry' }) };
  const choices: Readonly<Record<string, () => void>> =
    currentBrand() === 'korvan'
      ? { '密码/短信登录': plain, ...others }
      : { '密码/邮箱登录': plain, 短信登录: () => void open(smsSignIn), ...others };
  (await showActionSheet(choices))?.();
}

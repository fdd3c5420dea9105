import { puzzles } from '#/api/captcha';
import { flavor } from '#/base/settings';
import { t, textIn } from '#/base/texts';
import { open, page } from '#/navigation';
import {
  Artwork,
  Button,
  Check,
  Column,
  CountDownButton,
  Divider,
  Field,
  Link,
  Logo,
  Page,
  Picture,
  Row,
  Separated,
  PasswordOrCodeInput,
  SlideCaptcha,
  FieldChoices,
  TabBar,
  Text,
} from '#/ui';
import { iconArrowDown, iconClose, icLoginSms, icNationalVerify } from '#/ui/pictures';
import { PhoneNumber } from '#/views/phone';
import { SignButton } from './agreement';
import { smsSignIn } from './routes';
import { SignInLogic, type SignInType } from './sign_in_logic';

const TYPES: readonly SignInType[] = ['password', 'sms'];
const typeText = (type: SignInType): string => {
  if (type === 'password') return t('密码登录');
  return flavor() === 'koRvan' ? t('短信登录') : textIn({ 'zh-CN': '邮箱登录', 'en-US': 'Email Sign In' });
};

export default page(SignInLogic, function SignInPage({ logic }) {
  return (
    <Page
      title=""
      start={<Logo />}
      action={{ text: t('关闭'), picture: iconClose, onTap: () => logic.close() }}
      behind={<Artwork look="paper" dot={[154, 148]} />}
      bottom={
        <Row at="center" grow>
          <Text tone="subtitle">{t('没有账号？')}</Text>
          <Link tone="primary" onTap={() => logic.signUp()}>
            {t('立即注册')}
          </Link>
        </Row>
      }
    >
      <Column pad={[30, 20]} gap={10}>
        <Text size={30} bold>
          {t('您好')}
          <br />
          {t('欢迎登录')}
        </Text>
        <TabBar
          large
          packed
          titles={TYPES.map(typeText)}
          chosen={TYPES.indexOf(logic.signInType)}
          onChoose={(at) => logic.chooseType(TYPES[at]!)}
        />
        {logic.mode === 'password' ? <PasswordForm logic={logic} /> : <CodeForm logic={logic} />}
        <SignButton
          text={t('登录')}
          enabled={logic.isSignInEnabled}
          onTap={() => logic.submit()}
          agreement={logic.agreement}
        />
        <OtherWay logic={logic} />
      </Column>
    </Page>
  );
});

interface FormProps {
  readonly logic: SignInLogic;
}

const PasswordForm = ({ logic }: FormProps) => (
  <>
    <FieldChoices
      of={logic.suggestions}
      row={({ user_id: id, email }) => (
        <Text short>
          <b>{id}</b>
          {email && !email.startsWith('temp_') && (
            <Text size={12} tone="content">
              ({email})
            </Text>
          )}
        </Text>
      )}
      onChoose={(user) => logic.choose(user)}
    >
      <Field
        tall
        value={logic.account}
        onInput={(text) => logic.typeAccount(text)}
        hint={t('请输入账号')}
        enter="next"
        after={<Picture of={iconArrowDown} size={16} />}
      />
    </FieldChoices>
    <PasswordOrCodeInput
      value={logic.password}
      onInput={(text) => logic.typePassword(text)}
      remembered={!!logic.rePwd}
      isMfa={logic.isMfaLogin}
      onSwitch={(isMfa) => logic.switchMfa(isMfa)}
      onEnter={() => logic.submit()}
    />
    <Row at="both ends" pad={[6, 0]}>
      <Check on={logic.isRememberOn} onTap={() => logic.switchRemember()} size={14}>
        <Text tone="subtitle">{t('记住用户名和密码')}</Text>
      </Check>
      <Button look="link" onTap={() => logic.forgotPassword()}>
        <Text tone="subtitle">{t('忘记密码？')}</Text>
      </Button>
    </Row>
  </>
);

function CodeForm({ logic }: FormProps) {
  const { slider, mode } = logic;
  const isEmail = mode === 'email';
  const send = isEmail ? textIn({ 'zh-CN': '获取验证码', 'en-US': 'Get Code' }) : t('发送验证码');
  return (
    <>
      {isEmail ? (
        <Field
          tall
          kind="email"
          value={logic.email}
          onInput={(text) => (logic.email = text)}
          hint={t('请输入邮箱')}
        />
      ) : (
        <PhoneNumber of={logic.phone} />
      )}
      <Field
        tall
        kind={isEmail ? 'text' : 'digits'}
        max={6}
        value={logic.code}
        onInput={(text) => (logic.code = text)}
        hint={isEmail ? t('请输入邮箱收到的验证码') : t('短信验证码')}
        after={
          <>
            <Divider />
            <CountDownButton key={mode} text={send} onTap={() => logic.sendCode()} />
          </>
        }
      />
      <SlideCaptcha of={puzzles} key={slider.attempt} onSlid={(slid) => slider.done(slid)} />
    </>
  );
}

/** What the brand has besides the form. */
const OtherWay = ({ logic }: FormProps) => (
  <Column align="center" gap={10} pad={[20, 0]}>
    <Separated>{t('第三方登录')}</Separated>
    {flavor() === 'koRvan' ? (
      <Button look="bare" label={t('国家网络身份认证')} onTap={() => logic.signInByIdentity()}>
        <Picture of={icNationalVerify} size={32} />
      </Button>
    ) : (
      <Button look="bare" label={t('短信登录')} onTap={() => open(smsSignIn)}>
        <Picture of={icLoginSms} size={32} />
      </Button>
    )}
  </Column>
);

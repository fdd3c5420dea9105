/*
 * Draws the sign-in page from a SignInLogic object and keeps no state in its own components. Typed
 * text, ticks and captcha solutions go straight into that object, and the page then shows what it
 * holds. The tab bar follows logic.signInType, while the form below it follows logic.mode, so the
 * logic decides both. Tapping the sign-in button or pressing enter in the password field ends in
 * the same logic.submit(). Only the SMS button at the bottom bypasses the logic and opens another
 * route directly.
 */
import { byLanguage, t } from '#/base/i18n';
import { currentBrand } from '#/base/settings';
import { open, page } from '#/navigation';
import {
  Artwork,
  Autocomplete,
  Button,
  Checkbox,
  Column,
  CountDownButton,
  Divider,
  Field,
  Icon,
  LabeledDivider,
  Link,
  Logo,
  Page,
  PasswordOrCodeInput,
  Row,
  SlideCaptcha,
  TabBar,
  Text,
} from '#/ui';
import { icLoginSms, icNationalVerify, iconArrowDown, iconClose } from '#/ui/pictures';
import { PhoneNumber } from '#/views/phone';
import { SignButton } from './agreement';
import { smsSignIn } from './routes';
import { SignInLogic, type SignInType } from './sign_in_logic';

/**
 * The order here is the order of the tabs. The page turns a type into a tab index and an index
 * back into a type with this one array, so 'sms' is tab 1 in both directions.
 */
const TYPES: readonly SignInType[] = ['password', 'sms'];
/**
 * The type 'sms' has two faces: with the brand 'korvan' its tab is titled SMS sign-in, with any
 * other brand it's titled email sign-in. So a check for 'sms' alone doesn't tell which kind of
 * code the user gets; CodeForm looks at logic.mode for that.
 */
const typeText = (type: SignInType): string => {
  if (type === 'password') return t('密码登录');
  return currentBrand() === 'korvan'
    ? t('短信登录')
    : byLanguage({ 'zh-CN': '邮箱登录', 'en-US': 'Email Sign In' });
};

export default page(SignInLogic, function SignInPage({ logic }) {
  // The tab bar gets its titles from TYPES, so an index it reports has an entry there, which is
  // what the non-null assertion relies on. A mode other than 'password' leads to CodeForm.
  return (
    <Page
      title=""
      start={<Logo />}
      action={{ text: t('关闭'), picture: iconClose, onTap: () => logic.close() }}
      background={<Artwork variant="paper" dot={[154, 148]} />}
      bottom={
        <Row justify="center" grow>
          <Text tone="subtitle">{t('没有账号？')}</Text>
          <Link tone="primary" onTap={() => logic.signUp()}>
            {t('立即注册')}
          </Link>
        </Row>
      }
    >
      <Column padding={[30, 20]} gap={10}>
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

/**
 * Here readonly protects just the reference. The components still assign to fields of the logic,
 * such as logic.code or logic.isRememberOn.
 */
interface FormProps {
  readonly logic: SignInLogic;
}

/**
 * Each suggestion shows the user ID and, in smaller type, the email. An email that is empty or
 * starts with 'temp_' is left out, so such a row shows the ID alone. The password input learns
 * only whether a password hash exists, not the hash itself, and its onSwitch tells the logic
 * whether the user now types a password or an MFA code.
 */
const PasswordForm = ({ logic }: FormProps) => (
  <>
    <Autocomplete
      of={logic.suggestions}
      row={({ user_id: id, email }) => (
        <Text ellipsis>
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
        kind="email"
        value={logic.account}
        onInput={(text) => logic.typeAccount(text)}
        placeholder={t('请输入账号')}
        after={<Icon of={iconArrowDown} size={16} />}
      />
    </Autocomplete>
    <PasswordOrCodeInput
      value={logic.password}
      onInput={(text) => logic.typePassword(text)}
      remembered={!!logic.passwordHash}
      isMfa={logic.isMfaLogin}
      onSwitch={(isMfa) => logic.switchMfa(isMfa)}
      onEnter={() => logic.submit()}
    />
    <Row justify="space-between" padding={[6, 0]}>
      <Checkbox
        checked={logic.isRememberOn}
        onTap={() => (logic.isRememberOn = !logic.isRememberOn)}
        size={14}
      >
        <Text tone="subtitle">{t('记住用户名和密码')}</Text>
      </Checkbox>
      <Button variant="link" onTap={() => logic.forgotPassword()}>
        <Text tone="subtitle">{t('忘记密码？')}</Text>
      </Button>
    </Row>
  </>
);

/**
 * Serves both kinds of code. Code field, countdown button and captcha are shared; the mode changes
 * the address field, the texts and the keyboard.
 */
function CodeForm({ logic }: FormProps) {
  // The captcha gets slider.attempt and hands its solution to slider.done(). The code request
  // itself goes through logic.sendCode(), which takes no arguments, so what it needs must already
  // be in the logic.
  const { slider, mode } = logic;
  // Phone is the fallback: a mode that is neither 'password' nor 'email' shows the phone number
  // field.
  const isEmail = mode === 'email';
  const send = isEmail ? byLanguage({ 'zh-CN': '获取验证码', 'en-US': 'Get Code' }) : t('发送验证码');
  return (
    <>
      {isEmail ? (
        <Field
          tall
          kind="email"
          value={logic.email}
          onInput={(text) => (logic.email = text)}
          placeholder={t('请输入邮箱')}
        />
      ) : (
        <PhoneNumber of={logic.phone} />
      )}
      <Field
        key={mode} // creates a new field: phones don't change the keyboard of an existing field
        tall
        kind={isEmail ? 'emailCode' : 'digits'}
        maxLength={6}
        value={logic.code}
        onInput={(text) => (logic.code = text)}
        placeholder={isEmail ? t('请输入邮箱收到的验证码') : t('短信验证码')}
        after={
          <>
            <Divider />
            <CountDownButton text={send} onTap={() => logic.sendCode()} />
          </>
        }
      />
      <SlideCaptcha attempt={slider.attempt} onSolved={(captchaProof) => slider.done(captchaProof)} />
    </>
  );
}

/** The other way to sign in: the national identity app in Korvan, an SMS code in Sorvi. */
const OtherWay = ({ logic }: FormProps) => (
  <Column align="center" gap={10} padding={[20, 0]}>
    <LabeledDivider>{t('第三方登录')}</LabeledDivider>
    {currentBrand() === 'korvan' ? (
      <Button variant="bare" label={t('国家网络身份认证')} onTap={() => logic.signInByIdentity()}>
        <Icon of={icNationalVerify} size={32} />
      </Button>
    ) : (
      <Button variant="bare" label={t('短信登录')} onTap={() => open(smsSignIn)}>
        <Icon of={icLoginSms} size={32} />
      </Button>
    )}
  </Column>
);

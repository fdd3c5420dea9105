/*
 * Draws the steps for binding an authenticator: get the secret, enter the code it produces and,
 * where needed, enter a code sent by the server. The cards appear once `logic.mfa` has loaded and
 * take what they show from its `data`. Entries are written straight to the fields of `logic`,
 * where `submit` reads them.
 */
import type { AuthenticatorSetup } from '#/api/security/factors';
import { t } from '#/base/i18n';
import { webLink } from '#/base/web_links';
import { openWebPage, page } from '#/navigation';
import {
  Button,
  Card,
  Column,
  CountDownButton,
  FieldRow,
  FormPage,
  FormRow,
  Link,
  QrCode,
  ResourceView,
  Row,
  Text,
} from '#/ui';
import { AuthenticatorChangeLogic } from './authenticator_change_logic';

interface StepProps {
  readonly logic: AuthenticatorChangeLogic;
  /**
   * Can be null even after loading has finished. The cards then show empty text or a dash instead
   * of failing.
   */
  readonly data: AuthenticatorSetup | null;
}

/** Binds an authenticator to the account. If an authenticator is already bound, the new one replaces it. */
export default page(AuthenticatorChangeLogic, function AuthenticatorChangePage({ logic }) {
  // The title and the submit button sit outside `ResourceView`, so they must also work before the
  // data is there: the title is then the one for a first binding, and the button is disabled. The
  // `field` names of the inputs must match the fields of the logic, because the values are stored
  // under them.
  return (
    <FormPage
      title={logic.mfa.value?.isbd === 1 ? t('MFA验证修改') : t('MFA验证绑定')}
      action={{ text: t('说明'), onTap: () => logic.showExplanation() }}
      submit={{ text: t('确认提交'), onTap: () => logic.submit(), disabled: !logic.mfa.value }}
    >
      <ResourceView of={logic.mfa} noPull fields={[7, 2, 3]}>
        {({ data }) => (
          <>
            <Secret logic={logic} data={data} />
            <Card title={t('第二步：动态码验证')}>
              <FieldRow of={logic} field="code" kind="digits" placeholder={t('请输入6位动态码')} />
            </Card>
            <SentCode logic={logic} data={data} />
          </>
        )}
      </ResourceView>
    </FormPage>
  );
});

/**
 * The secret and the QR code are two ways to set up the same authenticator, so the user needs only
 * one of them. Both come from a single response, and refreshing replaces them together. The copy
 * and save buttons pass no values, since the logic reads the same `data` itself.
 */
const Secret = ({ logic, data }: StepProps) => (
  <Card title={t('第一步：获取动态码')}>
    <Column padding={[8, 0]}>
      <Text size={13} tone="subtitle">
        {t('复制验证密钥或保存二维码后，前往身份验证器获取动态码。')}
        <Link onTap={() => openWebPage(webLink('mfaBindIntroLink'))}>{t('绑定教程')}</Link>
      </Text>
    </Column>
    <FormRow
      label={t('方式一：复制验证密钥')}
      below={
        <Row gap={10}>
          <Text font="names" ellipsis grow>
            {data?.secret}
          </Text>
          <Button variant="plain" size="small" onTap={() => logic.copySecret()}>
            {t('复制')}
          </Button>
        </Row>
      }
    />
    <FormRow
      label={t('方式二：保存验证二维码')}
      below={
        <Row gap={16} align="end">
          <QrCode text={data?.url ?? ''} size={120} />
          <Row gap={16} grow wrap>
            <Button variant="plain" size="small" onTap={() => logic.saveQrCode()}>
              {t('保存')}
            </Button>
            <Button variant="outline" size="small" onTap={() => logic.refresh()}>
              {t('刷新')}
            </Button>
          </Row>
        </Row>
      }
    />
  </Card>
);

function SentCode({ logic, data }: StepProps) {
  const { receiver } = logic;
  // Without a receiver the whole card is left out, and the page ends with the second step.
  if (!receiver) return null;
  // This one flag switches the title, the label, the address, the kind of input and the
  // placeholder, so they can't contradict each other.
  const isPhone = receiver === 'phone';
  // The address falls back with `||` instead of `??`, so an empty string from the server also
  // shows as "-".
  return (
    <Card title={isPhone ? t('第三步：短信验证') : t('第三步：邮箱验证')}>
      <FormRow label={isPhone ? t('认证手机') : t('认证邮箱')}>
        {(isPhone ? data?.sjhm : data?.email) || '-'}
      </FormRow>
      <FieldRow
        of={logic}
        field="sentCode"
        kind={isPhone ? 'digits' : 'emailCode'}
        placeholder={isPhone ? t('短信验证码') : t('邮箱验证码')}
        after={<CountDownButton text={t('验证码获取')} onTap={() => logic.sendCode()} />}
      />
    </Card>
  );
}

import type { ComponentChildren } from 'preact';
import { t, tServer } from '#/base/i18n';
import { brandName, settings } from '#/base/settings';
import { webLink } from '#/base/web_links';
import { app, whileOpen } from '#/navigation';
import { host } from '#/platform/host';
import { openUrl } from '#/platform/launcher';
import type { PrivacyUi } from '#/services/privacy_consent';
import { Button, Column, DialogFrame, followLink, Link, SafeHtml, showModal, Text } from '#/ui';

/**
 * Asks for consent to the privacy agreement. `isUpdate` is true for a user who is in visitor mode already: the button
 * then says that the app restarts.
 */
export const askForConsent: PrivacyUi['askForConsent'] = (isUpdate) =>
  whileOpen(app, showModal<boolean>)('dialog', (close) => {
    const agree = isUpdate ? t('同意并重新进入APP') : t('同意并继续');
    return (
      <Agreement
        title={t('温馨提示')}
        text={privacyAgreement()}
        onLink={openUrl}
        note={t('您点击“{agree}”视为您已经同意上述协议的全部内容。', { agree })}
        agree={agree}
        onAgree={() => close(true)}
      >
        <Link tone="subtitle" onTap={() => close(false)}>
          {isUpdate ? t('不同意') : t('不同意仅进入游客模式')}
        </Link>
        <Link tone="error" onTap={() => host.exit()}>
          {t('退出应用')}
        </Link>
      </Agreement>
    );
  });

/** Asks for consent to changed agreements. If the user refuses, the app closes. */
export const askForUpdate: PrivacyUi['askForUpdate'] = ({ title, content, btn_text }) =>
  showModal<boolean>('dialog', (close) => (
    <Agreement
      title={tServer(title)}
      text={tServer(content)}
      onLink={followLink}
      agree={tServer(btn_text)}
      onAgree={() => close(true)}
    >
      <Link tone="help" onTap={() => host.exit()}>
        {t('不同意')}
      </Link>
    </Agreement>
  ));

interface AgreementProps {
  readonly title: string;
  readonly text: string;
  readonly onLink: (address: string) => unknown;
  readonly note?: string;
  readonly agree: string;
  readonly onAgree: () => void;
  /** Links below the button, for example to refuse the agreement. */
  readonly children: ComponentChildren;
}

const Agreement = ({ title, text, onLink, note, agree, onAgree, children }: AgreementProps) => (
  <DialogFrame
    title={title}
    height="max(60vh, 450px)"
    bottom={
      <Column gap={12} padding={[12, 24]}>
        {note && (
          <Text size={12} align="center">
            {note}
          </Text>
        )}
        <Button wide onTap={onAgree}>
          {agree}
        </Button>
        <Column gap={12} align="center">
          {children}
        </Column>
      </Column>
    }
  >
    <Column padding={[0, 24]}>
      <SafeHtml
        text={text}
        tone="title"
        lineHeight={25}
        linkTone="primary"
        onLink={(address) => onLink(address)}
      />
    </Column>
  </DialogFrame>
);

function privacyAgreement(): string {
  const brand = brandName();
  const link = (page: Parameters<typeof webLink>[0], title: string) =>
    `<a href="${webLink(page)}">${title}</a>`;
  const paragraphs = [
    t('欢迎您来到{brand}！', { brand }),
    t('{brand}是由{company}开发和运营的域名服务平台。', { brand, company: settings.COMPANY_NAME }),
    t('本APP提供域名注册、交易、转移、预订和续费服务；注册和登录需要您的邮箱及手机号码。'),
    t(
      '我们非常重视您的隐私保护和个人信息保护，为了保护您的权益和遵守相关监管的要求，在您使用我们的产品和服务前，请您仔细阅读、充分理解完整版的{service}、{privacy}和{sdks}的各项条款。',
      {
        service: link('userServiceProtocolLink', t('《用户服务协议》')),
        privacy: link('privacyServiceProtocolLink', t('《隐私服务条款》')),
        sdks: link('thirdSDKIntroLink', t('《第三方SDK目录说明》')),
      },
    ),
    t('您点击“同意并继续”视为您已经同意上述协议的全部内容。'),
  ];
  return paragraphs.join(`<br>${'\u00a0'.repeat(8)}`);
}

import { Cancelled } from '#/base/failure';
import { t } from '#/base/i18n';
import { webLink } from '#/base/web_links';
import { type PageScope, whileOpen } from '#/navigation';
import { Button, Column, Consent, ConsentCheckbox, followLink, Highlight, showConfirm } from '#/ui';

const terms = () => [
  { text: t('《用户服务协议》'), url: webLink('userServiceProtocolLink') },
  { text: t('《隐私服务条款》'), url: webLink('privacyServiceProtocolLink') },
];

/**
 * The user's consent to the terms of service. A form sends nothing without it. The consent is kept until the page
 * closes.
 */
export class Agreement extends Consent {
  constructor(private readonly page: PageScope) {
    super(terms);
  }

  /** Asks the user to accept the terms, unless they have already done so. Throws `Cancelled` if they refuse. */
  async ask(): Promise<void> {
    this.isGiven ||= await whileOpen(this.page, showConfirm)(
      <Highlight
        text={t(
          '您还没有同意《用户服务协议》和《隐私服务条款》，请您阅读，点击“同意”即代表您已阅读并同意上述内容。',
        )}
        tone="subtitle"
        marks={terms().map(({ text, url }) => ({ text, tone: 'primary', onTap: () => followLink(url) }))}
      />,
      { cancel: t('拒绝'), ok: t('同意') },
    );
    if (!this.isGiven) throw new Cancelled();
  }
}

interface SignButtonProps {
  readonly text: string;
  readonly enabled: boolean;
  readonly onTap: () => unknown;
  readonly agreement: Agreement;
}

/** The button that sends the form, and the checkbox for the terms of service. */
export const SignButton = ({ text, enabled, onTap, agreement }: SignButtonProps) => (
  <Column gap={10}>
    <Button size="tall" disabled={!enabled} onTap={onTap}>
      {text}
    </Button>
    <ConsentCheckbox of={agreement} and={t('和')} justify="start" />
  </Column>
);

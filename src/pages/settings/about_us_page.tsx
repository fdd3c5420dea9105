/*
 * Shows a list of links about the app, and the filing number for one brand. `entries` builds the
 * rows on each rendering from the current brand and the stored consent. The title doubles as a
 * hidden button: `AboutUsLogic` counts the taps on it and opens the network diagnosis after enough
 * quick ones.
 */
import { t } from '#/base/i18n';
import { currentBrand, settings } from '#/base/settings';
import { webLink } from '#/base/web_links';
import { open, openWebPage, page, PageLogic } from '#/navigation';
import { appState } from '#/storage';
import { Button, Card, FormRow, Page, Row, Text } from '#/ui';
import { contactUs } from '../help/routes';
import { devicePermissions, networkDiagnostics, updateLog } from './routes';

interface AboutUsModel {
  readonly title: string;
  readonly onTap: () => unknown;
}

/**
 * A function and not a constant, because the brand and the consent can differ between renderings.
 * The row for system permissions is left out until the user has consented.
 */
const entries = (): readonly AboutUsModel[] => [
  ...(currentBrand() === 'korvan'
    ? [{ title: '证照信息', onTap: () => openWebPage(webLink('licenseProtocolLink')) }]
    : []),
  { title: '联系我们', onTap: () => open(contactUs) },
  { title: '服务协议', onTap: () => openWebPage(webLink('userServiceProtocolLink')) },
  { title: '隐私服务条款', onTap: () => openWebPage(webLink('privacyServiceProtocolLink')) },
  { title: '隐私服务条款（简明版）', onTap: () => openWebPage(webLink('privacyServiceSimpleProtocolLink')) },
  ...(appState.hasConsent ? [{ title: '系统权限设置', onTap: () => open(devicePermissions) }] : []),
  { title: '版本日志', onTap: () => open(updateLog) },
];

/**
 * This number of taps on the title opens the network diagnosis. Each tap must follow the previous one within `SOON_MS`.
 */
const TAPS = 5;
const SOON_MS = 3000;

export class AboutUsLogic extends PageLogic {
  private taps = 0;
  /**
   * With `-Infinity` the gap before the first tap is infinite, so that tap starts a new count.
   */
  private tappedAt = -Infinity;

  countTap(): void {
    const now = performance.now();
    // The gap is measured from the previous tap, not from the first. Five taps that are 2000 ms
    // apart work, although they take 8 seconds. A gap of exactly 3000 ms still counts, while 3001
    // ms restarts the count at 1.
    if (now - this.tappedAt > SOON_MS) this.taps = 0;
    this.tappedAt = now;
    this.taps++;
    if (this.taps < TAPS) return;
    // Without this reset, a sixth quick tap would open the diagnosis again.
    this.taps = 0;
    void this.open(networkDiagnostics);
  }
}

export default page(AboutUsLogic, function AboutUsPage({ logic }) {
  return (
    <Page
      title={
        <Button variant="bare" onTap={() => logic.countTap()}>
          <Text size={17} bold>
            {t('关于我们')}
          </Text>
        </Button>
      }
    >
      <Card>
        {entries().map(({ title, onTap }) => (
          <FormRow key={title} label={t(title)} onTap={onTap} />
        ))}
      </Card>
      {currentBrand() === 'korvan' && settings.FILING_NUMBER && (
        <Row justify="center" padding={20}>
          <Button variant="bare" onTap={() => openWebPage(settings.FILING_URL)}>
            <Text size={12} tone="subtitle">
              {t('APP备案：')}
              {settings.FILING_NUMBER} ›
            </Text>
          </Button>
        </Row>
      )}
    </Page>
  );
});

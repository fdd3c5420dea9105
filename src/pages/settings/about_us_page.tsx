import { flavor, settings } from '#/base/settings';
import { t } from '#/base/texts';
import { webLink } from '#/base/web_links';
import { open, page, PageLogic, toWeb } from '#/navigation';
import { appState } from '#/storage';
import { Button, Card, FormRow, Page, Row, Text } from '#/ui';
import { contactUs } from '../help/routes';
import { devicePermissions, networkDiagnostics, updateLog } from './routes';

interface AboutUsModel {
  readonly title: string;
  readonly onTap: () => unknown;
}

const entries = (): readonly AboutUsModel[] => [
  ...(flavor() === 'koRvan'
    ? [{ title: '证照信息', onTap: () => toWeb(webLink('licenseProtocolLink')) }]
    : []),
  { title: '联系我们', onTap: () => open(contactUs) },
  { title: '服务协议', onTap: () => toWeb(webLink('userServiceProtocolLink')) },
  { title: '隐私服务条款', onTap: () => toWeb(webLink('privacyServiceProtocolLink')) },
  { title: '隐私服务条款（简明版）', onTap: () => toWeb(webLink('privacyServiceSimpleProtocolLink')) },
  ...(appState.isAppGranted ? [{ title: '系统权限设置', onTap: () => open(devicePermissions) }] : []),
  { title: '版本日志', onTap: () => open(updateLog) },
];

/** Taps on the title open the network diagnosis: so many, each so soon after the one before. */
const TAPS = 5;
const SOON_MS = 3000;

export class AboutUsLogic extends PageLogic {
  private taps = 0;
  private tappedAt = -Infinity;

  countTap(): void {
    const now = performance.now();
    if (now - this.tappedAt > SOON_MS) this.taps = 0;
    this.tappedAt = now;
    this.taps++;
    if (this.taps < TAPS) return;
    this.taps = 0;
    void this.own(open)(networkDiagnostics);
  }
}

export default page(AboutUsLogic, function AboutUsPage({ logic }) {
  return (
    <Page
      title={
        <Button look="bare" onTap={() => logic.countTap()}>
          <Text size={17} bold>
            {t('关于我们')}
          </Text>
        </Button>
      }
    >
      <Card>
        {entries().map(({ title, onTap }) => (
          <FormRow key={title} name={t(title)} onTap={onTap} />
        ))}
      </Card>
      {flavor() === 'koRvan' && settings.FILING_NUMBER && (
        <Row at="center" pad={20}>
          <Button look="bare" onTap={() => toWeb(settings.FILING_URL)}>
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

import { getQuestions } from '#/api/contents';
import { t } from '#/base/i18n';
import { currentBrand, settings } from '#/base/settings';
import { PageLogic } from '#/navigation';
import { openUrl } from '#/platform/launcher';
import { showAccountManager } from '#/services/account_manager';
import { openServicePage } from '#/services/customer_service';
import { showPrivacyDialog } from '#/services/privacy_consent';
import { action, Resource } from '#/state';
import { appState } from '#/storage';
import { Column, showConfirm, Text } from '#/ui';

export class CustomerCenterLogic extends PageLogic {
  /** The first ten frequent questions. */
  readonly questions = new Resource({
    load: async (options) => (await getQuestions.with(options)({ page: 1, limit: 10 })).rows,
  });

  async showPhoneDialog(): Promise<void> {
    const { HOTLINE, HOTLINE_DIALLED } = settings;
    const hotline = (
      <Column gap={6} align="center">
        <Text>
          {t('呼叫服务热线')} {HOTLINE}
        </Text>
        <Text size={13} tone="subtitle">
          {t('工作时间：')}
          {t('周一至周五：09:00 - 18:00')}
        </Text>
      </Column>
    );
    if (await this.whileOpen(showConfirm)(hotline)) await this.whileOpen(openUrl)(`tel:${HOTLINE_DIALLED}`);
  }

  /** Contacts the customer service. Opens a chat in Sorvi, and shows the account manager in Korvan. */
  @action async showService(): Promise<void> {
    if (!appState.hasConsent) return this.whileOpen(showPrivacyDialog)();
    await (currentBrand() === 'sorvi'
      ? this.whileOpen(openServicePage)()
      : this.whileOpen(showAccountManager)());
  }
}

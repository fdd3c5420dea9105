import { getQuestions } from '#/api/contents';
import { flavor, settings } from '#/base/settings';
import { t } from '#/base/texts';
import { PageLogic } from '#/navigation';
import { openUrlString } from '#/platform/launcher';
import { showManager } from '#/services/account_manager';
import { openServicePage } from '#/services/customer_service';
import { showAppGrantDialog } from '#/services/privacy_consent';
import { action, Loaded } from '#/state';
import { appState } from '#/storage';
import { ask, Column, Text } from '#/ui';

export class CustomerCenterLogic extends PageLogic {
  /** The first ones. */
  readonly questions = new Loaded({
    load: async (manner) => (await getQuestions.with(manner)({ page: 1, limit: 10 })).rows,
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
    if (await this.own(ask)(hotline)) await this.own(openUrlString)(`tel:${HOTLINE_DIALLED}`);
  }

  /** Opens the customer service: a chat in Sorvi, and in Korvan the account's own manager. */
  @action async showService(): Promise<void> {
    if (!appState.isAppGranted) return this.own(showAppGrantDialog)();
    await (flavor() === 'soRvi' ? this.own(openServicePage)() : this.own(showManager)());
  }
}

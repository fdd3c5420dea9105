/*
 * Shows how the property updates ended, with good and bad domains under separate heads and the
 * points spent, using the shared `UpdatesResultLogic`.
 */
import { t } from '#/base/i18n';
import { page } from '#/navigation';
import { UpdatesResultLogic, UpdatesResultPage } from './listing_updates';

export default page(UpdatesResultLogic, function RefreshFactsResultPage({ logic }) {
  const { good, bad, points } = logic;
  return (
    <UpdatesResultPage
      logic={logic}
      title={t('更新结果')}
      heads={{ good: t('更新完成'), bad: t('更新失败') }}
      summary={t('成功{good}个，失败{bad}个，消耗积分{points}', { good, bad, points })}
    />
  );
});

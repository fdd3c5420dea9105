/*
 * Shows how the date updates ended, with the domains split into good and bad and the points spent,
 * all counted by the shared `UpdatesResultLogic`.
 */
import { t } from '#/base/i18n';
import { page } from '#/navigation';
import { UpdatesResultLogic, UpdatesResultPage } from './listing_updates';

export default page(UpdatesResultLogic, function RefreshDatesResultPage({ logic }) {
  const { good, bad, points } = logic;
  return (
    <UpdatesResultPage
      logic={logic}
      title={t('更新发布时间')}
      heads={{ good: t('域名发布时间更新成功'), bad: t('域名发布时间更新失败') }}
      summary={t('成功更新域名{good}条 失败{bad}条，消耗{points}积分', { good, bad, points })}
    />
  );
});

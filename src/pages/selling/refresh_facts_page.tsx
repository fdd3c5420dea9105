/*
 * Collects the domains whose properties should be looked up again, and shows how many free updates
 * the user has left today. The free count loads on its own beside the form, and the form doesn't
 * wait for it or check against it. After validation only the list of domains goes on to the
 * confirm page, where the user agrees to the cost.
 */
import { refreshListingFacts } from '#/api/selling/sales';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { action, DomainLines, mustBeDomain, Validator } from '#/state';
import { Card, FormPage, inTone, ReservedSpace, SafeHtml, Text, toast, useAutoLoad } from '#/ui';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { freeCount, freeUpdates, MOST_UPDATES } from './listing_updates';
import { refreshFactsConfirm } from './routes';

export class RefreshFactsLogic extends PageLogic<readonly string[]> {
  readonly domains = new DomainLines({
    clearOn: [this, refreshListingFacts],
    domains: this.args,
    max: MOST_UPDATES,
    rule: mustBeDomain,
  });
  /**
   * Only created here; the page component starts the loading with `useAutoLoad`.
   */
  readonly free = freeUpdates();
  readonly rules = new Validator({
    // The limit itself is allowed, and one domain more gives the message with both numbers. The
    // second argument is the text that asks for domains when there are none.
    domains: () =>
      this.domains.validate(({ length: count }) => {
        const most = MOST_UPDATES;
        return count > most && t('每次最多处理{most}条,您当前输入了{count}条!', { most, count });
      }, t('请输入要更新的域名')),
  });

  /**
   * Stops at the validator's message, so the confirm page gets only a list that has passed the
   * rules.
   */
  @action async next(): Promise<void> {
    const wrong = this.rules.validate();
    if (wrong) return toast(wrong);
    await this.open(refreshFactsConfirm, this.domains.all);
  }
}

/** Lets the user enter the listings whose properties the server should look up again. */
export default page(RefreshFactsLogic, function RefreshFactsPage({ logic }) {
  useAutoLoad(logic.free);
  // Undefined while there is no count to show. The warning is then left out, and `ReservedSpace`
  // has a default height of 20 for its place.
  const count = freeCount(logic.free);
  return (
    <FormPage title={t('批量更新属性')} submit={{ text: t('下一步'), onTap: () => logic.next() }}>
      <GroupDomainsInput
        of={logic.domains}
        placeholder={t('支持输入域名，每行一个，最多2000个')}
        lines={8}
        error={logic.rules.error('domains')}
      >
        <ReservedSpace of={logic.free} name="free updates" defaultHeight={20}>
          {count !== undefined && (
            <Text size={12} tone="error">
              {t('温馨提示：您今日免积分更新次数还剩：{count}次', { count })}
            </Text>
          )}
        </ReservedSpace>
      </GroupDomainsInput>
      <Card title={t('功能说明')}>
        <SafeHtml
          size={12}
          text={[
            t('1、您可以使用此功能为一口价出售中的域名更新为最新属性(比如收录等属性)。'),
            t('2、您也可以为其它用户出售中的域名更新属性，前提是域名必须在一口价出售中。'),
            ...[
              t(
                '3、提交更新需要扣除您的积分，扣除积分为1积分/每个。无论域名本身是否为最新属性，积分都将扣除，请知悉！',
              ),
              t('4、扣费成功后，域名就会进入更新队列，不支持积分退还，请理解！'),
              t(
                '5、由于属性数据来自于第三方，我们只提供更新服务，不对第三方数据的准确和及时性做出保证，如第三方数据不准确或未及时更新，本站不承担任何法律和经济责任！',
              ),
            ].map((text) => inTone('error-text', text)),
          ].join('<br>')}
        />
      </Card>
    </FormPage>
  );
});

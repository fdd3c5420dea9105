import { refreshListingFacts } from '#/api/selling/sales';
import { t } from '#/base/texts';
import { open, page, PageLogic } from '#/navigation';
import { action, DomainLines, misspelt, Rules } from '#/state';
import { Card, Formatted, FormPage, inTone, Text, toast, useLoading } from '#/ui';
import { GroupDomainsInput } from '#/views/group_domains_input';
import { freeCount, freeUpdates, MOST_UPDATES } from './listing_updates';
import { refreshFactsConfirm } from './routes';

export class RefreshFactsLogic extends PageLogic<readonly string[]> {
  readonly domains = new DomainLines({
    orders: [this, refreshListingFacts],
    domains: this.args,
    max: MOST_UPDATES,
  });
  readonly free = freeUpdates();
  readonly rules = new Rules({
    domains: () => this.domains.wrong((lines) => this.wrongIn(lines), t('请输入要更新的域名')),
  });

  private wrongIn(lines: readonly string[]): string | false {
    const [most, count] = [MOST_UPDATES, lines.length];
    if (count > most) return t('每次最多处理{most}条,您当前输入了{count}条!', { most, count });
    return misspelt(lines);
  }

  @action async next(): Promise<void> {
    const wrong = this.rules.check();
    if (wrong) return toast(wrong);
    await this.own(open)(refreshFactsConfirm, this.domains.all);
  }
}

/** Takes the listings of which the market shall know the latest. */
export default page(RefreshFactsLogic, function RefreshFactsPage({ logic }) {
  useLoading(logic.free);
  const count = freeCount(logic.free);
  return (
    <FormPage title={t('批量更新属性')} submit={{ text: t('下一步'), onTap: () => logic.next() }}>
      <GroupDomainsInput
        of={logic.domains}
        hint={t('支持输入域名，每行一个，最多2000个')}
        lines={8}
        wrong={logic.rules.wrong('domains')}
      >
        {count !== undefined && (
          <Text size={12} tone="error">
            {t('温馨提示：您今日免积分更新次数还剩：{count}次', { count })}
          </Text>
        )}
      </GroupDomainsInput>
      <Card title={t('功能说明')}>
        <Formatted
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

/*
 * Asks the user to confirm a lookup of fresh properties for the given domains, which can cost
 * points, then sends it and shows the result. The page's argument is the list of domains itself,
 * and `updates` holds what is left of it after removals. Unlike the update of dates, there is no
 * form of the call without points.
 */
import { refreshListingFacts } from '#/api/selling/sales';
import { toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { action } from '#/state';
import { escapeHtml, showConfirm, toast } from '#/ui';
import { freeCount, ListingUpdates, UpdatesPage } from './listing_updates';
import { refreshFactsResult } from './routes';

export class RefreshFactsConfirmLogic extends PageLogic<readonly string[]> {
  readonly updates = new ListingUpdates(this, this.args, refreshListingFacts);

  @action async remove(domain: string): Promise<void> {
    // The name is escaped because it becomes part of the dialog's text, where its characters could
    // otherwise be read as markup.
    const name = escapeHtml(toDisplayDomain(domain));
    if (await this.whileOpen(showConfirm)(t('确定移除域名{name}吗？', { name }))) this.updates.remove(domain);
  }

  /**
   * The question names the price of 1 point for each domain, so 5 rows can cost up to 5 points.
   * Nothing is sent unless the user agrees.
   */
  @action async submit(): Promise<void> {
    const domains = this.updates.list.rows;
    if (domains.length === 0) return toast(t('没有域名可更新'));
    const question = t('以上域名您可以消耗积分更新属性(1积分/每个)，请选择是否消耗积分更新？');
    if (!(await this.whileOpen(showConfirm)(question))) return;
    await this.updates.send(
      domains,
      (domain, options) => refreshListingFacts.with({ ...options, quiet: true })(domain),
      (outcomes) => this.replace(refreshFactsResult, outcomes),
    );
  }
}

export default page(RefreshFactsConfirmLogic, function RefreshFactsConfirmPage({ logic }) {
  // The note shows either the price or the free updates left, not both. A count of 0 counts as
  // known and is shown as such.
  const count = freeCount(logic.updates.free);
  return (
    <UpdatesPage
      title={t('批量更新属性')}
      of={logic.updates}
      onRemove={(domain) => logic.remove(domain)}
      note={
        count === undefined
          ? t('提交更新需要扣除积分，1积分/个')
          : t('温馨提示：您今日免积分更新次数还剩：{count}次', { count })
      }
      submit={{ text: t('确定更新'), onTap: () => logic.submit() }}
    />
  );
});

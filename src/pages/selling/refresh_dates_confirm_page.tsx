/*
 * Asks the user to confirm which domains get today's publishing date, then sends the updates and
 * moves on to the result page. `updates` owns the list: removing a domain changes it, and
 * submitting reads its rows. The choice about points decides which form of the server call is
 * used, and that one call serves both the list and the sending.
 */
import { refreshListingDate } from '#/api/selling/sales';
import { toDisplayDomain } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { action } from '#/state';
import { escapeHtml, showConfirm, toast } from '#/ui';
import { freeCount, ListingUpdates, UpdatesPage } from './listing_updates';
import type { RefreshDatesParams } from './params';
import { refreshDatesResult } from './routes';

/**
 * An update without points costs nothing. So the user can send it again after a lost reply, and the app doesn't ask
 * first.
 */
const updateWith = ({ usesPoints }: RefreshDatesParams) =>
  usesPoints ? refreshListingDate : refreshListingDate.with({ idempotencyKey: 'repeatable' });

export class RefreshDatesConfirmLogic extends PageLogic<RefreshDatesParams> {
  /**
   * Must stay above `updates`: fields are set in the order they are written, and the next one
   * reads this one.
   */
  private readonly update = updateWith(this.args);
  readonly updates = new ListingUpdates(this, this.args.domains, this.update);

  @action async remove(domain: string): Promise<void> {
    if (await this.whileOpen(showConfirm)(t('是否移除域名') + escapeHtml(toDisplayDomain(domain))))
      this.updates.remove(domain);
  }

  /**
   * Sends the rows left after removals. An empty list or a declined question ends here, before
   * anything is sent. `quiet` comes after the spread `options`, so they can't override it.
   */
  @action async submit(): Promise<void> {
    const domains = this.updates.list.rows;
    if (domains.length === 0) return toast(t('您还没有添加域名，请先添加域名！'));
    if (!(await this.whileOpen(showConfirm)(t('以上域名您是否要更新为今日发布？')))) return;
    const { usesPoints: usePoints } = this.args;
    await this.updates.send(
      domains,
      (domain, options) => this.update.with({ ...options, quiet: true })(domain, { usePoints }),
      (outcomes) => this.replace(refreshDatesResult, outcomes),
    );
  }
}

/**
 * Only an undefined count drops the line about free updates: a count of 0 is still shown, below
 * the price.
 */
export default page(RefreshDatesConfirmLogic, function RefreshDatesConfirmPage({ logic }) {
  const count = freeCount(logic.updates.free);
  const price = t('注：发布时间未超过7天的域名，每条域名消耗1积分');
  return (
    <UpdatesPage
      title={t('确认更新域名')}
      of={logic.updates}
      onRemove={(domain) => logic.remove(domain)}
      note={count === undefined ? price : `${price};\n${t('您今日免积分更新次数还剩:{count}次', { count })}`}
      submit={{ text: t('更新发布时间'), onTap: () => logic.submit() }}
    />
  );
});

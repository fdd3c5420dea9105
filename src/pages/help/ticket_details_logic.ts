import {
  closeTicket,
  getTicketDetail,
  letServiceAct,
  reviewTicket,
  type TicketEntry,
  urgeTicket,
} from '#/api/help';
import { checkNotProtected, reportRemoval } from '#/api/security/protection';
import { t } from '#/base/i18n';
import { PageLogic } from '#/navigation';
import { action, reloadIfUnknown, Resource } from '#/state';
import { followLink, showAnswer, showConfirm, toast } from '#/ui';
import { askReview } from './ask_review';
import { ticketAddComment } from './routes';
import { verifyForTicket } from './verify_for_ticket';

/**
 * The states of a ticket that isn't closed. Only in these states, the user can answer the ticket, close it, or ask for
 * a faster reply.
 */
const OPEN = ['0', '1', '2'];

export class TicketDetailsLogic extends PageLogic<string> {
  readonly ticket = new Resource({ load: (options) => getTicketDetail.with(options)(this.args) });

  get isOpen(): boolean {
    return OPEN.includes(this.ticket.value?.zt ?? '');
  }
  /** The user can ask for a faster reply only once for each ticket. */
  get canUrge(): boolean {
    return this.isOpen && !(Number.parseInt(this.ticket.value!.cdcs, 10) > 0);
  }

  private async reloaded(call: Promise<{ readonly code: number }>): Promise<boolean> {
    const { code } = await reloadIfUnknown(call, () => this.ticket.refresh());
    if (code === 1) await this.ticket.refresh();
    return code === 1;
  }

  @action async urge(): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('您是否确定催单？')))) return;
    if (await this.reloaded(this.whileOpen(urgeTicket)(this.args))) toast(t('催单成功！'));
  }

  @action async closeTicket(): Promise<void> {
    if (!(await this.whileOpen(showConfirm)(t('您是否确定关闭当前工单？')))) return;
    const reply = this.whileOpen(closeTicket)(this.args);
    await this.reloaded(reply);
    showAnswer(await reply);
  }

  async addComment(): Promise<void> {
    await this.open(ticketAddComment, {
      data: this.args,
      params: { title: this.ticket.value!.lx },
    });
    await this.ticket.refresh();
  }

  /**
   * Follows a link in a message. The customer service uses links to request something from the user. Links in the
   * user's own messages do nothing, because users can write HTML tags too.
   */
  async follow(
    { lx }: TicketEntry,
    address: string,
    attributes: Readonly<Record<string, string>>,
  ): Promise<void> {
    if (lx === '0') return;
    const { class: names = '', 'data-lx': check, 'data-id': id, 'data-zt': zt } = attributes;
    if (names.includes('yanzheng') && check) await this.verify(check);
    if (names.includes('sqenv') && id && zt) await this.grant(id, zt);
    if (names.includes('jcbhenv')) await this.unlock();
    if (names.includes('pingjia')) await this.review();
    if (!names && address) await followLink(address);
  }

  @action private async verify(check: string): Promise<void> {
    if (await verifyForTicket(this, this.args, check)) await this.ticket.refresh();
  }

  /**
   * If `zt` is "1", the user allows the customer service to act on the account. With any other value, the user refuses.
   */
  @action private async grant(id: string, zt: string): Promise<void> {
    const question = t('您是否确定拒绝授权请求？这可能会导致客服无法继续为你处理问题。');
    if (zt !== '1' && !(await this.whileOpen(showConfirm)(question))) return;
    showAnswer(await this.whileOpen(letServiceAct)(id, zt));
  }

  @action private async unlock(): Promise<void> {
    const { code } = await this.whileOpen(checkNotProtected)();
    if (code === 1) await this.reloaded(this.whileOpen(reportRemoval)());
  }

  @action private async review(): Promise<void> {
    const review = await this.whileOpen(askReview)();
    if (review)
      await this.reloaded(this.whileOpen(reviewTicket)(this.args, String(review.stars), review.words));
  }
}

import { asksToConfirm, needsRecharge, type ServerAnswer } from '#/api/replies';
import { Cancelled } from '#/base/failure';
import { t } from '#/base/i18n';
import { open, type PageScope, whileOpen } from '#/navigation';
import { recharge } from '#/pages/funds/routes';
import { reloadIfUnknown, withConfirmation } from '#/state';
import { answerText, askEither, showConfirm } from '#/ui';
import { showCustomerService } from './customer_service';

/**
 * If the account doesn't have enough money, offers a recharge and throws `Cancelled`. Batches don't use this function,
 * because the control `OutcomeCard` on their result page offers the recharge.
 */
async function checkMoney<Answer extends ServerAnswer>(page: PageScope, answer: Answer): Promise<Answer> {
  if (!needsRecharge(answer) || page.closeSignal.aborted) return answer;
  const text = answerText({ msg: answer.msg }, t('您的余额不足，请充值再继续操作，是否充值？'));
  if (await whileOpen(page, showConfirm)(text, { ok: t('充值') })) void whileOpen(page, open)(recharge, {});
  throw new Cancelled();
}

/**
 * Pays for one item. The call in `send` must have an `idempotencyKey` and the option `returnRefusal`, and must not be
 * `quiet`.
 *
 * The reply can ask whether the user accepts something, such as a new price. If they accept, `send` is called again
 * with the field `ty` of the reply. If the page is closed, the user isn't asked.
 *
 * If no reply comes, `reload` is called, so that the user sees whether the payment was made.
 *
 *     const buy = buyListing.with({ quiet: false, loading: '' });
 *     const { code, msg } = await payFor(this, (ty) => buy(id, price, digits(ty)), () => this.listing.refresh());
 */
export async function payFor<Answer extends ServerAnswer>(
  page: PageScope,
  send: (ty?: string) => Promise<Answer>,
  reload: () => unknown,
): Promise<Answer> {
  const answer = await withConfirmation<Answer>(
    (asked) => reloadIfUnknown(send(asked?.ty), reload),
    (asked) =>
      asked.code < 1 && asksToConfirm(asked) && !page.closeSignal.aborted
        ? whileOpen(page, showConfirm)(answerText(asked))
        : undefined,
  );
  return checkMoney(page, answer);
}

/**
 * Opens the recharge page before a payment of `payAmount` yuan. Then asks the user whether they have recharged, and
 * returns the answer.
 */
export async function rechargeFirst(page: PageScope, type: string, payAmount: string): Promise<boolean> {
  await whileOpen(page, open)(recharge, { type, payAmount });
  const answer = await whileOpen(page, askEither)(t('您是否已完成充值？'), {
    cancel: `${t('充值遇到问题')}?`,
    ok: t('已完成充值'),
  });
  if (answer === false) await showCustomerService();
  return answer === true;
}

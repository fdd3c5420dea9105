import { asksToConfirm, needsRecharge, type ServerAnswer } from '#/api/replies';
import { Cancelled } from '#/base/failure';
import { t } from '#/base/i18n';
import { open, type PageScope, whileOpen } from '#/navigation';
import { recharge } from '#/pages/funds/routes';
import { reloadIfUnknown, withConfirmation } from '#/state';
import { answerText, askEither, showConfirm } from '#/ui';
import { showCustomerService } from './customer_service';

/** Without the money for something it offers to recharge, and ends the caller. Batches have that in their `OutcomeCard`. */
async function checkMoney<Answer extends ServerAnswer>(page: PageScope, answer: Answer): Promise<Answer> {
  if (!needsRecharge(answer) || page.closeSignal.aborted) return answer;
  const text = answerText({ msg: answer.msg }, t('您的余额不足，请充值再继续操作，是否充值？'));
  if (await whileOpen(page, showConfirm)(text, { ok: t('充值') })) void whileOpen(page, open)(recharge, {});
  throw new Cancelled();
}

/**
 * Pays for one thing. `send` is `irreversible`, may refuse and isn't `quiet`; it goes again with what the answer wants agreed to,
 * such as a new price. After a lost reply the page finds out what is true. Who has left it only hears what the answer says.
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

/** Lets the user recharge so many yuan on the way to a payment; false while they haven't. */
export async function rechargeFirst(page: PageScope, type: string, payAmount: string): Promise<boolean> {
  await whileOpen(page, open)(recharge, { type, payAmount });
  const answer = await whileOpen(page, askEither)(t('您是否已完成充值？'), {
    cancel: `${t('充值遇到问题')}?`,
    ok: t('已完成充值'),
  });
  if (answer === false) await showCustomerService();
  return answer === true;
}

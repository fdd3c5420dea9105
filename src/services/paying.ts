import { asksToConfirm, needsRecharge, type ServerAnswer } from '#/api/replies';
import { Interrupted } from '#/base/failure';
import { t } from '#/base/texts';
import { open, own, type Place } from '#/navigation';
import { recharge } from '#/pages/funds/routes';
import { confirmed, orReload } from '#/state';
import { ask, askEither, said } from '#/ui';
import { showCustomerService } from './customer_service';

/** Without the money for something it offers to recharge, and ends the caller. Batches have that in their `OutcomeCard`. */
async function checkMoney<Answer extends ServerAnswer>(page: Place, answer: Answer): Promise<Answer> {
  if (!needsRecharge(answer) || page.closed.aborted) return answer;
  const text = said({ msg: answer.msg }, t('您的余额不足，请充值再继续操作，是否充值？'));
  if (await own(page, ask)(text, { ok: t('充值') })) void own(page, open)(recharge, {});
  throw new Interrupted();
}

/**
 * Pays for one thing. `send` is `binding`, may refuse and isn't `quiet`; it goes again with what the answer wants agreed to,
 * such as a new price. After a lost reply the page finds out what is true. Who has left it only hears what the answer says.
 *
 *     const buy = buyListing.with({ quiet: false, loading: '' });
 *     const { code, msg } = await payFor(this, (ty) => buy(id, price, digits(ty)), () => this.listing.refresh());
 */
export async function payFor<Answer extends ServerAnswer>(
  page: Place,
  send: (ty?: string) => Promise<Answer>,
  reload: () => unknown,
): Promise<Answer> {
  const answer = await confirmed<Answer>(
    (asked) => orReload(send(asked?.ty), reload),
    (asked) =>
      asked.code < 1 && asksToConfirm(asked) && !page.closed.aborted
        ? own(page, ask)(said(asked))
        : undefined,
  );
  return checkMoney(page, answer);
}

/** Lets the user recharge so many yuan on the way to a payment; false while they haven't. */
export async function rechargeFirst(page: Place, type: string, payAmount: string): Promise<boolean> {
  await own(page, open)(recharge, { type, payAmount });
  const answer = await own(page, askEither)(t('您是否已完成充值？'), {
    cancel: `${t('充值遇到问题')}?`,
    ok: t('已完成充值'),
  });
  if (answer === false) await showCustomerService();
  return answer === true;
}

import { asksToConfirm, needsRecharge, type ServerAnswer } from '#/api/replies';
import { Interrupted } from '#/base/failure';
import { t } from '#/base/texts';
import { open } from '#/navigation';
import { recharge } from '#/pages/funds/routes';
import { confirmed, orReload } from '#/state';
import { ask, askEither, said } from '#/ui';
import { showCustomerService } from './customer_service';

/** Without the money for something it offers to recharge, and ends the caller. Batches have that in their `OutcomeCard`. */
export async function checkMoney<Answer extends ServerAnswer>(answer: Answer): Promise<Answer> {
  if (!needsRecharge(answer)) return answer;
  const text = said({ msg: answer.msg }, t('您的余额不足，请充值再继续操作，是否充值？'));
  if (await ask(text, { ok: t('充值') })) void open(recharge, {});
  throw new Interrupted();
}

/**
 * Pays for one thing. `send` is `binding`, may refuse and isn't `quiet`; it goes again with what the answer wants agreed to,
 * such as a new price. After a lost reply the page finds out what is true.
 *
 *     const buy = buyListing.with({ quiet: false, loading: '' });
 *     const { code, msg } = await payFor((ty) => buy(id, price, digits(ty)), () => this.listing.refresh());
 */
export async function payFor<Answer extends ServerAnswer>(
  send: (ty?: string) => Promise<Answer>,
  reload: () => unknown,
): Promise<Answer> {
  const answer = await confirmed<Answer>(
    (asked) => orReload(send(asked?.ty), reload),
    (asked) => (asked.code < 1 && asksToConfirm(asked) ? ask(said(asked)) : undefined),
  );
  return checkMoney(answer);
}

/** Lets the user recharge so many yuan on the way to a payment; false while they haven't, or once that page is `left`. */
export async function rechargeFirst(type: string, payAmount: string, left: AbortSignal): Promise<boolean> {
  await open(recharge, { type, payAmount });
  if (left.aborted) return false;
  const answer = await askEither(t('您是否已完成充值？'), {
    cancel: `${t('充值遇到问题')}?`,
    ok: t('已完成充值'),
  });
  if (answer === false) await showCustomerService();
  return answer === true;
}

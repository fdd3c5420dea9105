import { reportAlipayPayment } from '#/api/account/bindings';
import {
  AlipayReceipt,
  ASKS_AGAIN,
  ASKS_FOR_PAYMENT,
  ASKS_FOR_TEMPLATE,
  getPushedDomains,
  type ReceivedPush,
  receivePushes,
} from '#/api/push/push';
import type { ServerAnswer } from '#/api/replies';
import { toDisplayDomain } from '#/base/domain_names';
import { Cancelled } from '#/base/failure';
import { t, tServer } from '#/base/i18n';
import { amountText, isAtLeast, parseAmount } from '#/base/money';
import { settings } from '#/base/settings';
import { open, type PageScope, whileOpen } from '#/navigation';
import { type Payment, payWithReceipt } from '#/platform/payment_plugin';
import { reloadIfUnknown, withConfirmation } from '#/state';
import { paidPushes } from '#/storage';
import {
  answerText,
  escapeHtml,
  inTone,
  requirePrice,
  showActionSheet,
  showAlert,
  showAnswer,
  showConfirm,
  toast,
} from '#/ui';
import { registrantTemplateAdd } from '../registrants/routes';

type Answer = Awaited<ReturnType<typeof receivePushes>>;
/** "1" clears the DNS records of the domains, "2" keeps them. */
type Clearing = '1' | '2';

/**
 * Accepts a push. The user first decides about the DNS records and confirms the price. Then the server can ask for
 * another confirmation or for a payment. Resolves to the result, and throws `Cancelled` if the user cancels.
 * If the server doesn't reply, the push may have been accepted, so `reload` is called. If the page is closed before the
 * reply comes, the server's message is only shown: no dialog asks for a confirmation, and no payment starts.
 */
export async function acceptPush(
  page: PageScope,
  { id, qian }: ReceivedPush,
  reload: () => unknown,
): Promise<'accepted' | 'refused' | Payment> {
  const question = t('该PUSH可能已经支付，正在等待处理。确定要重新支付吗？');
  if ((await mayBePaid(id)) && !(await whileOpen(page, showConfirm)(question))) throw new Cancelled();
  const clearing = await whileOpen(page, showActionSheet)<Clearing>(
    { '清空(推荐)': '1', 不清空: '2' },
    { title: t('确定接收该PUSH吗？是否清空原解析？') },
  );
  if (!clearing) throw new Cancelled();
  // Loads the current price: the sender may have changed it since the list was loaded.
  const now = await whileOpen(page, getPushedDomains.with({ loading: '' }))(id);
  const price = now?.qian ?? '';
  // The server can leave out the price of a free push. But if the list has shown a price, the current price must be
  // known. 0 counts as missing then: the question would name no amount, but the user would pay.
  if (isPriced(qian)) requirePrice(isPriced(price) ? price : undefined);
  if (!(await whileOpen(page, showConfirm)(questionOf(clearing, price)))) throw new Cancelled();

  const asksFor = (code: number, answer: Answer) => answer.code === code && !page.closeSignal.aborted;
  const answer = await withConfirmation<Answer>(
    (asked) => reloadIfUnknown(whileOpen(page, receivePushes)(id, clearing, { ty: asked?.ty }), reload),
    (asked) =>
      asksFor(ASKS_AGAIN, asked)
        ? whileOpen(page, showConfirm)(namingDomains(asked), { title: t('再次确认'), ok: t('确定接收') })
        : undefined,
  );
  if (asksFor(ASKS_FOR_PAYMENT, answer)) return payPush(String(id), answer.data || answer.alipay);
  if (asksFor(ASKS_FOR_TEMPLATE, answer)) {
    if (await whileOpen(page, showConfirm)(answerText(answer)))
      void whileOpen(page, open)(registrantTemplateAdd);
    return 'refused';
  }
  showAnswer(answer);
  return answer.code < 1 ? 'refused' : 'accepted';
}

const mayBePaid = async (...ids: readonly (number | string)[]): Promise<boolean> => {
  const paid = await paidPushes.all();
  return ids.some((id) => paid.some((push) => push.id === String(id)));
};

/**
 * Returns a warning if the user may have paid for one of these pushes, otherwise an empty text. The warning is needed
 * because the registrar may not know about the payment yet: the user could still refuse the push.
 */
export const paymentWarning = async (...ids: readonly number[]): Promise<string> =>
  (await mayBePaid(...ids)) ? t('该PUSH可能已经支付，正在等待处理。') : '';

const isPriced = (price: string): boolean => isAtLeast(parseAmount(price), 0.01);

function questionOf(clearing: Clearing, qian: string): string {
  return [
    t('确定接收该PUSH，并且'),
    `<b>${clearing === '1' ? t('【清空原解析】') : t('【不清空原解析】')}</b>`,
    t('吗？'),
    isPriced(qian) && `<br>${t('索要金额：')}${inTone('error', escapeHtml(`¥${amountText(qian)}`))}`,
    clearing === '2' &&
      `<br>${inTone('error', t('如果不清空解析，原解析网站有任何问题，需要自行承担责任！'))}`,
  ]
    .filter(Boolean)
    .join('');
}

const namingDomains = ({ msg, ymLs }: ServerAnswer): string =>
  [tServer(msg), ...ymLs.map((name) => escapeHtml(toDisplayDomain(name)))].join('<br>');

const ENDS: Readonly<Record<Payment, string>> = {
  paid: '支付成功',
  unknown: '正在处理中',
  failed: '支付失败',
};

/** Pays for a push. The server gets the receipt at once, even if the user leaves the result dialog open. */
async function payPush(id: string, order: string): Promise<Payment> {
  if (!order) {
    toast(t('支付失败'));
    return 'failed';
  }
  // The payment is stored before it starts, because the system can kill this app while the payment app is open.
  const mayBePaidBefore = await mayBePaid(id);
  if (!mayBePaidBefore) await paidPushes.keep({ id });
  const { end, receipt } = await payWithReceipt(order, settings.APP_SCHEME_ALIPAY);
  const proof = AlipayReceipt(receipt);
  if (end === 'failed' && !mayBePaidBefore) await paidPushes.forget(id);
  if (end === 'paid' && proof) await paidPushes.keep({ id, receipt: proof });
  const notice =
    end === 'paid' && proof && reportAlipayPayment.with({ quiet: true, signal: undefined })(proof);
  await Promise.allSettled([showAlert(t(ENDS[end])), notice]);
  return end;
}

import { getOfferNotice } from '#/api/contents';
import { t } from '#/base/i18n';
import { amountText } from '#/base/money';
import { app, open, whileOpen } from '#/navigation';
import { fundsHistory, recharge } from '#/pages/funds/routes';
import { offersMade } from '#/pages/offers/routes';
import { myDomains } from '#/pages/portfolio/routes';
import { knownAccounts, preferences } from '#/storage';
import { showAlert, showConfirm } from '#/ui';
import { PopupQueue } from './popup_queue';
import { isTabPageVisible } from './tab_page_opened';

/**
 * The pop-ups that the app opens by itself, such as reminders to pay. They open only above the main page, because they
 * would disturb the user on other pages. Each tab of the main page reloads the account when the tab becomes visible. This
 * requests the pop-ups that are still needed.
 */
export const accountPopups = new PopupQueue(isTabPageVisible);

/** Reminds the user to pay for domains that they have won. */
export const remindOfUnpaidDomains = (): Promise<void> =>
  accountPopups.enqueue(async () => {
    const text = t(
      "您有域名已抢注成功您已得标，但是由于您账户的余额不足，请尽快补款！<br>警告：根据预订规则，得标<font color='red'>3</font>天内未补齐款的账户，我们有权封锁您的账户以及域名。<br>忘记了？去看看我当前得标未付款的域名。",
    );
    if (await whileOpen(app, showConfirm)(text, { title: t('重要提示'), ok: t('去付款') }))
      void open(myDomains, 1);
  }, 'waitPay');

/** Tells the user that a part of a recharge can be used only after a verification. `amount` is this part in yuan. */
export const remindOfUnprovenRecharge = (amount: number): Promise<void> =>
  accountPopups.enqueue(() => {
    const text = t(
      "尊敬的用户，您好：<br><font color='#DB9000'>您有{amount}元需要您进行</font><a href='czyz'>充值验证</a><font color='#DB9000'>才能使用。</font>请您在验证期限内进行验证，否则款项将会自动原路退回。",
      { amount: amountText(amount) },
    );
    return showAlert(text, {
      title: t('重要提示'),
      ok: t('好的，我已知晓'),
      closesOnLink: true,
      onLink: () => open(fundsHistory, { index: 3 }),
    });
  }, 'chargeVerify');

/** Shows the server's notice about price offers. Each notice is shown only once. */
export const showOfferNotice = (): Promise<void> =>
  accountPopups.enqueue(async () => {
    const { data } = await getOfferNotice();
    if (!data?.nr || !isTabPageVisible()) return; // the user may have left the main page in the meantime
    const userId = (await knownAccounts.getCurrentAccount())?.user_id.trim();
    const key = `cache_key_kanjia_msg_last_shown_id${userId ? (`_${userId}` as const) : ''}` as const;
    const id = data.id.trim();
    if (id && id === preferences.getString(key).trim()) return;
    void showAlert(data.nr, { title: data.bt, ok: t('我知道了'), onLink: followNotice });
    if (id) void preferences.setString(key, id);
  }, 'kanjiaMsg');

function followNotice(address: string): void {
  if (address.includes('kanjia_post')) void open(offersMade);
  if (address.includes('chong')) void open(recharge, {});
}

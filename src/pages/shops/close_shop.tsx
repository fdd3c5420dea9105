import { getMyListings, takeOffSale } from '#/api/selling/sales';
import { endShop } from '#/api/shops/own_shop';
import { t } from '#/base/i18n';
import { open, type PageScope, whileOpen } from '#/navigation';
import { BatchRun, loadAllPages, perItem } from '#/state';
import {
  answerText,
  askText,
  Column,
  inTone,
  SafeHtml,
  showAnswer,
  showConfirm,
  Text,
  withBatchProgress,
  withLoading,
} from '#/ui';
import { myListings } from '../selling/routes';

/** The link to the user's listings, in the server's refusal to close the shop. */
const SALES = '/user/#/shop_list/fs=0';

/**
 * Closes the user's shop, and returns whether it is closed. All listings must be taken off sale first. If this fails
 * for some listings, the user can try again.
 */
export async function closeShop(page: PageScope): Promise<boolean> {
  const reason = await askText({
    kind: 'text',
    shape: 'dialog',
    title: t('重要提示'),
    about: (
      <Column gap={10}>
        <Text tone="error-text" bold>
          {t('注意：关闭签约店铺前，请您先核实账户下是否有待结算金额需要处理。')}
        </Text>
        <Text>
          {t(
            '签约店铺关闭后，签约入驻费用将不再退还；若该账户后续仍有签约店铺需求，请另付费进行签约。请确认是否关闭？如需关闭，请填写关店原因。',
          )}
        </Text>
      </Column>
    ),
    placeholder: t('请输入原因'),
    validate: (text) => (text.trim() ? undefined : t('请输入关闭店铺的原因')),
  });
  if (reason === undefined) return false;

  while (!page.closeSignal.aborted) {
    const answer = await whileOpen(page, endShop)(reason.trim());
    if (answer.code >= 1) {
      showAnswer(answer);
      return true;
    }
    if (!answer.msg.includes('出售') || !answer.msg.includes('下架')) {
      showAnswer(answer);
      return false;
    }
    if (!(await whileOpen(page, asksToTakeOff)(answerText(answer))) || !(await takeAllOff(page)))
      return false;
  }
  return false;
}

const asksToTakeOff = (why: string): Promise<boolean> =>
  showConfirm(why, {
    align: 'start',
    ok: t('一键全部下架'),
    closesOnLink: true,
    onLink: (address) => address === SALES && open(myListings, { data: 0 }),
  });

/**
 * Takes all listings off sale, one after another. Then shows the result and asks whether to close the shop. Returns the
 * user's decision, or true if there were no listings.
 */
async function takeAllOff(page: PageScope): Promise<boolean> {
  const all = loadAllPages(getMyListings, { status: 'ON_SELLING' as const }, page.closeSignal);
  const listings = await withLoading(t('正在获取正在出售的域名列表...'), all);
  const run = new BatchRun({
    items: listings.filter(({ id }) => id),
    send: perItem(({ id }, options) => takeOffSale.with(options)(id)),
    signal: page.closeSignal,
  });
  if (run.outcomes.length === 0) return true;
  await withBatchProgress(t('继续处理中'), run, (progress) =>
    t('继续处理中 当前进度 {percent}%，\n成功{good}个，失败{bad}个', { ...progress }),
  );
  const { outcomes, succeeded } = run;
  const counts = {
    count: outcomes.length,
    good: inTone('success-text', succeeded.length),
    bad: inTone('error-text', outcomes.length - succeeded.length),
  };
  const summary = t('下架处理完成，共{count}个域名，成功{good}个，失败{bad}个。您可以继续关闭店铺。', counts);
  return whileOpen(page, showConfirm)(<SafeHtml text={summary} />, { ok: t('关闭店铺') });
}

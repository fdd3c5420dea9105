import { doBuy } from '#/api/market/buying';
import { localAnswer, type RespBase } from '#/api/replies';
import { getOperateProtect } from '#/api/security/protection';
import { digits } from '#/base/record';
import { t } from '#/base/texts';
import { NotifyRefreshPageEvent } from '#/base/topics';
import { webLink } from '#/base/web_links';
import { open } from '#/navigation';
import { operateResult } from '#/pages/portfolio/routes';
import { BatchRun, each, type Outcome, state } from '#/state';
import { BuyListDao } from '#/storage';
import { Agree, ask, Column, coveredBatch, Marked, toast } from '#/ui';

// --- Asking ---

class Consent {
  @state accessor given = false;

  check(): boolean {
    if (!this.given) toast(t('请先阅读并同意《一口价域名在线交易服务协议》和《一口价域名在线交易规则》'));
    return this.given;
  }
}

/** Says before domains are bought that nothing can be taken back; true once the user has agreed to the terms. */
export function showAgree(): Promise<boolean> {
  const consent = new Consent();
  return ask(<PurchaseNotice consent={consent} />, {
    title: t('您确定要批量购买这些域名吗？'),
    onOk: () => consent.check(),
  });
}

const PurchaseNotice = ({ consent }: { readonly consent: Consent }) => (
  <Column gap={12}>
    <Marked
      text={t(
        '注意：域名购买后系统会自动把域名转移给您，无需卖家再次确认，请务必购买前，再次确认各类信息，一旦买了无法反悔，请慎重操作！',
      )}
      marks={[{ text: t('注意：'), tone: 'error' }]}
      tone="subtitle"
    />
    <Agree
      on={consent.given}
      onTap={() => (consent.given = !consent.given)}
      to={[
        { text: t('《一口价域名在线交易服务协议》'), url: webLink('fixedPriceDealProtocolLink') },
        { text: t('《一口价域名在线交易规则》'), url: webLink('fixedPriceDealRuleLink') },
      ]}
      and={t('与')}
    />
  </Column>
);

// --- Buying ---

/** A listing to be bought for `qian`; `ty` agrees to what an earlier answer has asked. */
interface FixedPriceBuyParams {
  readonly id: string;
  readonly ym: string;
  readonly qian: string;
  readonly ty?: string;
}

type Bought = Outcome<FixedPriceBuyParams, RespBase>;

/** Buys listings, each by a request of its own, and shows what became of every one. */
export async function toFixedPriceBatchBuy(items: readonly FixedPriceBuyParams[]): Promise<void> {
  await getOperateProtect();
  const run = new BatchRun<FixedPriceBuyParams, RespBase>({
    items,
    send: each(({ id, qian, ty }) => doBuy(id, qian, digits(ty))),
    succeeded: ({ code }) => code === 1,
    together: 25,
  });
  try {
    await coveredBatch(t('批量购买中...'), run);
  } finally {
    await clearBuyList(run.succeeded);
    const known = run.outcomes.filter((outcome) => outcome.state !== 'unknown');
    void open(operateResult, {
      type: 'fixedPrice',
      list: known.map(answerOf),
      unknown: run.unknown.map(answerOf),
    });
  }
}

/** What is said of an item, with all that it takes to buy it after all. */
function answerOf({ item, state: now, result, failure }: Bought): RespBase {
  const why = failure?.message || (now === 'unknown' ? t('结果未知') : t('未提交'));
  const answer = result ?? localAnswer(why);
  return {
    ...answer,
    id: answer.id || item.id,
    ym: answer.ym || item.ym,
    qian: answer.qian || item.qian,
  };
}

async function clearBuyList(bought: readonly Bought[]): Promise<void> {
  if (bought.length === 0) return;
  await Promise.all(bought.map(({ item, result }) => BuyListDao.delete(result?.id || item.id)));
  NotifyRefreshPageEvent.send({ DPAllDomainsLogic: true, DpBuyListVm: true });
}

import { buyListing, type ListingToBuy } from '#/api/market/buying';
import { asksToConfirm, canBuyAtOnce, type ServerAnswer } from '#/api/replies';
import { eachOnce } from '#/base/each_once';
import { amountOf } from '#/base/money';
import { digits } from '#/base/record';
import { t } from '#/base/texts';
import { myDomainsChanged } from '#/base/topics';
import { open, page, PageLogic } from '#/navigation';
import { purchaseList } from '#/services/purchase_list';
import { BatchRun, derived, each, type Outcome } from '#/state';
import { storedPurchaseList } from '#/storage';
import { ask, Button, OutcomeCard, ResultPage } from '#/ui';
import type { BuyResultParams } from './params';
import { buyConfirm, myBought } from './routes';

type Purchase = Outcome<ListingToBuy, ServerAnswer>;

export class BuyResultLogic extends PageLogic<BuyResultParams> {
  /** Whoever is signed in when an answer comes: it is this user's list that it shortens. */
  private readonly buyer = storedPurchaseList.currentUid();
  readonly run = new BatchRun<ListingToBuy, ServerAnswer>({
    items: eachOnce(this.args.list, ({ id }) => id),
    // Another price than the one that was seen is paid only by the button below it.
    send: each(async ({ id, qian }, asked) => {
      const agreed = asked && asksToConfirm(asked) ? asked : undefined;
      const answer = await buyListing(id, agreed?.qian || qian, digits(agreed?.ty));
      if (answer.code === 1) void this.buyer.then((uid) => purchaseList.bought(uid, id));
      return answer;
    }),
    together: 10,
    until: this.closed,
    order: buyListing,
    goesOn: true,
    report: (run) => {
      if (run.succeeded.length + run.unknown.length > 0) myDomainsChanged.send();
    },
  });

  /** Those whose answer asks whether the user agrees. */
  @derived get asking(): readonly Purchase[] {
    return this.run.unsettled.filter(({ result }) => result && asksToConfirm(result));
  }
  @derived get direct(): readonly Purchase[] {
    return this.run.unsettled.filter(({ result }) => result && canBuyAtOnce(result));
  }

  override opened(): Promise<void> {
    return this.run.send();
  }

  buyAgain(...purchases: readonly Purchase[]): Promise<unknown> {
    return this.own(open)(buyConfirm, { list: purchases.map(({ item }) => item.id), key: 'id', mode: '' });
  }
}

/** The price that the answer asks for, unless the user has seen it before. */
function otherPrice({ item, result }: Purchase): string | undefined {
  if (!result?.qian || !asksToConfirm(result) || amountOf(result.qian) === amountOf(item.qian))
    return undefined;
  return `${t('购买价格')}：￥${result.qian}`;
}

/** Buys what the user has confirmed, each listing by a request of its own. */
export default page(BuyResultLogic, function BuyResultPage({ logic }) {
  const { run, asking, direct } = logic;
  return (
    <ResultPage
      title={t('购买结果')}
      of={run}
      action={{ text: t('已购买的域名'), onTap: () => open(myBought) }}
      row={(purchase, { onRetry, onDelete }) => (
        <OutcomeCard
          of={purchase}
          domain={purchase.item.ym}
          about={otherPrice(purchase)}
          charge={false}
          onRetry={onRetry}
          onDelete={async () => (await ask(t('是否确定删除此条数据？'))) && onDelete()}
          onDirectBuy={() => logic.buyAgain(purchase)}
        />
      )}
      bottom={
        asking.length + direct.length > 0 ? (
          <>
            {asking.length > 0 && (
              <Button wide onTap={() => run.sendAgain(...asking)}>
                {t('一键批量确认')}
              </Button>
            )}
            {direct.length > 0 && (
              <Button wide onTap={() => logic.buyAgain(...direct)}>
                {t('一键批量购买')}
              </Button>
            )}
          </>
        ) : undefined
      }
    />
  );
});

import { buyListing, type ListingToBuy, withPrice } from '#/api/market/buying';
import { asksToConfirm, canBuyAtOnce, type ServerAnswer } from '#/api/replies';
import { t } from '#/base/i18n';
import { digits } from '#/base/record';
import { myDomainsChanged } from '#/base/topics';
import { uniqueByDomain } from '#/base/unique_by_domain';
import { open, page, PageLogic } from '#/navigation';
import { purchaseList } from '#/services/purchase_list';
import { BatchRun, derived, type Outcome, perItem } from '#/state';
import { storedPurchaseList } from '#/storage';
import { Amount, Button, OutcomeCard, ResultPage, showConfirm } from '#/ui';
import type { BuyResultParams } from './params';
import { purchaseOf } from './params';
import { buyConfirm, myBought } from './routes';

type Purchase = Outcome<ListingToBuy, ServerAnswer>;

export class BuyResultLogic extends PageLogic<BuyResultParams> {
  /**
   * The account that buys the listings. Bought listings are removed from the purchase list of this account, even if
   * another account has signed in meanwhile.
   */
  private readonly buyer = storedPurchaseList.currentUid();
  readonly run = new BatchRun<ListingToBuy, ServerAnswer>({
    items: uniqueByDomain(this.args.list, ({ id }) => id),
    // A changed price is only paid after the user has seen and confirmed it in the list of results.
    send: perItem(async ({ id, qian }, options, asked) => {
      const agreed = asked && asksToConfirm(asked) ? asked : undefined;
      const answer = await withPrice(
        await buyListing.with(options)(id, agreed?.qian ?? qian, digits(agreed?.ty)),
        id,
      );
      if (answer.code === 1) void this.buyer.then((uid) => purchaseList.bought(uid, id));
      return answer;
    }),
    concurrency: 10,
    signal: this.closeSignal,
    idempotentCall: buyListing,
    keepAlive: true,
    changes: [myDomainsChanged],
  });

  /** The purchases whose reply asks the user to confirm something, such as a new price. */
  @derived get asking(): readonly Purchase[] {
    return this.run.repeatable.filter(({ result }) => result && asksToConfirm(result));
  }
  @derived get direct(): readonly Purchase[] {
    return this.run.repeatable.filter(({ result }) => result && canBuyAtOnce(result));
  }

  override onOpen(): Promise<void> {
    return this.run.send();
  }

  buyAgain(...purchases: readonly Purchase[]): Promise<unknown> {
    return this.open(buyConfirm, purchaseOf(purchases.map(({ item }) => item)));
  }
}

/** The price that the user has to confirm. Shows nothing if there is none. */
const priceToConfirm = ({ result }: Purchase) =>
  result?.qian &&
  asksToConfirm(result) && (
    <>
      {t('购买价格')}：<Amount value={result.qian} />
    </>
  );

/** Buys the confirmed listings, with one request for each, and shows the results. */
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
          about={priceToConfirm(purchase)}
          charge={false}
          onRetry={onRetry}
          onDelete={async () => (await showConfirm(t('是否确定删除此条数据？'))) && onDelete()}
          onDirectBuy={() => logic.buyAgain(purchase)}
        />
      )}
      bottom={
        asking.length + direct.length > 0 ? (
          <>
            {asking.length > 0 && (
              <Button wide onTap={() => run.retry(...asking)}>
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

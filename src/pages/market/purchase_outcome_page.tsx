import { t, tServer } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { trackEvent } from '#/services/analytics';
import { BatchSummary, Button, Card, Column, DomainName, htmlToText, Link, Page, Row, Text } from '#/ui';
import { reminderAdd } from '../backorders/routes';
import { recharge } from '../funds/routes';
import type { PurchaseOutcomeParams } from './params';
import { myBought } from './routes';

type Bought = PurchaseOutcomeParams['list'][number];

export class PurchaseOutcomeLogic extends PageLogic<PurchaseOutcomeParams> {
  readonly good = this.args.list.filter(({ code }) => code === 1).length;
  readonly bad = this.args.list.length - this.good;

  override onOpen(): void {
    const { length: totalCount } = this.args.list;
    if (totalCount > 0)
      trackEvent('domain_ykj_buy', { totalCount, successCount: this.good, failCount: this.bad });
  }
}

/** Shows the results of purchases that were made outside the app. */
export default page(PurchaseOutcomeLogic, function PurchaseOutcomePage({ logic }) {
  const { list } = logic.args;
  return (
    <Page
      title={t('购买结果')}
      action={{ text: t('查看'), onTap: () => open(myBought) }}
      bottom={
        <>
          <Button variant="outline" wide onTap={() => logic.close()}>
            {t('继续购买')}
          </Button>
          <Button wide onTap={() => open(myBought)}>
            {t('已购买的域名')}
          </Button>
        </>
      }
    >
      <BatchSummary all={list.length} good={logic.good} bad={logic.bad} />
      {list.map((bought, at) => (
        <Card key={at}>
          <Column gap={4}>
            <DomainName name={bought.ym} selectable />
            <Row gap={8} wrap>
              <Text size={13} tone={bought.code === 1 ? 'success-text' : 'error-text'}>
                {tServer(htmlToText(bought.msg))}
              </Text>
              <Next of={bought} />
            </Row>
          </Column>
        </Card>
      ))}
    </Page>
  );
});

function Next({ of: { code, ym } }: { readonly of: Bought }) {
  if (code === -201) return <NextLink text={t('添加提醒')} onTap={() => open(reminderAdd, [ym])} />;
  if (code === -110 || code === -101)
    return <NextLink text={t('立即充值')} onTap={() => open(recharge, {})} />;
  return null;
}

const NextLink = ({ text, onTap }: { readonly text: string; readonly onTap: () => unknown }) => (
  <Text size={13}>
    <Link underlined onTap={onTap}>
      {text}
    </Link>
  </Text>
);

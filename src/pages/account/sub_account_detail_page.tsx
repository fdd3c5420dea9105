/*
 * Shows the figures of one account in the group, chosen by the id in the link. The logic turns
 * that id into a request, and the page lays out the reply in two cards, one for money and points
 * and one for domain counts. Two small helpers at the end give the figures a common look.
 */
import { getSubAccountDetail } from '#/api/account/sub_accounts';
import { t } from '#/base/i18n';
import { amountText } from '#/base/money';
import type { Infer } from '#/base/record';
import { page, PageLogic } from '#/navigation';
import { Resource } from '#/state';
import { Amount, Card, NoData, Page, ResourceView, Statistics, Text } from '#/ui';
import type { SubAccountDetailParams } from './params';

export class SubAccountDetailLogic extends PageLogic<Infer<typeof SubAccountDetailParams>> {
  /** The id of the account. Empty if a link without an id has opened the page. */
  readonly uid = this.args.uid;
  /**
   * The loader reads `uid` when it runs, and hands the options of the resource on to the request.
   */
  readonly detail = new Resource({ load: (options) => getSubAccountDetail.with(options)(this.uid) });
}

/** The balance and the number of domains of one account in the user's account group. */
export default page(SubAccountDetailLogic, function SubAccountDetailPage({ logic }) {
  // The id is checked before the resource view is rendered, so a link without an id leads to
  // NoData and not to the figures of a request that names no account.
  return (
    <Page title={t('账户：') + logic.uid}>
      {logic.uid ? (
        <ResourceView of={logic.detail}>
          {({ zqian, kqian, dqian, jf, kjsqian, ymsl }) => (
            <>
              <Card title={t('账户余额')}>
                <Statistics
                  of={[
                    { name: t('总余额'), value: money(zqian) },
                    { name: t('可用余额'), value: money(kqian, true) },
                    { name: t('冻结'), value: money(dqian) },
                    { name: t('积分'), value: count(amountText(jf), { unit: '' }) },
                    { name: t('待结算'), value: money(kjsqian) },
                  ]}
                />
              </Card>
              <Card title={t('域名数量')}>
                <Statistics
                  of={[
                    { name: t('域名总数'), value: count(ymsl.wdym) },
                    { name: t('待付款'), value: count(ymsl.dfk, { strong: true }) },
                    { name: t('预订中'), value: count(ymsl.ydz) },
                    { name: t('竞价中'), value: count(ymsl.jjz, { strong: true }) },
                    { name: t('即将到期'), value: count(ymsl.jjdq, { strong: true }) },
                    { name: t('出售中'), value: count(ymsl.csz) },
                  ]}
                />
              </Card>
            </>
          )}
        </ResourceView>
      ) : (
        <NoData />
      )}
    </Page>
  );
});

/**
 * The component calls `money` and `count` while it renders. By then the module has run, so both
 * constants can be declared below the page.
 */
const money = (value: string, strong = false) => (
  <Amount value={value} size={20} unit="元" tone={strong ? 'amount' : 'title'} />
);

/**
 * Takes text as well as numbers, because the points have already been formatted by amountText. The
 * default unit is worked out inside the call, so `t` runs at each rendering and not once at module
 * load.
 */
const count = (value: number | string, { unit = t('个'), strong = false } = {}) => (
  <Text size={20} bold font="figures" tone={strong ? 'error' : 'title'}>
    {value} <Text size={12}>{unit}</Text>
  </Text>
);

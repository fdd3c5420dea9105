import { getSubAccountDetail } from '#/api/account/sub_accounts';
import type { Of } from '#/base/record';
import { t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { Loaded } from '#/state';
import { Amount, Card, Figures, LoadedView, NoData, Page, Text } from '#/ui';
import type { SubAccountDetailParams } from './params';

export class SubAccountDetailLogic extends PageLogic<Of<typeof SubAccountDetailParams> | undefined> {
  /** A link may name none. */
  readonly uid = this.args?.uid ?? '';
  readonly detail = new Loaded({ load: (manner) => getSubAccountDetail.with(manner)(this.uid) });
}

/** The money and the domains of one member of the user's group. */
export default page(SubAccountDetailLogic, function SubAccountDetailPage({ logic }) {
  return (
    <Page title={t('账户：') + logic.uid}>
      {logic.uid ? (
        <LoadedView of={logic.detail}>
          {({ zqian, kqian, dqian, jf, kjsqian, ymsl }) => (
            <>
              <Card title={t('账户余额')}>
                <Figures
                  of={[
                    { name: t('总余额'), value: money(zqian) },
                    { name: t('可用余额'), value: money(kqian, true) },
                    { name: t('冻结'), value: money(dqian) },
                    { name: t('积分'), value: count(jf, { unit: '' }) },
                    { name: t('待结算'), value: money(kjsqian) },
                  ]}
                />
              </Card>
              <Card title={t('域名数量')}>
                <Figures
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
        </LoadedView>
      ) : (
        <NoData />
      )}
    </Page>
  );
});

const money = (value: string, strong = false) => (
  <Amount value={value} size={20} unit="元" tone={strong ? 'amount' : 'title'} />
);

const count = (value: number | string, { unit = t('个'), strong = false } = {}) => (
  <Text size={20} bold face="figures" tone={strong ? 'error' : 'title'}>
    {value} <Text size={12}>{unit}</Text>
  </Text>
);

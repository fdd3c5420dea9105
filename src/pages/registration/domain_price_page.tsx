import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { List, Page, PriceRow } from '#/ui';
import { priceList, SuffixPriceRow } from './price_list';

class DomainPriceLogic extends PageLogic {
  readonly prices = priceList();
}

export default page(DomainPriceLogic, function DomainPricePage({ logic }) {
  return (
    <Page title={t('域名价格')}>
      <PriceRow head cells={[t('域名类型'), t('注册价'), t('续费价'), t('转入价')]} />
      <List kind="rows" of={logic.prices} row={(price) => <SuffixPriceRow of={logic.prices} row={price} />} />
    </Page>
  );
});

import type { DomainPmProcessListData } from '#/api/auction_releases/releases';
import { t } from '#/base/texts';
import { page } from '#/navigation';
import { OutcomeCard, ResultPage } from '#/ui';
import { ReleaseResultLogic } from './release_table';

export class AuctionReleaseLowerSavePriceResultLogic extends ReleaseResultLogic<DomainPmProcessListData> {}

/** Sends the new prices. Nothing is sent again from here: what was refused waits in its table. */
export default page(
  AuctionReleaseLowerSavePriceResultLogic,
  function AuctionReleaseLowerSavePriceResultPage({ logic }) {
    return (
      <ResultPage
        title={t('降低保留价结果')}
        of={logic.args}
        totals="words"
        row={(outcome) => <OutcomeCard of={outcome} domain={outcome.item.ym} compact />}
        bottom={false}
      />
    );
  },
);

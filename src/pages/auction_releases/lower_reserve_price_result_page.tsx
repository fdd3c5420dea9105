import type { Release } from '#/api/auction_releases/releases';
import { t } from '#/base/i18n';
import { page } from '#/navigation';
import { OutcomeCard, ResultPage } from '#/ui';
import { ReleaseRunLogic } from './release_table';

export class LowerReservePriceResultLogic extends ReleaseRunLogic<Release> {}

/** Sends the new prices. Nothing is sent again from here: what was refused waits in its table. */
export default page(LowerReservePriceResultLogic, function LowerReservePriceResultPage({ logic }) {
  return (
    <ResultPage
      title={t('降低保留价结果')}
      of={logic.args}
      totals="words"
      singleList
      row={(outcome) => <OutcomeCard of={outcome} domain={outcome.item.ym} compact />}
      bottom={false}
    />
  );
});

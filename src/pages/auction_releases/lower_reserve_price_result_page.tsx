import type { Release } from '#/api/auction_releases/releases';
import { t } from '#/base/i18n';
import { page } from '#/navigation';
import { OutcomeCard, ResultPage } from '#/ui';
import { ReleaseRunLogic } from './release_table';

export class LowerReservePriceResultLogic extends ReleaseRunLogic<Release> {}

/**
 * Sends the new reserve prices and shows the results. The page has no retry button: rejected rows stay in the table of
 * the previous page.
 */
export default page(LowerReservePriceResultLogic, function LowerReservePriceResultPage({ logic }) {
  return (
    <ResultPage
      title={t('降低保留价结果')}
      of={logic.run}
      totals="words"
      singleList
      row={(outcome) => <OutcomeCard of={outcome} domain={outcome.item.ym} compact />}
      bottom={false}
    />
  );
});

import { doKanjiaPay } from '#/api/offers';
import { t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { OutcomeCard, ResultPage } from '#/ui';
import { offeredBy } from './offer_list';
import { offerRun } from './offer_run';
import type { KanjiaSendBatchPayPageParams } from './params';

export class KanjiaSendBatchPayResultLogic extends PageLogic<KanjiaSendBatchPayPageParams> {
  /** What an answer asks is agreed to by the button below it. */
  readonly run = offerRun(
    this.args.list,
    ({ id }, asked) => doKanjiaPay.with({ quiet: true })(id, asked?.ty),
    this.closed,
  );

  override opened(): Promise<void> {
    return this.run.send();
  }
}

/** Pays for offers that were agreed to, one after another. */
export default page(KanjiaSendBatchPayResultLogic, function KanjiaSendBatchPayResultPage({ logic }) {
  return (
    <ResultPage
      title={t('批量支付')}
      of={logic.run}
      totals="cells"
      row={(outcome, taps) => (
        <OutcomeCard
          of={outcome}
          domain={outcome.item.ym}
          about={offeredBy('sent', outcome.item)}
          charge={false}
          {...taps}
        />
      )}
    />
  );
});

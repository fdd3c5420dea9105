import { doKanjiaRecv } from '#/api/offers';
import { t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { OutcomeCard, ResultPage } from '#/ui';
import { offeredBy } from './offer_list';
import { offerRun } from './offer_run';
import type { KanjiaRecvBatchResultPageParams } from './params';

export class KanjiaRecvBatchResultLogic extends PageLogic<KanjiaRecvBatchResultPageParams> {
  readonly run = offerRun(
    this.args.list,
    ({ id, expectedPrice = '' }) =>
      doKanjiaRecv.with({ quiet: true, mayRefuse: true })(
        id,
        this.args.isAgree ? { tongyi: '1' } : { yxqian: expectedPrice },
      ),
    this.closed,
  );

  override opened(): Promise<void> {
    return this.run.send();
  }
}

/** Agrees to offers or refuses them, one after another. */
export default page(KanjiaRecvBatchResultLogic, function KanjiaRecvBatchResultPage({ logic }) {
  return (
    <ResultPage
      title={logic.args.isAgree ? t('批量同意结果') : t('批量拒绝结果')}
      of={logic.run}
      totals="cells"
      row={(outcome, taps) => (
        <OutcomeCard
          of={outcome}
          domain={outcome.item.ym}
          about={offeredBy('received', outcome.item)}
          charge={false}
          {...taps}
        />
      )}
    />
  );
});

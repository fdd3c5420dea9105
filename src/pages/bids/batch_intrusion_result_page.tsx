import { doChujia } from '#/api/auctions/auctions';
import { isCrSuccess, type RespBase } from '#/api/replies';
import { t } from '#/base/texts';
import { MyBiddingTabChangeEvent } from '#/base/topics';
import { page, PageLogic, popToName } from '#/navigation';
import { BatchRun, each } from '#/state';
import { OutcomeCard, ResultPage } from '#/ui';
import { dbAllDomains } from '../auctions/routes';
import type { DBBatchIntrusionPageParams } from './params';

/** Buys the right to bid in the auctions that the page before has asked about, one after another. */
export class BatchIntrusionResultLogic extends PageLogic<DBBatchIntrusionPageParams> {
  readonly run = new BatchRun<DBBatchIntrusionPageParams['list'][number], RespBase>({
    items: this.args.list,
    send: each(async ({ id }) => {
      const answer = await doChujia.with({ quiet: true })(id, '1', { fs: '2' });
      // Whatever its code says, this alone means that the user is in.
      return isCrSuccess(answer) && answer.code < 1 ? { ...answer, code: 1, msg: t('闯入成功') } : answer;
    }),
    until: this.closed,
    report: () => MyBiddingTabChangeEvent.send(),
  });

  override opened(): Promise<void> {
    return this.run.send();
  }
}

export default page(BatchIntrusionResultLogic, function BatchIntrusionResultPage({ logic }) {
  return (
    <ResultPage
      title={t('批量闯入结果')}
      of={logic.run}
      action={{ text: t('竞价列表'), onTap: () => popToName(dbAllDomains) }}
      row={(outcome, taps) => <OutcomeCard of={outcome} domain={outcome.item.ym} charge={false} {...taps} />}
    />
  );
});

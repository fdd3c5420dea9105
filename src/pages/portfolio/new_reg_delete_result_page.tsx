/*
 * Starts a batch of `doDelNewRegDomain` calls when the page opens, one for each domain in the
 * argument, and draws the outcomes from the shared `BatchRun`.
 */
import { doDelNewRegDomain } from '#/api/registration';
import type { RespBase } from '#/api/replies';
import { t } from '#/base/texts';
import { NotifyMyDomainEvent } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { BatchRun, each } from '#/state';
import { OutcomeCard, ResultPage } from '#/ui';

export class NewRegDomainDeleteResultLogic extends PageLogic<readonly string[]> {
  readonly run = new BatchRun<string, RespBase>({
    items: this.args,
    send: each((domain) => doDelNewRegDomain(domain)),
    // Only code 1 counts as a success. A reply with code 0 or 2 is a refusal, even though it
    // arrived without an error.
    succeeded: ({ code }) => code === 1,
    until: this.closed,
    report: () => NotifyMyDomainEvent.send(),
  });

  /**
   * The user isn't asked again here, so the question belongs before this page.
   */
  override opened(): Promise<void> {
    return this.run.send();
  }
}

/** Gives new domains back, one after another. What was refused is not sent again. */
export default page(NewRegDomainDeleteResultLogic, function NewRegDomainDeleteResultPage({ logic }) {
  return (
    <ResultPage
      title={t('新注期删除结果')}
      of={logic.run}
      row={(outcome) => <OutcomeCard of={outcome} domain={outcome.item} waiting={t('正在提交中')} compact />}
      bottom={false}
    />
  );
});

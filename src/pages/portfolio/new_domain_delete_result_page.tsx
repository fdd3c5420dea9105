/*
 * Sends the return requests for the domains that it gets as its argument and shows one outcome
 * card for each. The `BatchRun` holds the progress, and the page only draws it.
 */
import { returnNewDomain } from '#/api/registration';
import type { ServerAnswer } from '#/api/replies';
import { t } from '#/base/i18n';
import { myDomainsChanged } from '#/base/topics';
import { page, PageLogic } from '#/navigation';
import { BatchRun, perItem } from '#/state';
import { OutcomeCard, ResultPage } from '#/ui';

export class NewDomainDeleteResultLogic extends PageLogic<readonly string[]> {
  /**
   * `myDomainsChanged` is a topic on which the domain list reloads, so returned domains don't
   * linger there.
   */
  readonly run = new BatchRun<string, ServerAnswer>({
    items: this.args,
    send: perItem((domain, options) => returnNewDomain.with(options)(domain)),
    idempotentCall: returnNewDomain,
    signal: this.closeSignal,
    changes: [myDomainsChanged],
  });

  /**
   * Opening the page already sends the requests, so the user has to confirm before coming here.
   */
  override onOpen(): Promise<void> {
    return this.run.send();
  }
}

/** Returns new domains to the registry, one after another. There is no button to retry refused domains. */
export default page(NewDomainDeleteResultLogic, function NewDomainDeleteResultPage({ logic }) {
  return (
    <ResultPage
      title={t('新注期删除结果')}
      of={logic.run}
      row={(outcome) => <OutcomeCard of={outcome} domain={outcome.item} waiting={t('正在提交中')} compact />}
      bottom={false}
    />
  );
});

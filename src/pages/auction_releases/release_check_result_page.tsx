/*
 * Checks the domains received as page arguments and lists an outcome for each. Opening the page
 * starts the batch, which the page's `closeSignal` can abort. Once the batch has stopped running,
 * the user can copy the accepted domains or retry those without a result.
 */
import { checkReleasable } from '#/api/auction_releases/releases';
import type { ServerAnswer } from '#/api/replies';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { BatchRun, perItem } from '#/state';
import { Button, copyToClipboard, OutcomeCard, ResultPage } from '#/ui';

export class ReleaseCheckResultLogic extends PageLogic<readonly string[]> {
  readonly run = new BatchRun<string, ServerAnswer>({
    items: this.args,
    send: perItem((domain) => checkReleasable.with({ signal: this.closeSignal, canRetry: true })(domain)),
    // Only code 1 puts a domain into `succeeded`, and so into the copied text.
    isSuccess: ({ code }) => code === 1,
    signal: this.closeSignal,
    isReadOnly: true,
  });

  override onOpen(): Promise<void> {
    return this.run.send();
  }

  async copySuccessList(): Promise<void> {
    await copyToClipboard(
      this.run.succeeded.map(({ item }) => item).join('\n'),
      t('内容已复制，您可以去粘贴了！'),
    );
  }
}

/** Shows for each domain whether it can be sold by release auction. */
export default page(ReleaseCheckResultLogic, function ReleaseCheckResultPage({ logic }) {
  const { run } = logic;
  // An outcome with a result has been answered, even if the answer was a refusal. So the retry
  // button covers only domains that got no answer.
  const unanswered = run.outcomes.filter(({ result }) => !result);
  return (
    <ResultPage
      title={t('域名发布检测结果')}
      of={run}
      action={run.isRunning ? undefined : { text: t('复制成功域名'), onTap: () => logic.copySuccessList() }}
      row={(outcome) => <OutcomeCard of={outcome} domain={outcome.item} waiting={t('正在提交中')} compact />}
      bottom={
        unanswered.length > 0 && (
          <Button wide onTap={() => run.retry(...unanswered)}>
            {t('批量重试')}
          </Button>
        )
      }
    />
  );
});

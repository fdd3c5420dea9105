/*
 * Sends the confirmed transfers as soon as the page opens and shows the outcome for each domain.
 * The batch run passes groups of entries to `send`, which makes one request per group and assigns
 * the answers to the lines again. The cards then offer further steps, such as real-name
 * certification or registration, if an answer calls for them.
 */
import { matchAnswers, needsRealName, needsRegistration, type ServerAnswer } from '#/api/replies';
import { sendTransfersIn } from '#/api/transfers/in';
import { t } from '#/base/i18n';
import { open, page, PageLogic } from '#/navigation';
import { BatchRun } from '#/state';
import { OutcomeCard, ResultPage } from '#/ui';
import { certificationAdd } from '../certification/routes';
import { batchRegister } from '../registration/routes';
import type { TransferInResultParams } from './params';
import { transferInList } from './routes';

export class TransferInResultLogic extends PageLogic<TransferInResultParams> {
  /**
   * `item.ym` is the line with the code, and `item.yijia` is the price from the check page.
   */
  readonly run = new BatchRun<TransferInResultParams['list'][number], ServerAnswer>({
    items: this.args.list,
    send: async (group, options) => {
      // Lines and prices are separate arrays in the same order, so position 2 in one belongs to
      // position 2 in the other. Filtering or sorting just one of them would pair a domain with a
      // wrong price.
      const lines = group.map(({ ym }) => ym);
      const agreed = group.map(({ yijia }) => yijia);
      return matchAnswers(lines, await sendTransfersIn.with(options)(lines, this.args.remark, agreed));
    },
    idempotentCall: sendTransfersIn,
    signal: this.closeSignal,
  });

  /**
   * No further question is asked, because the user has already confirmed on the check page.
   */
  override onOpen(): Promise<void> {
    return this.run.send();
  }
}

/**
 * Transfers the domains that were selected on the check page. There is no retry button, because a domain could be paid
 * for twice.
 */
export default page(TransferInResultLogic, function TransferInResultPage({ logic: { run } }) {
  return (
    <ResultPage
      title={t('域名转入结果')}
      of={run}
      action={run.isRunning ? undefined : { text: t('转入列表'), onTap: () => open(transferInList) }}
      row={(outcome) => {
        // `result` is missing while a domain is waiting for its answer, so the links below test it
        // first.
        const { item, result } = outcome;
        // The line still contains the transfer code. Only the part before the bar is displayed and
        // passed on, so "abc.com|123456" appears as "abc.com".
        const domain = item.ym.split('|')[0]!;
        return (
          <OutcomeCard
            of={outcome}
            domain={domain}
            compact
            charge
            waiting={t('正在提交中')}
            links={
              result && [
                needsRealName(result) && { text: t('立即认证'), onTap: () => open(certificationAdd, {}) },
                needsRegistration(result) && {
                  text: t('立即注册'),
                  // Only this card's domain is passed on, not the whole group.
                  onTap: () => open(batchRegister, { domains: [domain], isCartEnter: false }),
                },
              ]
            }
          />
        );
      }}
      bottom={false}
    />
  );
});

/*
 * Shows the finished run that the add page passes as the argument, with one card for each outcome.
 * The handlers from `ResultPage` are handed on to the cards.
 */
import type { ServerAnswer } from '#/api/replies';
import { t } from '#/base/i18n';
import { openInPlaceOf, page, PageLogic } from '#/navigation';
import type { BatchRun } from '#/state';
import { OutcomeCard, ResultPage } from '#/ui';
import { reminderAddResult, reminderList } from './routes';

/** Shows the result for each domain. The user can send rejected domains again. */
export default page(
  PageLogic<BatchRun<string, ServerAnswer>>,
  function ReminderAddResultPage({ logic: { args: run } }) {
    return (
      <ResultPage
        title={t('添加提醒') + t('结果')}
        action={{
          text: t('查看'),
          // Opens the reminder list in place of this result page, so going back doesn't return to
          // old results.
          onTap: () => openInPlaceOf([reminderAddResult], reminderList),
        }}
        of={run}
        row={(outcome, handlers) => <OutcomeCard of={outcome} domain={outcome.item} {...handlers} />}
      />
    );
  },
);

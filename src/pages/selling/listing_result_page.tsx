import { editRemark } from '#/api/portfolio/remarks';
import { type Answered, localAnswer, matchAnswers, type ServerAnswer } from '#/api/replies';
import { type ListingDraft, publishListings, updateListings } from '#/api/selling/publish';
import { deleteListing, putOnSale, takeOffSale } from '#/api/selling/sales';
import { Failure, NoResponse } from '#/base/failure';
import { t } from '#/base/i18n';
import { myListingsChanged } from '#/base/topics';
import { openInPlaceOf, page, PageLogic } from '#/navigation';
import { BatchRun } from '#/state';
import { OutcomeCard, ResultPage } from '#/ui';
import type { ListingResultParams } from './params';
import { listingResult, myListings } from './routes';

const QUIET = { quiet: true };
const TITLES = {
  publish: '发布结果',
  update: '修改结果',
  putAway: '上架结果',
  soldOut: '下架结果',
  delete: '删除结果',
} as const;
/** The operations that take one listing per request. */
const SINGLE = { putAway: putOnSale, soldOut: takeOffSale, delete: deleteListing } as const;
const AT_ONCE = 5;

export class ListingResultLogic extends PageLogic<ListingResultParams> {
  readonly run = new BatchRun<ListingDraft, ServerAnswer>({
    items: this.args.list,
    batchSize: this.args.operation in SINGLE ? 1 : AT_ONCE,
    send: (rows) => send(this.args, rows),
    signal: this.closeSignal,
    keepAlive: true,
    changes: [myListingsChanged],
  });

  override onOpen(): Promise<void> {
    return this.run.send();
  }
}

async function send(
  { operation, isSynPut = false }: ListingResultParams,
  rows: readonly ListingDraft[],
): Promise<readonly Answered[]> {
  if (operation !== 'publish' && operation !== 'update') {
    const id = rows[0]!.id.trim();
    return [id ? await SINGLE[operation].with(QUIET)(id) : localAnswer(t('记录ID为空，无法操作'))];
  }
  const sending =
    operation === 'publish'
      ? publishListings.with(QUIET)(rows)
      : updateListings.with(QUIET)(rows, { isSynPut });
  const answers = matchAnswers(rows, await sending);
  await keepRemarks(rows.filter((_, i) => isSuccess(answers[i])));
  return answers;
}

const isSuccess = (answer: Answered): boolean => !!answer && 'code' in answer && answer.code >= 1;

/**
 * If the description of a listing has changed, saves it as the remark of the domain too. Errors are ignored, because
 * the listing itself has already been changed.
 */
async function keepRemarks(rows: readonly ListingDraft[]): Promise<void> {
  for (const { ym, jj, originalDescription } of rows) {
    const [now, before] = [jj, originalDescription].map((text) => text.replaceAll(',', '，'));
    if (!now || now === before) continue;
    try {
      await editRemark.with(QUIET)(ym, now);
    } catch (error) {
      if (!(error instanceof Failure)) throw error;
      // Without a connection, each further request would take a minute. So the other remarks aren't saved.
      if (error instanceof NoResponse) return;
    }
  }
}

/** Publishes, changes or deletes listings, or puts them on or off sale. Shows the results. */
export default page(ListingResultLogic, function ListingResultPage({ logic }) {
  return (
    <ResultPage
      title={t(TITLES[logic.args.operation])}
      of={logic.run}
      action={{
        text: t('出售列表'),
        onTap: () => openInPlaceOf([myListings, listingResult], myListings, { data: 0 }),
      }}
      row={(outcome, handlers) => (
        <OutcomeCard of={outcome} domain={outcome.item.ym} charge={false} {...handlers} />
      )}
    />
  );
});

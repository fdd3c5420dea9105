import type { ComponentChildren } from 'preact';
import { type BatchAnswer, matchAnswers, type ServerAnswer } from '#/api/replies';
import { toCompareKey } from '#/base/domain_names';
import { Cancelled, Failure, NoResponse } from '#/base/failure';
import { t, tServer } from '#/base/i18n';
import type { Topic } from '#/base/topic';
import { PageLogic, type PageScope, whileOpen } from '#/navigation';
import {
  BatchRun,
  derived,
  type IdempotentCall,
  isPending,
  type BatchOptions,
  type Outcome,
  PagedList,
  tapOn,
  state,
} from '#/state';
import {
  Divider,
  Link,
  List,
  ListHeader,
  outcomeText,
  RecordCard,
  Row as Line,
  SafeHtml,
  showAnswer,
  showConfirm,
  toast,
  useCompact,
} from '#/ui';

type Release = Pick<ServerAnswer, 'id' | 'ym'>;
/** A row with its position in the table. The domain can't be the key, because it can be in the table twice. */
export type Placed<Row> = Row & { readonly place: string };
/** The rows that the user has submitted together. */
type ReleaseRun<Row> = BatchRun<Placed<Row>, ServerAnswer>;
/** Creates a batch that ends when `signal` is aborted. */
type MakeRun<Row> = (signal: AbortSignal) => ReleaseRun<Row>;

interface SendSpec<Row> {
  readonly send: (rows: readonly Placed<Row>[], options: BatchOptions) => Promise<BatchAnswer>;
  /** Set if `send` uses a call that must not be repeated without asking the user. See `BatchSpec`. */
  readonly idempotentCall?: IdempotentCall;
  /** Opens the page with the results. When the user closes it, the rows that are still waiting aren't sent. */
  readonly show: (makeRun: MakeRun<Row>) => Promise<unknown>;
  /** Tells other pages to reload. Published when the server has changed a release, or may have changed it. */
  readonly news: Topic;
}

const AT_ONCE = 20;
/**
 * With this code or a lower one, the server asks the user to do something first. With a code from -99 to 0, it simply
 * refuses the request.
 */
const ASKS = -100;

/** The code for a domain that can only be released after the fee of an earlier auction is paid. */
export const OWES_FEE = -33;

/**
 * Releases that the user edits and then sends. A row that the server has accepted leaves the table, so it can't be sent
 * again. A rejected row stays, so that the user can correct it.
 */
export class ReleaseTable<Row extends Release> {
  readonly list: PagedList<Placed<Row>>;
  /** All submissions so far, the latest last. */
  @state private accessor runs: readonly ReleaseRun<Row>[] = [];

  constructor(
    private readonly page: PageScope,
    rows: readonly Row[],
  ) {
    this.list = new PagedList<Placed<Row>>({
      rows: rows.map((row, place) => ({ ...row, place: String(place) })),
      key: ({ place }) => place,
      selectionKey: ({ ym }) => toCompareKey(ym),
      canSelect: (row) => !this.isSending(row),
    });
    this.list.transformRows = (all) => all.filter(({ place }) => !isTaken(this.outcomes.get(place)));
    this.list.selection.toggleAll();
  }

  @derived private get outcomes(): ReadonlyMap<string, Outcome<Placed<Row>, ServerAnswer>> {
    const sent = this.runs.flatMap(({ outcomes }) => outcomes.filter(({ state: now }) => now !== 'unsent'));
    return new Map(sent.map((outcome) => [outcome.item.place, outcome]));
  }

  /** Returns the result of the last attempt to send the row. Undefined if the row was never sent. */
  outcomeOf({ place }: Placed<Row>): Outcome<Placed<Row>, ServerAnswer> | undefined {
    return this.outcomes.get(place);
  }

  isSending(row: Placed<Row>): boolean {
    const outcome = this.outcomeOf(row);
    return !!outcome && isPending(outcome);
  }

  async remove({ place }: Placed<Row>): Promise<void> {
    if (await whileOpen(this.page, showConfirm)(t('确定要删除该条记录吗？'))) this.list.remove(place);
  }

  async send(
    rows: readonly Placed<Row>[],
    { send, idempotentCall, show, news }: SendSpec<Row>,
  ): Promise<void> {
    let hasAnswered = false;
    /** Whether the first request got no reply. Then no other requests follow. */
    let isLost = false;
    await show((signal) => {
      const run: ReleaseRun<Row> = new BatchRun({
        items: rows,
        batchSize: AT_ONCE,
        send: async (group, options) => {
          if (isLost) throw new Cancelled();
          try {
            const reply = hasAnswered ? await send(group, options) : await orAsBefore(send(group, options));
            hasAnswered = true;
            return matchAnswers(group, reply);
          } catch (error) {
            isLost = !hasAnswered && error instanceof NoResponse;
            throw error;
          }
        },
        idempotentCall,
        tap: tapOn(this.page.closeSignal),
        isSuccess: isGood,
        signal,
        onFinished: () => {
          isLost = false;
          const { selection } = this.list;
          for (const { item } of run.unknown) if (selection.has(item)) selection.toggle(item);
          if (run.hasEffects) news.publish();
        },
      });
      this.runs = [...this.runs, run];
      return run;
    });
  }
}

const isGood = ({ code }: ServerAnswer): boolean => code === 1;
const isTaken = (outcome?: Outcome<unknown, ServerAnswer>): boolean =>
  !!outcome?.result && isGood(outcome.result);

/**
 * Waits for the reply to a request, and returns it.
 *
 * If the request fails, or if the server refuses all its rows at once, shows the reason and throws `Cancelled`. The
 * rows then count as not sent, and no more requests follow. If no reply came, throws the original error, because the
 * server may have processed the request.
 */
export async function orAsBefore(sent: Promise<BatchAnswer>): Promise<BatchAnswer> {
  try {
    const reply = await sent;
    const isNo = reply.code < 1 && reply.code > ASKS && reply.ok.length + reply.err.length === 0;
    if (!isNo) return reply;
    showAnswer(reply);
  } catch (error) {
    if (!(error instanceof Failure) || error instanceof NoResponse || error instanceof Cancelled) throw error;
    toast(tServer(error.message));
  }
  throw new Cancelled();
}

/** Sends the rows when the page opens. Closes the page if nothing was sent, because there are no results to show. */
export class ReleaseRunLogic<Row> extends PageLogic<MakeRun<Row>> {
  readonly run = this.args(this.closeSignal);

  override async onOpen(): Promise<void> {
    await this.run.send();
    if (this.run.isUnsent) this.close();
  }
}

interface ReleaseTableViewProps<Row extends Release> {
  readonly of: ReleaseTable<Row>;
  readonly facts: (row: Placed<Row>) => Parameters<typeof RecordCard>[0]['facts'];
  readonly onEdit: (row: Placed<Row>) => unknown;
  readonly onSubmit: (selected: readonly Placed<Row>[]) => unknown;
  /** An element next to the submit button. */
  readonly middle?: ComponentChildren;
}

export function ReleaseTableView<Row extends Release>(props: ReleaseTableViewProps<Row>) {
  const { list } = props.of;
  return (
    <>
      <ListHeader of={list}>{t('操作')}</ListHeader>
      <List
        of={list}
        row={(row) => <ReleaseCard {...props} row={row} />}
        batch={{ text: t('提交'), onTap: props.onSubmit, middle: props.middle }}
      />
    </>
  );
}

interface ReleaseCardProps<Row extends Release> extends ReleaseTableViewProps<Row> {
  readonly row: Placed<Row>;
}

function ReleaseCard<Row extends Release>({ of: table, row, facts, onEdit }: ReleaseCardProps<Row>) {
  const short = useCompact();
  const outcome = table.outcomeOf(row);
  return (
    <RecordCard
      of={table.list}
      row={row}
      domain={row.ym}
      state={
        !short &&
        !table.isSending(row) && (
          <Line gap={8}>
            <Link onTap={() => onEdit(row)}>{t('编辑')}</Link>
            <Divider />
            <Link onTap={() => table.remove(row)}>{t('删除')}</Link>
          </Line>
        )
      }
      facts={facts(row)}
    >
      {outcome && <WhyHere of={outcome} />}
    </RecordCard>
  );
}

/** Shows why a row is still in the table after it was sent. */
function WhyHere({ of: outcome }: { readonly of: Outcome<unknown, ServerAnswer> }) {
  const isUnknown = outcome.state === 'unknown';
  const isSent = isPending(outcome);
  return (
    <SafeHtml
      text={isSent ? t('正在处理中') : outcomeText(outcome)}
      size={12}
      tone={isSent || isUnknown ? 'warning-text' : 'error-text'}
    />
  );
}

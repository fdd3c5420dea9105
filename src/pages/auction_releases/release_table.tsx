import type { ComponentChildren } from 'preact';
import { answersTo, type BatchAnswer, type ServerAnswer } from '#/api/replies';
import { toCompareKey } from '#/base/domain_names';
import { Failure, Interrupted, Unanswered } from '#/base/failure';
import { hkString, t } from '#/base/texts';
import type { Topic } from '#/base/topic';
import { own, PageLogic, type Place } from '#/navigation';
import { BatchRun, derived, isUnderWay, mayBeDone, type Outcome, PagedList, state } from '#/state';
import {
  ask,
  Divider,
  Formatted,
  Link,
  List,
  ListHead,
  outcomeText,
  RecordCard,
  Row as Line,
  say,
  toast,
  useShort,
} from '#/ui';

type Release = Pick<ServerAnswer, 'id' | 'ym'>;
/** A domain may stand in a table twice: its place tells one row from the other. */
export type Placed<Row> = Row & { readonly place: string };
/** Rows on their way to the server. */
export type ReleaseRun<Row> = BatchRun<Placed<Row>, ServerAnswer>;

interface Sending<Row> {
  readonly send: (rows: readonly Placed<Row>[]) => Promise<BatchAnswer>;
  /** Shows what becomes of them; once that is left, no more are sent. */
  readonly show: (run: ReleaseRun<Row>) => Promise<unknown>;
  /** Told when the server may have done something. */
  readonly news: Topic;
}

const AT_ONCE = 20;
/** With such a code the server wants something of the user first; the others are a plain no. */
const ASKS = -100;

/**
 * Releases that the user sets up before they are sent. What the server has taken leaves the table and never goes again;
 * what it has refused waits here to be corrected.
 */
export class ReleaseTable<Row extends Release> {
  readonly list: PagedList<Placed<Row>>;
  /** The last one last. */
  @state private accessor runs: readonly ReleaseRun<Row>[] = [];

  constructor(
    private readonly page: Place,
    rows: readonly Row[],
  ) {
    this.list = new PagedList<Placed<Row>>({
      rows: rows.map((row, place) => ({ ...row, place: String(place) })),
      key: ({ place }) => place,
      alike: ({ ym }) => toCompareKey(ym),
      selectable: (row) => !this.isSending(row),
    });
    this.list.arrange = (all) => all.filter(({ place }) => !isTaken(this.outcomes.get(place)));
    this.list.ticks.toggleAll();
  }

  @derived private get outcomes(): ReadonlyMap<string, Outcome<Placed<Row>, ServerAnswer>> {
    const sent = this.runs.flatMap(({ outcomes }) => outcomes.filter(({ state: now }) => now !== 'unsent'));
    return new Map(sent.map((outcome) => [outcome.item.place, outcome]));
  }

  /** What became of a row when it was last sent. */
  outcomeOf({ place }: Placed<Row>): Outcome<Placed<Row>, ServerAnswer> | undefined {
    return this.outcomes.get(place);
  }

  isSending(row: Placed<Row>): boolean {
    const outcome = this.outcomeOf(row);
    return !!outcome && isUnderWay(outcome);
  }

  async remove({ place }: Placed<Row>): Promise<void> {
    if (await own(this.page, ask)(t('确定要删除该条记录吗？'))) this.list.drop(place);
  }

  async send(rows: readonly Placed<Row>[], { send, show, news }: Sending<Row>): Promise<void> {
    const left = new AbortController();
    let hasAnswered = false;
    const run: ReleaseRun<Row> = new BatchRun({
      items: rows,
      group: AT_ONCE,
      send: async (group) => {
        if (run.acted && !hasAnswered) throw new Interrupted(); // nobody does
        const reply = hasAnswered ? await send(group) : await orAsBefore(send(group));
        hasAnswered = true;
        return answersTo(group, reply);
      },
      succeeded: isGood,
      until: left.signal,
      report: () => {
        const { ticks } = this.list;
        for (const { item } of run.outcomes.filter(mayBeDone)) if (ticks.has(item)) ticks.toggle(item);
        if (run.acted) news.send();
      },
    });
    this.runs = [...this.runs, run];
    await show(run);
    left.abort();
  }
}

const isGood = ({ code }: ServerAnswer): boolean => code === 1;
const isTaken = (outcome?: Outcome<unknown, ServerAnswer>): boolean =>
  !!outcome?.result && isGood(outcome.result);

/** When a request comes to nothing as a whole, the user is told why; its rows stay as they were, and no others go. */
export async function orAsBefore(sent: Promise<BatchAnswer>): Promise<BatchAnswer> {
  try {
    const reply = await sent;
    const isNo = reply.code < 1 && reply.code > ASKS && reply.ok.length + reply.err.length === 0;
    if (!isNo) return reply;
    say(reply);
  } catch (error) {
    if (!(error instanceof Failure) || error instanceof Unanswered) throw error;
    toast(hkString(error.message));
  }
  throw new Interrupted();
}

/** Sends the rows. When nothing has left the app, they wait in their table, and there is nothing to show. */
export class ReleaseRunLogic<Row> extends PageLogic<ReleaseRun<Row>> {
  override async opened(): Promise<void> {
    await this.args.send();
    if (this.args.untouched) this.close();
  }
}

interface ReleaseTableViewProps<Row extends Release> {
  readonly of: ReleaseTable<Row>;
  readonly facts: (row: Placed<Row>) => Parameters<typeof RecordCard>[0]['facts'];
  readonly onEdit: (row: Placed<Row>) => unknown;
  readonly onSubmit: (chosen: readonly Placed<Row>[]) => unknown;
  /** Stands beside the button that sends them. */
  readonly middle?: ComponentChildren;
}

export function ReleaseTableView<Row extends Release>(props: ReleaseTableViewProps<Row>) {
  const { list } = props.of;
  return (
    <>
      <ListHead of={list}>{t('操作')}</ListHead>
      <List
        cards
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
  const short = useShort();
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

/** Says why a row that was sent is still in the table. */
function WhyHere({ of: outcome }: { readonly of: Outcome<unknown, ServerAnswer> }) {
  const isUnknown = outcome.state === 'unknown';
  const isSent = isUnderWay(outcome);
  return (
    <Formatted
      text={isSent ? t('正在处理中') : outcomeText(outcome)}
      size={12}
      tone={isSent || isUnknown ? 'warning-text' : 'error-text'}
    />
  );
}

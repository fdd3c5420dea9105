import { getOptionTables } from '#/api/options';
import type { ServerAnswer } from '#/api/replies';
import { targetsOfItem } from '#/base/domain_names';
import { t } from '#/base/i18n';
import { parseAmount } from '#/base/money';
import { PageLogic } from '#/navigation';
import { requireUnprotected } from '#/services/require_unprotected';
import {
  BatchRun,
  type IdempotentCall,
  onSuccess,
  type Outcome,
  PagedList,
  type BatchOptions,
  perItem,
  Resource,
} from '#/state';
import {
  Button,
  Column,
  EmptyState,
  Heading,
  inTone,
  Link,
  List,
  ListHeader,
  outcomeText,
  Page,
  RecordCard,
  SafeHtml,
  Tag,
  Text,
  useAutoLoad,
  withBatchProgress,
} from '#/ui';
import { iconWarning, imgFail, imgSuccess } from '#/ui/pictures';
import type { UpdateOutcomes } from './params';

// Code for the pages that update the properties or the publishing date of listings. Each domain needs its own request,
// and can cost a point.

/** The maximum number of domains for one update. */
export const MOST_UPDATES = 2000;

/** Loads how many free updates the user has left today. */
export const freeUpdates = () =>
  new Resource({
    load: (options) => getOptionTables.with(options)({ fz: '1', qydp: '1' }),
    reloadOnShow: true,
  });

/** Returns how many free updates are left today. Undefined while loading, and if the server hides the number. */
export const freeCount = ({ value }: ReturnType<typeof freeUpdates>): string | undefined =>
  value?.gxfb_ists ? value.mfsycs : undefined;

/** The domains that the user is about to update. */
export class ListingUpdates {
  readonly list: PagedList<string>;
  readonly free = freeUpdates();

  constructor(
    private readonly page: PageLogic<unknown>,
    domains: readonly string[],
    /** The call that updates a domain. When it has succeeded for a domain, the domain is removed from `list`. */
    private readonly order: IdempotentCall,
  ) {
    this.list = new PagedList({ rows: domains, key: (domain) => domain });
    onSuccess([page, order], ({ targets }) => this.list.removeTargets(targets));
  }

  remove(domain: string): void {
    this.list.removeTargets(new Set(targetsOfItem(domain)));
  }

  /**
   * Updates the domains, then calls `show` with the results. If the session ends early, `show` gets the results so far.
   * If no request was sent, `show` isn't called.
   */
  async send(
    domains: readonly string[],
    update: (domain: string, options: BatchOptions) => Promise<ServerAnswer>,
    show: (outcomes: UpdateOutcomes) => unknown,
  ): Promise<void> {
    await requireUnprotected(this.page);
    const run = new BatchRun({
      items: domains,
      send: perItem((domain, options) => update(domain, options)),
      concurrency: 25,
      signal: this.page.closeSignal,
      idempotentCall: this.order,
      keepAlive: true,
    });
    try {
      await withBatchProgress(t('加载中...'), run);
    } finally {
      if (!run.isUnsent) show(run.outcomes);
    }
  }
}

interface UpdatesPageProps {
  readonly title: string;
  readonly of: ListingUpdates;
  readonly onRemove: (domain: string) => unknown;
  /** A note about the cost, displayed above the button. */
  readonly note: string;
  readonly submit: { readonly text: string; readonly onTap: () => unknown };
}

/** Lets the user check the domains before they are updated. */
export function UpdatesPage({ title, of: updates, onRemove, note, submit }: UpdatesPageProps) {
  useAutoLoad(updates.free);
  return (
    <Page
      title={title}
      bottom={
        <Column grow gap={10}>
          <Text size={12} tone="subtitle" align="center">
            {note}
          </Text>
          <Button onTap={submit.onTap}>{submit.text}</Button>
        </Column>
      }
    >
      <ListHeader of={updates.list} />
      <List
        of={updates.list}
        row={(domain) => (
          <RecordCard domain={domain} state={<Link onTap={() => onRemove(domain)}>{t('移除')}</Link>} />
        )}
      />
    </Page>
  );
}

type Updated = Outcome<string, ServerAnswer>;

/** The results of an update. */
export class UpdatesResultLogic extends PageLogic<UpdateOutcomes> {
  readonly list = new PagedList<Updated>({ rows: this.args, key: ({ id }) => String(id) });
  readonly unknown = this.args.filter(({ state }) => state === 'unknown').length;
  readonly good = this.args.filter(isDone).length;
  readonly bad = this.args.length - this.good - this.unknown;
  readonly points = this.args.reduce((total, outcome) => total + pointsOf(outcome), 0);
  /**
   * `good` if at least one domain was updated. `unknown` if no update is confirmed, but a reply was lost. Otherwise
   * `bad`.
   */
  readonly end = this.good > 0 ? 'good' : this.unknown > 0 ? 'unknown' : 'bad';
}

const isDone = ({ result }: Updated): boolean => result?.code === 1;
/**
 * Returns how many points an update has cost. Free updates cost none, and their replies contain no number of points.
 */
const pointsOf = ({ result }: Updated): number => Math.floor(parseAmount(result?.jf ?? '') ?? 0);

interface UpdatesResultPageProps {
  readonly logic: UpdatesResultLogic;
  readonly title: string;
  /** `good` is the heading if at least one domain was updated, `bad` the heading if no domain was updated. */
  readonly heads: { readonly good: string; readonly bad: string };
  /** The text with the numbers of domains and points. */
  readonly summary: string;
}

const PICTURES = { good: imgSuccess, bad: imgFail, unknown: iconWarning };

export function UpdatesResultPage({ logic, title, heads, summary }: UpdatesResultPageProps) {
  const { unknown, end } = logic;
  const unsure = t('{count}{unit}的结果未知，请先查看是否已成功', { count: unknown, unit: t('个域名') });
  return (
    <Page
      title={title}
      bottom={
        <Button wide onTap={() => logic.close()}>
          {t('返回')}
        </Button>
      }
    >
      <List
        of={logic.list}
        header={
          <>
            <EmptyState
              picture={PICTURES[end]}
              title={{ ...heads, unknown: t('结果未知') }[end]}
              text={unknown > 0 ? `${summary}<br>${inTone('warning-text', unsure)}` : summary}
            />
            <Column padding={[10, 16]}>
              <Heading>{t('更新详情')}</Heading>
            </Column>
          </>
        }
        row={(outcome) => <UpdatedCard of={outcome} />}
      />
    </Page>
  );
}

function UpdatedCard({ of: outcome }: { readonly of: Updated }) {
  const points = pointsOf(outcome);
  return (
    <RecordCard
      domain={outcome.item}
      state={
        isDone(outcome) && (
          <Tag tone={points > 0 ? 'error' : 'success'}>
            {points > 0 ? t('消耗{points}积分', { points }) : t('免费更新')}
          </Tag>
        )
      }
    >
      <SafeHtml
        text={outcomeText(outcome)}
        size={12}
        tone={isDone(outcome) ? 'subtitle' : outcome.state === 'unknown' ? 'warning-text' : 'error-text'}
      />
    </RecordCard>
  );
}

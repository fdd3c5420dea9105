import { getEntrustmentProgress } from '#/api/broker';
import { toDisplayDomain } from '#/base/domain_names';
import { t, tServer } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { Resource } from '#/state';
import { NoData, Page, ResourceView, Timeline } from '#/ui';

interface Deal {
  readonly ym: string;
  readonly id: string;
}

class EntrustmentProgressLogic extends PageLogic<Deal> {
  readonly log = new Resource({ load: (options) => getEntrustmentProgress.with(options)(this.args.id) });
}

/** Shows what the broker has done so far to buy a domain. */
export default page(EntrustmentProgressLogic, function EntrustmentProgressPage({ logic }) {
  return (
    <Page title={`${toDisplayDomain(logic.args.ym)} ${t('进展记录')}`}>
      <ResourceView of={logic.log}>
        {(log) => (log.length === 0 ? <NoData /> : <Timeline of={log.toReversed().map(eventOf)} />)}
      </ResourceView>
    </Page>
  );
});

function eventOf(entry: string) {
  const [title = '', ...details] = tServer(entry).split(' - ');
  return { title, lines: details.slice(0, 1) };
}

import { getEntrustmentProgress } from '#/api/broker';
import { toDisplayDomain } from '#/base/domain_names';
import { hkString, t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { Loaded } from '#/state';
import { LoadedView, NoData, Page, Timeline } from '#/ui';

interface Deal {
  readonly ym: string;
  readonly id: string;
}

class EntrustmentProgressLogic extends PageLogic<Deal> {
  readonly log = new Loaded({ load: (manner) => getEntrustmentProgress.with(manner)(this.args.id) });
}

/** What a broker has done about a domain so far. */
export default page(EntrustmentProgressLogic, function EntrustmentProgressPage({ logic }) {
  return (
    <Page title={`${toDisplayDomain(logic.args.ym)} ${t('进展记录')}`}>
      <LoadedView of={logic.log}>
        {(log) => (log.length === 0 ? <NoData /> : <Timeline of={log.toReversed().map(eventOf)} />)}
      </LoadedView>
    </Page>
  );
});

function eventOf(entry: string) {
  const [title = '', ...details] = hkString(entry).split(' - ');
  return { title, lines: details.slice(0, 1) };
}

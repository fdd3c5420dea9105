import { getListingEvents } from '#/api/selling/sales';
import { toDisplayDomain } from '#/base/domain_names';
import { hkString, t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { Loaded } from '#/state';
import { LoadedView, NoData, Page, Timeline } from '#/ui';

class ListingLogLogic extends PageLogic<{ readonly ym: string; readonly id: string }> {
  readonly events = new Loaded({
    load: (manner) => getListingEvents.with(manner)(this.args.id),
  });
}

/** What was done with one listing. */
export default page(ListingLogLogic, function ListingLogPage({ logic }) {
  return (
    <Page title={t('{name} 操作日志', { name: toDisplayDomain(logic.args.ym) })}>
      <LoadedView of={logic.events}>
        {(events) =>
          events.length === 0 ? (
            <NoData />
          ) : (
            <Timeline
              of={events.map(({ sm, czsj, czip }) => ({
                title: hkString(sm),
                lines: [`${t('操作时间')}：${czsj}`, `${t('操作IP')}：${czip}`],
              }))}
            />
          )
        }
      </LoadedView>
    </Page>
  );
});

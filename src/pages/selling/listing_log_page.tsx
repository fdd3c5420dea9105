/*
 * Loads the events of one listing by its id and shows them as a timeline, with the time and the IP
 * address of each operation, or a placeholder if there are none.
 */
import { getListingEvents } from '#/api/selling/sales';
import { toDisplayDomain } from '#/base/domain_names';
import { t, tServer } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { Resource } from '#/state';
import { NoData, Page, ResourceView, Timeline } from '#/ui';

/**
 * The `id` selects the events, while `ym` is used just for the page title.
 */
class ListingLogLogic extends PageLogic<{ readonly ym: string; readonly id: string }> {
  readonly events = new Resource({
    // Passes the options of the resource on to the request.
    load: (options) => getListingEvents.with(options)(this.args.id),
  });
}

/** Shows the history of a listing. */
export default page(ListingLogLogic, function ListingLogPage({ logic }) {
  return (
    <Page title={t('{name} 操作日志', { name: toDisplayDomain(logic.args.ym) })}>
      <ResourceView of={logic.events}>
        {(events) =>
          events.length === 0 ? (
            <NoData />
          ) : (
            <Timeline
              of={events.map(({ sm, czsj, czip }) => ({
                title: tServer(sm),
                lines: [`${t('操作时间')}：${czsj}`, `${t('操作IP')}：${czip}`],
              }))}
            />
          )
        }
      </ResourceView>
    </Page>
  );
});

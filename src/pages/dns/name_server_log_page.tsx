/*
 * Shows the name server changes of one domain by loading them into `changes` and mapping each
 * entry to the fields that `ChangeLog` displays.
 */
import { getNameServerChanges } from '#/api/dns/servers';
import { t } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { Resource } from '#/state';
import { Page } from '#/ui';
import { ChangeLog } from './change_log';

/** The page gets the domain name as its argument. */
class NameServerLogLogic extends PageLogic<string> {
  /**
   * The options that `Resource` gives to `load` are handed on to the request.
   */
  readonly changes = new Resource({ load: (options) => getNameServerChanges.with(options)(this.args) });
}

export default page(NameServerLogLogic, function NameServerLogPage({ logic }) {
  return (
    <Page title={t('DNS日志')}>
      <ChangeLog
        title={t('DNS操作日志')}
        of={logic.changes}
        change={({ sj, fs, sm }) => ({ at: sj, action: fs, about: sm })}
      />
    </Page>
  );
});

/*
 * Lists the versions of the app with their changes and marks the installed one. The list comes
 * from the server and the installed version from the device, each in its own `Resource`, so the
 * list doesn't have to wait for the device.
 */
import { getUpdateLog } from '#/api/contents';
import { t, tServer } from '#/base/i18n';
import { page, PageLogic } from '#/navigation';
import { host } from '#/platform/host';
import { Resource } from '#/state';
import { Collapse, NoData, Page, ResourceView, Text, useAutoLoad } from '#/ui';

class UpdateLogLogic extends PageLogic {
  readonly versions = new Resource({ load: async (options) => (await getUpdateLog.with(options)()).data });
  /**
   * Until this is loaded, no version equals its value and no title has the mark. The mark appears
   * when the value arrives.
   */
  readonly installed = new Resource({ load: async () => (await host.app()).versionName });
}

export default page(UpdateLogLogic, function UpdateLogPage({ logic: { versions, installed } }) {
  useAutoLoad(installed);
  return (
    <Page title={t('更新日志')}>
      <ResourceView of={versions}>
        {(all) =>
          all.length === 0 ? (
            <NoData />
          ) : (
            all.map(({ version, date, content }, at) => (
              <Collapse
                key={version}
                title={`${t('版本')}${version}${version === installed.value ? `(${t('当前版本')})` : ''}`}
                hint={date}
                open={at === 0}
              >
                <Text tone="subtitle" size={13}>
                  {tServer(content)}
                </Text>
              </Collapse>
            ))
          )
        }
      </ResourceView>
    </Page>
  );
});

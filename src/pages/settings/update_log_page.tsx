import { getUpdateLog } from '#/api/contents';
import { hkString, t } from '#/base/texts';
import { page, PageLogic } from '#/navigation';
import { host } from '#/platform/host';
import { Loaded } from '#/state';
import { Fold, LoadedView, NoData, Page, Text, useLoading } from '#/ui';

class UpdateLogLogic extends PageLogic {
  readonly versions = new Loaded({ load: async (manner) => (await getUpdateLog.with(manner)()).data });
  readonly installed = new Loaded({ load: async () => (await host.app()).versionName });
}

export default page(UpdateLogLogic, function UpdateLogPage({ logic: { versions, installed } }) {
  useLoading(installed);
  return (
    <Page title={t('更新日志')}>
      <LoadedView of={versions}>
        {(all) =>
          all.length === 0 ? (
            <NoData />
          ) : (
            all.map(({ version, date, content }, at) => (
              <Fold
                key={version}
                title={`${t('版本')}${version}${version === installed.value ? `(${t('当前版本')})` : ''}`}
                hint={date}
                open={at === 0}
              >
                <Text tone="subtitle" size={13}>
                  {hkString(content)}
                </Text>
              </Fold>
            ))
          )
        }
      </LoadedView>
    </Page>
  );
});

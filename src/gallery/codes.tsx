import { t } from '#/base/texts';
import { Card, ExpandableText, Page, Progress, Scanner, WebTitle } from '#/ui';
import { nothing } from './nothing';

export const Scan = () => <Scanner mayUseCamera={async () => true} onCode={nothing} />;

export const Web = () => (
  <Page title={<WebTitle title={t('域名注册信息查询与综合信息说明')} onClose={nothing} />} />
);

export const Notice = () => (
  <Page title={t('提示')}>
    <ExpandableText>
      {t(
        '域名备注设置后自动同步到预订域名，竞价域名，我的域名列表中，全站统一，一次设置自动同步！域名备注自动同步到预订域名，竞价域名，我的域名列表中。',
      )}
    </ExpandableText>
    <ExpandableText>{t('域名备注设置后自动同步到预订域名')}</ExpandableText>
    <Card>
      <Progress part={0.4} />
    </Card>
  </Page>
);

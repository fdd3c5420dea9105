import { t } from '#/base/texts';
import { Button, Card, Check, Column, Page, Row, Spinner, Switch } from '#/ui';
import { nothing } from './nothing';

const busy = () => new Promise(() => undefined);

export const Buttons = () => (
  <Page title={t('按钮')} bottom={<Button wide>{t('立即出价')}</Button>}>
    <Column gap={10} pad={[10, 16]}>
      <Row gap={10}>
        <Button wide>{t('立即出价')}</Button>
        <Button wide look="plain">
          {t('筛选域名')}
        </Button>
      </Row>
      <Row gap={10}>
        <Button wide onTap={busy}>
          {t('登录')}
        </Button>
        <Button wide disabled>
          {t('批量操作')}
        </Button>
      </Row>
      <Button look="outline">{t('取消')}</Button>
      <Button look="dashed">{t('添加一行')}</Button>
      <Button size="tall">{t('登录')}</Button>
    </Column>
    <Card>
      <Row at="both ends" wrap>
        <Button look="plain" size="small">
          {t('重试')}
        </Button>
        <Button look="outline" size="small">
          {t('删除')}
        </Button>
        <Button look="link">{t('添加记录')}</Button>
        <Button look="plain" size="chip">
          {t('综合')}
        </Button>
        <Button look="outline" size="chip">
          {t('隐藏')}
        </Button>
      </Row>
    </Card>
  </Page>
);

export const Choices = () => (
  <Page title={t('选择')}>
    <Card>
      <Column gap={16}>
        <Row at="both ends" wrap>
          <Check on onTap={nothing}>
            {t('全选')}
          </Check>
          <Check on={false} onTap={nothing}>
            {t('未选')}
          </Check>
          <Check refused on={false} onTap={nothing}>
            {t('不可选')}
          </Check>
          <Check loading on={false} onTap={nothing}>
            {t('加载')}
          </Check>
        </Row>
        <Row gap={16} wrap>
          <Switch on label="on" onTap={nothing} />
          <Switch on={false} label="off" onTap={nothing} />
          <Switch on label="on" size={[44, 24]} onTap={nothing} />
          <Switch on label="on" size={[70, 30]} texts={{ on: 'MFA', off: 'PWD' }} onTap={nothing} />
          <Switch on={false} label="off" size={[70, 30]} texts={{ on: 'MFA', off: 'PWD' }} onTap={nothing} />
          <Spinner />
        </Row>
      </Column>
    </Card>
  </Page>
);

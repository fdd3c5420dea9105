import { t } from '#/base/i18n';
import { Button, Card, Checkbox, Column, HelpButton, Page, Row, Spinner, Switch } from '#/ui';
import { nothing } from './nothing';

const busy = () => new Promise(() => undefined);

export const Buttons = () => (
  <Page title={t('按钮')} bottom={<Button wide>{t('立即出价')}</Button>}>
    <Column gap={10} padding={[10, 16]}>
      <Row gap={10}>
        <Button wide>{t('立即出价')}</Button>
        <Button wide variant="plain">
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
      <Button variant="outline">{t('取消')}</Button>
      <Button variant="dashed">{t('添加一行')}</Button>
      <Button size="tall">{t('登录')}</Button>
    </Column>
    <Card>
      <Row justify="space-between" wrap>
        <Button variant="plain" size="small">
          {t('重试')}
        </Button>
        <Button variant="outline" size="small">
          {t('删除')}
        </Button>
        <Button variant="link">{t('添加记录')}</Button>
        <Button variant="plain" size="chip">
          {t('综合')}
        </Button>
        <Button variant="outline" size="chip">
          {t('隐藏')}
        </Button>
        <HelpButton onTap={nothing} />
      </Row>
    </Card>
  </Page>
);

export const Choices = () => (
  <Page title={t('选择')}>
    <Card>
      <Column gap={16}>
        <Row justify="space-between" wrap>
          <Checkbox checked onTap={nothing}>
            {t('全选')}
          </Checkbox>
          <Checkbox checked={false} onTap={nothing}>
            {t('未选')}
          </Checkbox>
          <Checkbox unavailable checked={false} onTap={nothing}>
            {t('不可选')}
          </Checkbox>
          <Checkbox loading checked={false} onTap={nothing}>
            {t('加载')}
          </Checkbox>
        </Row>
        <Row gap={16} wrap>
          <Switch checked label="on" onTap={nothing} />
          <Switch checked={false} label="off" onTap={nothing} />
          <Switch checked label="on" size={[44, 24]} onTap={nothing} />
          <Switch checked label="on" size={[70, 30]} texts={{ on: 'MFA', off: 'PWD' }} onTap={nothing} />
          <Switch
            checked={false}
            label="off"
            size={[70, 30]}
            texts={{ on: 'MFA', off: 'PWD' }}
            onTap={nothing}
          />
          <Spinner />
        </Row>
      </Column>
    </Card>
  </Page>
);

/*
 * Lays out tags, domain names, amounts, text sizes and tab bars on one page, so their type and
 * colours can be compared. It has no state: choosing a tab calls nothing, so the chosen tabs stay
 * as given.
 */
import { t } from '#/base/texts';
import { Amount, Card, Column, DomainName, Page, Row, TabBar, Tag, Text } from '#/ui';
import { nothing } from './nothing';

/**
 * Pairs of text and tone. The const assertion keeps them as tuples of literals, so each tone fits
 * the type of Tag. The texts also serve as keys, so they must differ.
 */
const STATES = [
  ['正常', 'success'],
  ['出售中', 'link'],
  ['即将到期', 'warning'],
  ['已到期', 'error'],
  ['已锁定', 'content'],
] as const;

/**
 * The samples are hard cases: lookalike characters in lilac1l0, a long name beside an amount, an
 * xn-- name, and a decimal amount. Tabs count from 0, so 2 chooses 即将到期.
 */
export const Names = () => (
  <Page title={t('域名与数字')}>
    <Card>
      <Row gap={6} wrap>
        {STATES.map(([text, tone]) => (
          <Tag key={text} tone={tone}>
            {t(text)}
          </Tag>
        ))}
        <Tag tone="warning" gone>
          {t('赎回期')}
        </Tag>
      </Row>
    </Card>
    <Card>
      <Column gap={14}>
        <Row gap={16} at="both ends">
          <DomainName name="lilac1l0.example" size={20} />
          <Amount value={1286000} />
        </Row>
        <Row gap={16} at="both ends">
          <DomainName name="international-logistics-platform.example" />
          <Amount value={128600} unit="元" />
        </Row>
        <Row gap={16} at="both ends">
          <DomainName name="xn--fiq228c.example" />
          <Amount value={860.5} size={24} unit="元" />
        </Row>
        <Row gap={16} at="both ends">
          <Text face="names">ns1.dns.example</Text>
          <Text face="figures">2027-03-18 09:42:15</Text>
        </Row>
      </Column>
    </Card>
    <Card>
      <Column gap={6}>
        <Text size={30} bold>
          {t('欢迎登录')}
        </Text>
        <Text size={17} bold>
          {t('域名详情')}
        </Text>
        <Text size={16} bold>
          {t('财务中心')}
        </Text>
        <Text>{t('浙江省 杭州市 西湖区')}</Text>
        <Text size={12} tone="subtitle">
          {t('出价时间、备注、说明')}
        </Text>
      </Column>
    </Card>
    <Column gap={10} pad={[10, 0]}>
      <TabBar titles={[t('基本信息'), t('出价记录')]} chosen={0} onChoose={nothing} />
      <TabBar
        titles={['全部', '待付款', '即将到期', '已到期', '出售中', '转出中'].map((title) => t(title))}
        chosen={2}
        onChoose={nothing}
        more="···"
      />
    </Column>
  </Page>
);

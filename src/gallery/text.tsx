/*
 * Shows how text is drawn: tags, domain names, amounts, headings, highlighted and HTML text, copy
 * boxes, expandable notes, tips and input fields. The samples hold no state. Values are constants
 * and inputs go to `nothing`, so what is typed is not stored. A few handlers show a toast, to make
 * visible that they were called and with what.
 */
import { t } from '#/base/i18n';
import {
  Amount,
  Card,
  Column,
  CopyBox,
  DomainName,
  ExpandableText,
  Field,
  Highlight,
  Page,
  Progress,
  Row,
  SafeHtml,
  SearchBox,
  TabBar,
  Tag,
  Text,
  Tip,
  toast,
} from '#/ui';
import { iconFilter } from '#/ui/pictures';
import { nothing } from './nothing';

/**
 * Pairs of text and tone. The text is also the key of its tag, so it must be unique, and `as
 * const` keeps the tones as literals.
 */
const STATES = [
  ['正常', 'success'],
  ['出售中', 'link'],
  ['即将到期', 'warning'],
  ['已到期', 'error'],
  ['已锁定', 'content'],
] as const;

/**
 * Pairs contrasting values: names with easily confused characters such as 'lilac1l0', a long name
 * and an encoded one, against amounts with and without a unit or a fraction. In the second tab
 * bar, `t` is wrapped in an arrow function, because `map` would otherwise pass it the index as a
 * second argument. `chosen` counts from 0, so 2 marks the third title.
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
        <Row gap={16} justify="space-between">
          <DomainName name="lilac1l0.example" size={20} />
          <Amount value={1286000} />
        </Row>
        <Row gap={16} justify="space-between">
          <DomainName name="international-logistics-platform.example" />
          <Amount value={128600} unit="元" />
        </Row>
        <Row gap={16} justify="space-between">
          <DomainName name="xn--fiq228c.example" />
          <Amount value={860.5} size={24} unit="元" />
        </Row>
        <Row gap={16} justify="space-between">
          <Text font="names">ns1.dns.example</Text>
          <Text font="figures">2027-03-18 09:42:15</Text>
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
    <Column gap={10} padding={[10, 0]}>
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

/**
 * The marks are exact pieces of the sentence, so both have to change when it does. The link
 * handler shows the address and the `type` attribute, with '' when there is none. The last sample
 * mixes plain text with things that look like markup: a browser's HTML parser takes '<3' as text
 * but '<b' as a tag, and reads the start of '&region' as the entity '&reg', even without a
 * semicolon.
 */
export const Texts = () => (
  <Page title={t('文字')}>
    <Card>
      <Highlight
        text={t('您已报价8600元，提交即表示同意《域名在线交易服务协议》')}
        marks={[
          { text: t('8600元'), tone: 'amount' },
          { text: t('《域名在线交易服务协议》'), onTap: nothing },
        ]}
      />
    </Card>
    <Card>
      <SafeHtml
        text={HOSTILE}
        pictures
        onLink={(address, attributes) => toast(`${address} ${attributes.type ?? ''}`)}
      />
    </Card>
    <Card>
      <SafeHtml text={'2<3>1 a<b &amp; &ldquo;c&rdquo;&nbsp;?d=1&region=cn\n没有标签'} />
    </Card>
  </Page>
);

/**
 * Scripts and handlers in this text set the document title to 'broken', so the title shows whether
 * one of them ran. The style rule would hide the page, and the fixed position would stretch the
 * span over it. The remaining markup is ordinary: colours, a list, bold text and a link with a
 * type. The constant stands below Texts, which works because Texts reads it only when rendered,
 * after the module has been evaluated.
 */
const HOSTILE = `<p>转入成功，<font color="red">请续费</font>，<span style="color:#18b45b;position:fixed;inset:0">绿色</span></p>
<ul><li>第一</li><li>第二</li></ul>
<script>document.title = 'broken'</script><style>* { display: none }</style>
<img src="x" onerror="document.title = 'broken'"><svg onload="document.title = 'broken'"></svg>
<iframe src="javascript:parent.document.title = 'broken'"></iframe>
<b onclick="document.title = 'broken'">粗体</b>
<a href="javascript:document.title = 'broken'" type="sm" onclick="document.title = 'broken'">认证</a>`;

/**
 * The two names are separated by a line break inside one string. The handler here only shows the
 * message and does no copying itself.
 */
export const Export = () => (
  <Page title={t('批量导出结果')}>
    <CopyBox text={'yunqi.example\n8848.example'} onLongPress={() => toast(t('复制成功'))} />
  </Page>
);

/**
 * Gives the same component a long text and a short one, so that both lengths can be compared.
 * `part` is a fraction of 1, so 0.4 stands for 40 percent.
 */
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

/**
 * Puts the variants of a field side by side: empty, filled and clearable, wrong, secret, and
 * several lines high. Only one field has `autoFocus`, since a page can have just one focused
 * element. The last tip carries a link inside its translated text, so a translation has to keep
 * that markup. The domain field holds two names in a space of four lines.
 */
export const Fields = () => (
  <Page
    title={<SearchBox text="" placeholder={t('搜索全部的域名')} onTap={nothing} />}
    action={{ text: t('筛选'), picture: iconFilter, onTap: nothing }}
  >
    <Tip>{t('域名到期后将无法解析，请尽快续费。')}</Tip>
    <Tip kind="hint">{t('域名备注自动同步到预订域名，竞价域名。')}</Tip>
    <Tip kind="success" persistent>
      {t('您的账户正在安全保护中')}
    </Tip>
    <Tip kind="quiet" persistent>
      {t('该域名已出售，但您还可以申请：<a href="wtgb">委托购买</a>')}
    </Tip>
    <Column gap={10} padding={[10, 16]}>
      <Row gap={10}>
        <Field kind="email" value="" placeholder={t('请输入账号')} onInput={nothing} />
        <Field
          kind="email"
          value="8806217"
          placeholder={t('请输入账号')}
          clearable
          autoFocus
          onInput={nothing}
        />
      </Row>
      <Field kind="email" value="13800" placeholder={t('请输入账号')} error onInput={nothing} />
      <Field kind="password" value="secret" placeholder={t('请输入密码')} secret tall onInput={nothing} />
    </Column>
    <Card>
      <Column gap={8}>
        <Text bold>{t('域名')}</Text>
        <Field kind="domains" value={'a.example\nb.example'} placeholder="" lines={4} onInput={nothing} />
      </Column>
    </Card>
  </Page>
);
